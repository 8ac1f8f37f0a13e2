#pragma once

#include <deque>
#include <functional>
#include <string>
#include <string_view>

#include "HostSettings.h"
#include "InputLog.h"
#include "Wire.h"

namespace match {

// Runs an online match between two players. Its owner passes in the players' packets, calls `update` in time, and does what the listener is
// asked to, such as sending. All clocks are the owner's, in microseconds, and never run back.
class MatchHost {
 public:
  // Each may be empty. None of them may destroy the host.
  struct Listener {
    std::function<void(int player, int datagram, std::string_view bytes)> send;
    std::function<void(const Event& event)> event;
    std::function<void(int player)> playerLeft;  // silent for 15 s, and again every 15 s
    std::function<void(const std::string& line)> trace;
  };
  MatchHost(const Rules& rules, const HostSettings& settings, Listener listener);

  void start(int64_t clock);
  int64_t update(int64_t clock);  // returns when it wants to be called next; sooner does no harm
  void receive(int player, std::string_view inputPacket, int64_t clock);
  void usePowerup(int player, Item item, int64_t time, int64_t clock);  // with the time that his client gave it
  int64_t matchTime(int64_t clock) const;
  bool paused() const { return paused_; }

  State state;
  int32_t ticks[2] = {};  // shown on the players' score boards

 private:
  struct Lead {
    int64_t clock;
    int32_t us;  // how far ahead of the host his packet was
  };
  struct Side {
    InputLog inputs;
    uint32_t lastSeq = 0, echoClock = 0;
    int64_t lastHeard = 0, lastPacketClock = 0, lastReportedGone = 0;
    int64_t delayNeedUs = 0;
    std::deque<Lead> leads;
    bool quiet = false;
  };

  void relay(int to, const std::vector<PlayerEvent>& events) const;
  void tick(int64_t clock);
  bool isAway(int player, int64_t clock);
  void pause(bool away, int64_t clock);
  void updateDelay();
  void play(int64_t clock);
  void traceEvent(const Event& event) const;
  void sendSnapshots(int64_t clock);
  [[gnu::format(printf, 2, 3)]] void trace(const char* format, ...) const;

  const Rules rules_;
  const HostSettings settings_;
  const int64_t tickUs_;
  const Listener listener_;
  Side sides_[2];
  int64_t startClock_ = 0, nextTickClock_ = 0, pauseClock_ = 0;  // match time 0 lies at startClock_
  bool started_ = false, paused_ = false;
  int64_t inputDelayUs_ = 0, tracedDelayUs_ = 0;
  std::vector<Event> events_;
};

}  // namespace match
