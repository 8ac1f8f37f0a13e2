#pragma once

#include <array>
#include <mutex>
#include <optional>

// Times one-byte probes that the match server sends back. Times are seconds, results milliseconds.
class LatencyProbe {
 public:
  static constexpr int lost = 250;  // milliseconds that an unanswered probe counts as: the time from one probe to the next

  struct Sent {
    char number;
    bool lastWasLost;
  };
  Sent send(double now);
  std::optional<int> echo(char number, double now);  // any thread; empty if the echo is slow, or of an earlier probe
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
