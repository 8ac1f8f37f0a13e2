#pragma once

#include <array>
#include <mutex>
#include <optional>

// Times one-byte probes that the match server sends back. Times are seconds, results milliseconds.
class LatencyProbe {
 public:
  static constexpr int lost = 250;  // what an unanswered probe counts as: the time between two

  struct Sent {
    char number;
    bool lastWasLost;
  };
  Sent send(double now);
  std::optional<int> echo(char number, double now);  // any thread; nothing for a stale or slow one
  void reset();

  void newLatency(int ms);
  float getLatency() const;  // the mean of the last few

 private:
  std::array<float, 4> latencySamples{};
  std::mutex probeMutex;  // for the following
  char probeSequence = 0;
  bool probePending = false;
  double probeSentTime = 0;
};
