#pragma once

#include <functional>
#include <map>
#include <random>

#include "engine/Clock.h"

namespace standin {

// How datagrams are delayed and lost, in each direction.
struct Weather {
  double delay = 0, jitter = 0;  // seconds; the jitter lengthens or shortens the delay
  double loss = 0;               // 0 to 1
  bool towardsServer = true;     // false: only those from it
};

// The datagrams that are on their way.
class Air {
 public:
  void carry(const Weather& weather, std::function<void()> arrive) {
    std::uniform_real_distribution<double> share;
    if (share(chance_) < weather.loss) return;
    const double delay = weather.delay + weather.jitter * (2 * share(chance_) - 1);
    if (delay <= 0) return arrive();
    flying_.emplace(engine::seconds() + delay, std::move(arrive));
  }
  void step() {
    while (!flying_.empty() && flying_.begin()->first <= engine::seconds()) flying_.extract(flying_.begin()).mapped()();
  }

 private:
  std::multimap<double, std::function<void()>> flying_;
  std::minstd_rand chance_;
};

}  // namespace standin
