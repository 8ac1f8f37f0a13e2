#pragma once

#include "State.h"

namespace match {

// Both players' inputs in the order of their times; on a tie player 0 goes first.
class InputFeed {
 public:
  InputFeed(const Inputs& inputs, int64_t from);
  const InputEvent* next(int64_t end, int& player);  // null when none is left before the end

 private:
  const InputEvent* next_[2] = {};
  const InputEvent* end_[2] = {};
};

}  // namespace match
