#include "Listeners.h"

#include <utility>

#include "engine/Life.h"

unsigned Listeners::add(CallbackListener listener) {
  std::lock_guard lock(lock_);
  listener.ticket = ++lastTicket_;
  listeners_.push_back(std::move(listener));
  return lastTicket_;
}

std::vector<CallbackListener> Listeners::hear(int commandId) {
  std::lock_guard lock(lock_);
  std::vector<CallbackListener> hearers;
  for (auto l = listeners_.begin(); l != listeners_.end(); ++l) {
    if (l->commandId != commandId) continue;
    hearers.push_back(*l);
    if (!l->oneShot) continue;
    listeners_.erase(l);
    break;
  }
  return hearers;
}

void Listeners::removeByGroup(const std::string& group) {
  remove([&](const CallbackListener& l) { return l.group == group || l.group.empty(); });
}

void Listeners::removeAllExceptSystem() {
  remove([](const CallbackListener& l) { return l.group != "System"; });
}

void Listeners::clear() {
  std::lock_guard lock(lock_);
  listeners_.clear();
}

void Listeners::silence(unsigned ticket) {
  end([&](const CallbackListener& l) { return l.ticket == ticket; });
}

void Listeners::endRequests() {
  end([](const CallbackListener& l) { return l.oneShot; });
}

std::vector<unsigned> Listeners::passTime(float s) {
  std::vector<unsigned> over;
  std::vector<std::function<void()>> silences;
  {
    std::lock_guard lock(lock_);
    std::erase_if(listeners_, [&](CallbackListener& l) {
      if (!l.oneShot || (l.patience -= s) > 0) return false;
      if (!l.onBytes && !l.onJson) return true;
      over.push_back(l.ticket);
      silences.push_back(std::move(l.onSilence));
      mute(l);
      return false;
    });
  }
  for (auto& silence : silences) engine::fire(silence);
  return over;
}

void Listeners::mute(CallbackListener& listener) {
  listener.onBytes = {};
  listener.onJson = {};
  listener.onSilence = {};
  listener.patience = swallowing;
}

template <class Which>
void Listeners::remove(Which which) {
  std::lock_guard lock(lock_);
  std::erase_if(listeners_, [&](CallbackListener& l) {
    if (!which(l)) return false;
    if (l.oneShot && (l.onBytes || l.onJson)) mute(l);
    return !l.oneShot;
  });
}

template <class Which>
void Listeners::end(Which which) {
  std::vector<std::function<void()>> silences;
  {
    std::lock_guard lock(lock_);
    std::erase_if(listeners_, [&](CallbackListener& l) {
      if (!which(l)) return false;
      silences.push_back(std::move(l.onSilence));
      return true;
    });
  }
  for (auto& silence : silences) engine::fire(silence);
}
