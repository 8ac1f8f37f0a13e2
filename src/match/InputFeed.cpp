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
  auto isDue = [&](int p) { return next_[p] != end_[p] && next_[p]->time < end; };
  if (isDue(0) && isDue(1)) {
    player = next_[1]->time < next_[0]->time ? 1 : 0;
  } else if (isDue(0)) {
    player = 0;
  } else if (isDue(1)) {
    player = 1;
  } else {
    return nullptr;
  }
  return next_[player]++;
}

}  // namespace match
