#include "InputFeed.h"

#include <algorithm>

namespace match {

InputFeed::InputFeed(const Inputs& inputs, int64_t from) {
  for (int p : {0, 1}) {
    if (!inputs.of[p]) continue;
    const auto& list = *inputs.of[p];
    end_[p] = list.data() + list.size();
    next_[p] = std::lower_bound(list.data(), end_[p], from, [](const InputEvent& input, int64_t time) { return input.time < time; });
  }
}

const InputEvent* InputFeed::next(int64_t end, int& player) {
  const bool due[2] = {next_[0] != end_[0] && next_[0]->time < end, next_[1] != end_[1] && next_[1]->time < end};
  if (!due[0] && !due[1]) return nullptr;
  player = !due[0] || (due[1] && next_[1]->time < next_[0]->time);
  return next_[player]++;
}

}  // namespace match
