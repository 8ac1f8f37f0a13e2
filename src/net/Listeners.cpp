#include "Listeners.h"

#include <utility>

void Listeners::add(CallbackListener listener) {
  std::lock_guard lock(lock_);
  listeners_.push_back(std::move(listener));
}

std::vector<SocketCallback> Listeners::of(int commandId, unsigned beforeTicket) const {
  std::lock_guard lock(lock_);
  std::vector<SocketCallback> hearers;
  for (const CallbackListener& listener : listeners_)
    if (listener.commandId == commandId && listener.ticket < beforeTicket) hearers.push_back(listener.callback);
  return hearers;
}

void Listeners::dropGroups(const std::function<bool(const std::string&)>& which) {
  std::lock_guard lock(lock_);
  std::erase_if(listeners_, [&](const CallbackListener& listener) { return which(listener.group); });
}
