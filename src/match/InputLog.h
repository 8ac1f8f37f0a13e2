#pragma once

#include "State.h"

namespace match {

// What one player has pressed of late, sorted by time. Inputs of the same time stay in the order in which they came.
class InputLog {
 public:
  bool add(const InputEvent& input);  // false when full: nobody can press that much
  void dropBefore(int64_t time);
  void dropFrom(int64_t time);
  const std::vector<InputEvent>& all() const { return inputs_; }
  std::vector<InputEvent>::const_iterator from(int64_t time) const;

 private:
  std::vector<InputEvent> inputs_;
};

}  // namespace match
