#include "Activity.h"

#include "engine/App.h"

namespace platform {

Activity& activity() {
  static Activity& only = *new Activity;  // never freed, because threads may still raise events while the program ends
  return only;
}

void Activity::answer(std::string method, std::function<Value(const Call&)> fn) { answers_[std::move(method)] = std::move(fn); }

void Activity::on(std::string event, std::function<void(const Call&)> fn) {
  handlers_[std::move(event)] = std::move(fn);
  engine::post([this] { handOver(); });
}

Value Activity::ask(Call call) {
  if (recording) calls.push_back(call);
  auto known = answers_.find(call.name);
  if (known == answers_.end() || !known->second) return {};
  auto fn = known->second;  // a copy, because the function may replace itself
  return fn(call);
}

void Activity::deliver(Call event) {
  engine::post([this, event = std::move(event)] {
    waiting_.push_back(event);
    handOver();
  });
}

void Activity::handOver() {
  for (size_t i = 0; i < waiting_.size();) {
    auto known = handlers_.find(waiting_[i].name);
    if (known == handlers_.end() || !known->second) {
      ++i;
      continue;
    }
    auto fn = known->second;
    Call event = std::move(waiting_[i]);
    waiting_.erase(waiting_.begin() + long(i));
    fn(event);
  }
}

}  // namespace platform
