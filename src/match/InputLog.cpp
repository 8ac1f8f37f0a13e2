#include "InputLog.h"

#include <algorithm>

namespace match {
namespace {
constexpr size_t mostLogged = 1000;
}

bool InputLog::add(const InputEvent& input) {
  if (inputs_.size() >= mostLogged) return false;
  auto at = inputs_.end();
  while (at != inputs_.begin() && at[-1].time > input.time) --at;
  inputs_.insert(at, input);
  return true;
}

void InputLog::dropBefore(int64_t time) { inputs_.erase(inputs_.begin(), from(time)); }

void InputLog::dropFrom(int64_t time) { inputs_.erase(from(time), inputs_.end()); }

std::vector<InputEvent>::const_iterator InputLog::from(int64_t time) const {
  return std::lower_bound(inputs_.begin(), inputs_.end(), time, [](const InputEvent& input, int64_t t) { return input.time < t; });
}

}  // namespace match
