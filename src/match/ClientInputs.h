#pragma once

#include "InputLog.h"

namespace match {

// The inputs that a client predicts with: its own at once, and both players' as the host confirms them.
class ClientInputs {
 public:
  static constexpr int nobody = -1;  // for a spectator
  explicit ClientInputs(int own = 0) : own_(own) {}

  int64_t press(int64_t time, uint8_t held, uint8_t pressed);  // returns its time, which no two inputs share
  void usePowerup(int64_t time, Item item);
  void confirm(const PlayerEvent& event);
  void settle(int64_t confirmedTime, uint32_t lastSeq);  // call it after confirming a snapshot's events

  Inputs inputsFor(int64_t confirmedTime);  // valid until the next call
  std::vector<InputEvent> unacknowledged() const;

 private:
  bool isConfirmed(const InputEvent& use, int64_t confirmedTime) const;

  int own_;
  InputLog known_[2];
  std::vector<InputEvent> pending_, powerUses_;
  uint32_t acked_ = 0, nextSeq_ = 1;
  InputLog run_;
};

}  // namespace match
