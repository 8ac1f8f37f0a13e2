#pragma once

#include <array>
#include <mutex>

// The round trips of the last 1,000 to 2,000 latency probes, and the two probes that are still out. Any thread.
class LatencyWindow {
 public:
  void reset();
  void add(float ms, int times = 1);
  float average(int needed) const;  // 10000 if there are fewer samples, or none
  bool enough(int needed) const;

  void pause();                          // while no probes are sent; afterwards, lost ones count only after 50 good ones
  char probe(double now, float lostMs);  // registers a new probe and returns its number; a lost one counts as `lostMs`
  void echo(char number, double now);

 private:
  static constexpr int window = 1000, warmup = 50, slow = 200;
  struct Probe {
    int number = -1;
    double sentAt = 0;
  };
  void addLocked(float ms);

  mutable std::mutex lock_;
  std::array<Probe, 2> probes_{};
  int number_ = 0;
  int outstanding_ = 0;
  int warmup_ = 0;
  int count_ = 0;
  double sum_ = 0, checkpoint_ = 0;
};
