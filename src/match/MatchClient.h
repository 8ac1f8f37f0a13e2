#pragma once

#include <array>
#include <string>
#include <string_view>

#include "ClientInputs.h"
#include "HostClock.h"
#include "HostSettings.h"
#include "Timeline.h"
#include "Wire.h"

namespace match {

// A player's or a spectator's side of an online match. It can't wait for the host, so it predicts: its own inputs act at once, and the
// host's corrections are blended in. For each frame, pass it what has arrived, call `update`, then read `view` and call `takeEvents`. The
// caller sends its packets and passes the time: all clocks are the caller's, in microseconds, and never run back.
class MatchClient {
 public:
  struct View {
    int64_t time = 0;
    std::array<int64_t, body::count> bodyTimes{};  // the opponent is shown a little late
    double playerX[2] = {}, playerY[2] = {}, playerVy[2] = {};
    double cloneX[2] = {}, cloneY[2] = {};
    double ballX = 0, ballY = 0, ballVx = 0, ballVy = 0;
    State state;                               // as predicted
    std::array<Vec, body::count> corrections;  // included in the places above; they smooth jumps, and fade
  };

  void start(const Rules& rules, const HostSettings& settings, int side, int64_t clock);
  void startSpectator(const Rules& rules, const HostSettings& settings, int64_t clock);

  void receive(std::string_view snapshot, int64_t clock);  // the clock of its arrival
  void receiveRelay(std::string_view relay);
  void update(int64_t clock);
  void takeEvents(std::vector<Event>& out);  // each one once

  void buttons(uint8_t held, uint8_t pressed, int64_t clock);  // on every change
  int64_t usePowerup(Item item, int64_t clock);                // returns the match time to tell the server
  int64_t inputTime(int64_t clock) const;                      // when an input made now takes effect
  bool packetDue(int64_t clock) const;
  void writePacket(std::string& out, int64_t clock);

  // Only to be read.
  Rules rules;
  bool spectator = false;
  bool synced = false;   // a snapshot has arrived, so `view` is valid
  bool stalled = false;  // no snapshot for half a second
  SnapshotHeader lastHeader;
  State confirmed;  // by the host
  View view;

 private:
  using Places = std::array<Vec, body::count>;

  bool paused() const { return lastHeader.hostFlags & SnapshotHeader::paused; }
  int64_t press(uint8_t held, uint8_t pressed, int64_t clock);
  void showConfirmed();
  void rebuild(int64_t target);
  void extend(int64_t target);
  void correct(const Places& old, const State& before);
  std::array<int64_t, body::count> bodyTimes(int64_t time) const;
  Places displayed(int64_t time) const;
  void positions();
  bool isDue(const Event& event) const;
  bool isFired(const Event& event) const;

  int side_ = 0;
  int cmdrate_ = HostSettings{}.cmdrate;
  int64_t opponentLagUs_ = 0;

  HostClock hostClock_;
  ClientInputs inputs_;
  int heldBeforeSync_ = -1;  // the buttons held, if they changed while no input was taken
  bool packetPending_ = false;
  int64_t lastSnapshotClock_ = 0, lastUpdateClock_ = 0, lastSentClock_ = -1'000'000'000;

  Timeline timeline_;
  bool rebuildNeeded_ = true;
  int64_t changedFrom_ = INT64_MAX;  // the earliest own input that the timeline lacks
  int64_t displayTime_ = 0, displayStart_ = 0;
  bool displayStarted_ = false;
  Places corrections_;
  std::vector<Event> fired_;
};

}  // namespace match
