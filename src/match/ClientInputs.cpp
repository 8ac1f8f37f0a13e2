#include "ClientInputs.h"

#include <algorithm>

namespace match {

namespace {
// Inputs are remembered this far back from the confirmed time.
constexpr int64_t confirmedInputsKept = 2'500'000;
constexpr int64_t unconfirmedPowersKept = 1'500'000;  // then the use counts as lost
constexpr int64_t acknowledgedInputsKept = 1'000'000;

constexpr int64_t powerTimeSlack = 1000;  // the host's time for a use may be this much before ours
}  // namespace

int64_t ClientInputs::press(int64_t time, uint8_t held, uint8_t pressed) {
  if (!pending_.empty()) time = std::max(time, pending_.back().time + 1);
  pending_.push_back({time, uint8_t(held & button::held), uint8_t(pressed & button::pressed), Item::None, nextSeq_++});
  return time;
}

void ClientInputs::usePowerup(int64_t time, Item item) { powerUses_.push_back({time, 0, 0, item}); }

// Skips an input that is known already, because each comes by relay and in several snapshots.
void ClientInputs::confirm(const PlayerEvent& event) {
  InputLog& known = known_[event.player & 1];
  for (auto input = known.from(event.input.time); input != known.all().end() && input->time == event.input.time; ++input) {
    if (*input == event.input) return;
  }
  known.add(event.input);
}

void ClientInputs::settle(int64_t confirmedTime, uint32_t lastSeq) {
  for (InputLog& known : known_) known.dropBefore(confirmedTime - confirmedInputsKept);
  acked_ = std::max(acked_, lastSeq);
  std::erase_if(powerUses_, [&](const InputEvent& use) {
    const bool lost = use.time < confirmedTime - unconfirmedPowersKept;
    return lost || isConfirmed(use, confirmedTime);
  });
  auto isDone = [&](const InputEvent& input) { return input.seq <= acked_ && input.time < confirmedTime - acknowledgedInputsKept; };
  // Keep the last one, because the next must get a later time.
  auto kept = pending_.begin();
  while (pending_.end() - kept > 1 && isDone(*kept)) ++kept;
  pending_.erase(pending_.begin(), kept);
}

bool ClientInputs::isConfirmed(const InputEvent& use, int64_t confirmedTime) const {
  const std::vector<InputEvent>& known = known_[own_].all();
  return std::any_of(known.begin(), known.end(), [&](const InputEvent& input) {
    return input.item == use.item && input.time >= use.time - powerTimeSlack && input.time <= confirmedTime;
  });
}

Inputs ClientInputs::inputsFor(int64_t confirmedTime) {
  Inputs inputs{{&known_[0].all(), &known_[1].all()}};
  if (own_ == nobody) return inputs;
  run_ = known_[own_];
  run_.dropFrom(confirmedTime + 1);
  // The host moves late inputs to its present, so none that it still has to play can act before the confirmed time.
  auto add = [&](InputEvent input) {
    input.time = std::max(input.time, confirmedTime);
    run_.add(input);
  };
  for (const InputEvent& input : pending_) {
    if (input.time > confirmedTime || input.seq > acked_) add(input);
  }
  for (const InputEvent& use : powerUses_) add(use);
  inputs.of[own_] = &run_.all();
  return inputs;
}

std::vector<InputEvent> ClientInputs::unacknowledged() const {
  const auto first = std::find_if(pending_.begin(), pending_.end(), [&](const InputEvent& input) { return input.seq > acked_; });
  return {first, pending_.end()};
}

}  // namespace match
