#include "MatchClient.h"

#include <algorithm>
#include <cmath>

#include "Conditions.h"
#include "Measures.h"

namespace match {
namespace {

constexpr int64_t stallAfter = 500'000;   // without snapshots
constexpr int64_t latestEvent = 500'000;  // older events are not reported any more
constexpr int64_t firedEventsKept = 1'500'000;
constexpr int64_t spectatorRewind = 750'000;  // how long before the first snapshot his view may begin
constexpr int32_t mostOpponentLagMs = 100;
constexpr double correctionFading = 0.1;  // seconds
constexpr double longestFrame = 0.25;

// Two events that differ only in their time, and by less than this, are one.
constexpr int64_t sameEventWithin = 80'000;
constexpr int64_t sameItemWithin = 1'000'000;

// Shown only when the host has confirmed them.
bool decidesMatch(EventKind kind) { return kind >= EventKind::Goal; }

int64_t endOfStepAt(int64_t time, const Rules& rules) { return floorTo(time, stepUs(rules)) + stepUs(rules); }

int64_t ceilTo(int64_t time, int64_t step) { return -floorTo(-time, step); }

// False at a kick-off and for a new clone, because these jumps are real and must not be smoothed.
bool movesOn(int which, const State& before, const State& now) {
  if (before.kickoffs != now.kickoffs) return false;
  if (which < body::clone) return true;
  const int owner = which - body::clone;
  return hasClone(before.players[owner]) && hasClone(now.players[owner]);
}

}  // namespace

void MatchClient::start(const Rules& newRules, const HostSettings& settings, int side, int64_t clock) {
  *this = {};
  rules = newRules;
  side_ = side == 0 ? 0 : 1;
  cmdrate_ = withinLimits(settings).cmdrate;
  opponentLagUs_ = std::clamp(settings.opponentbehind, 0, mostOpponentLagMs) * 1000;
  inputs_ = ClientInputs(side_);
  timeline_ = Timeline(rules);
  lastUpdateClock_ = clock;
}

void MatchClient::startSpectator(const Rules& newRules, const HostSettings& settings, int64_t clock) {
  start(newRules, settings, 0, clock);
  spectator = true;
  opponentLagUs_ = 0;
  inputs_ = ClientInputs(ClientInputs::nobody);
}

void MatchClient::receive(std::string_view bytes, int64_t clock) {
  Snapshot snapshot;
  if (!readSnapshot(bytes, snapshot) || !possible(snapshot)) return;
  if (synced && snapshot.state.time < confirmed.time) return;  // overtaken by a newer one
  const bool wasPaused = paused();
  lastHeader = snapshot;
  confirmed = snapshot.state;
  const bool afterGap = wasPaused || clock - lastSnapshotClock_ > stallAfter;
  if (synced && !paused() && afterGap) hostClock_.restart();
  hostClock_.hear(lastHeader, clock, spectator);
  timeline_.confirm(confirmed);
  for (const PlayerEvent& event : snapshot.playerEvents) inputs_.confirm(event);
  inputs_.settle(confirmed.time, lastHeader.lastSeq);
  lastSnapshotClock_ = clock;
  stalled = false;
  synced = true;
  if (!paused() && heldBeforeSync_ >= 0) {
    press(uint8_t(heldBeforeSync_), 0, clock);
    heldBeforeSync_ = -1;
  }
  rebuildNeeded_ = true;
  if (!displayStarted_) showConfirmed();
}

// Gives those who join during a pause something to see.
void MatchClient::showConfirmed() {
  timeline_.rebuild({}, confirmed.time, confirmed.time);
  displayTime_ = confirmed.time;
  positions();
}

void MatchClient::receiveRelay(std::string_view bytes) {
  std::vector<PlayerEvent> events;
  if (!synced || !readRelay(bytes, events)) return;
  for (const PlayerEvent& event : events) {
    if (!spectator && event.player == side_) continue;
    inputs_.confirm(event);
    rebuildNeeded_ = true;
  }
}

void MatchClient::buttons(uint8_t held, uint8_t pressed, int64_t clock) {
  if (spectator) return;
  if (!synced || stalled || paused()) {
    heldBeforeSync_ = held & button::held;
  } else {
    changedFrom_ = std::min(changedFrom_, press(held, pressed, clock));
  }
}

int64_t MatchClient::press(uint8_t held, uint8_t pressed, int64_t clock) {
  packetPending_ = true;
  return inputs_.press(inputTime(clock), held, pressed);
}

int64_t MatchClient::usePowerup(Item item, int64_t clock) {
  const int64_t time = inputTime(clock);
  if (!spectator) inputs_.usePowerup(time, item);
  changedFrom_ = std::min(changedFrom_, time);
  return time;
}

int64_t MatchClient::inputTime(int64_t clock) const {
  const int64_t time = hostClock_.matchTime(clock) + lastHeader.inputDelayMs * 1000;
  return rules.precise ? time : ceilTo(time, stepUs(rules));
}

bool MatchClient::packetDue(int64_t clock) const { return packetPending_ || clock - lastSentClock_ >= 1'000'000 / cmdrate_; }

// All that is unacknowledged, again and again, so that a lost packet costs no more than time.
void MatchClient::writePacket(std::string& out, int64_t clock) {
  const int64_t hostTime = synced ? hostClock_.matchTime(clock) : InputPacket::unknown;
  writeInputPacket({hostTime, uint32_t(clock), hostClock_.delayMs(), inputs_.unacknowledged()}, out);
  lastSentClock_ = clock;
  packetPending_ = false;
}

void MatchClient::update(int64_t clock) {
  const double passed = std::clamp(double(clock - lastUpdateClock_) * 1e-6, 0.0, longestFrame);
  lastUpdateClock_ = clock;
  stalled = synced && clock - lastSnapshotClock_ > stallAfter;
  if (!synced || stalled || paused()) return;

  int64_t earliest = confirmed.time;
  if (spectator) earliest = displayStarted_ ? displayTime_ : confirmed.time - spectatorRewind;
  const int64_t target = std::max(earliest, hostClock_.matchTime(clock));
  if (rebuildNeeded_) {
    rebuild(target);
  } else {
    extend(target);
  }
  if (!displayStarted_) displayStart_ = target;
  displayStarted_ = true;
  displayTime_ = target;
  timeline_.dropBefore(displayTime_ - opponentLagUs_ - stepUs(rules));
  const double rest = std::exp(-passed / correctionFading);
  for (Vec& correction : corrections_) correction = {correction.x * rest, correction.y * rest};
  positions();
}

void MatchClient::rebuild(int64_t target) {
  const int64_t until = endOfStepAt(target, rules);
  const Inputs inputs = inputs_.inputsFor(confirmed.time);
  if (displayStarted_) {
    const Places old = displayed(displayTime_);
    const State before = timeline_.stateAt(displayTime_);
    // Begin at what was confirmed last time, because goals and other decisive events since then are reported only now.
    timeline_.rebuild(inputs, std::min(timeline_.builtOn(), displayTime_ - opponentLagUs_), until);
    correct(old, before);
  } else {
    timeline_.rebuild(inputs, target - latestEvent, until);
  }
  rebuildNeeded_ = false;
  changedFrom_ = INT64_MAX;
}

// What is shown doesn't jump to where it should have been, it slides there.
void MatchClient::correct(const Places& old, const State& before) {
  const State& now = timeline_.stateAt(displayTime_);
  const Places places = displayed(displayTime_);
  for (int b = 0; b < body::count; ++b) {
    Vec& correction = corrections_[b];
    if (movesOn(b, before, now)) {
      correction = {correction.x + old[b].x - places[b].x, correction.y + old[b].y - places[b].y};
    } else {
      correction = {};
    }
  }
}

void MatchClient::extend(int64_t target) {
  if (changedFrom_ < timeline_.end()) timeline_.dropFrom(changedFrom_);
  changedFrom_ = INT64_MAX;
  const int64_t until = endOfStepAt(target, rules);
  if (timeline_.end() < until) timeline_.extend(inputs_.inputsFor(confirmed.time), until);
}

std::array<int64_t, body::count> MatchClient::bodyTimes(int64_t time) const {
  std::array<int64_t, body::count> times;
  times.fill(time);
  const int opponent = 1 - side_;
  times[opponent] -= opponentLagUs_;
  times[body::clone + opponent] -= opponentLagUs_;
  return times;
}

MatchClient::Places MatchClient::displayed(int64_t time) const {
  const auto times = bodyTimes(time);
  Places places;
  for (int b = 0; b < body::count; ++b) places[b] = timeline_.bodyAt(times[b], b);
  return places;
}

void MatchClient::positions() {
  Places places = displayed(displayTime_);
  for (int b = 0; b < body::count; ++b) places[b] = {places[b].x + corrections_[b].x, places[b].y + corrections_[b].y};
  view.time = displayTime_;
  view.bodyTimes = bodyTimes(displayTime_);
  view.state = timeline_.stateAt(displayTime_);
  for (int p : {0, 1}) {
    view.playerX[p] = places[p].x;
    view.playerY[p] = std::max(places[p].y, groundY);
    view.playerVy[p] = view.state.players[p].vy;
    view.cloneX[p] = places[body::clone + p].x;
    view.cloneY[p] = places[body::clone + p].y;
  }
  const Vec ball = places[body::ball];
  view.ballX = ball.x;
  view.ballY = rules.precise ? std::max(ball.y, ballGrowth(rules) + floorY) : ball.y;
  view.ballVx = view.state.ballVx;
  view.ballVy = view.state.ballVy;
  view.corrections = corrections_;
}

// Reports each event once, although every rebuild makes it anew, often a little earlier or later.
void MatchClient::takeEvents(std::vector<Event>& out) {
  out.clear();
  if (!displayStarted_) return;
  for (const Event& event : timeline_.events()) {
    if (!isDue(event) || isFired(event)) continue;
    fired_.push_back(event);
    out.push_back(event);
  }
  const int64_t oldest = std::min(displayTime_, timeline_.builtOn()) - firedEventsKept;
  std::erase_if(fired_, [&](const Event& event) { return event.time < oldest; });
}

bool MatchClient::isDue(const Event& event) const {
  const int64_t latest = decidesMatch(event.kind) ? std::min(displayTime_, timeline_.builtOn()) : displayTime_;
  return event.time >= std::max(displayStart_, latest - latestEvent) && event.time <= latest;
}

bool MatchClient::isFired(const Event& event) const {
  const bool isItem = event.kind == EventKind::ItemUsed || event.kind == EventKind::ItemRefused;
  const int64_t within = isItem ? sameItemWithin : sameEventWithin;
  return std::any_of(fired_.begin(), fired_.end(), [&](const Event& fired) {
    const bool alike = fired.kind == event.kind && fired.player == event.player && fired.value == event.value;
    return alike && std::abs(fired.time - event.time) < within;
  });
}

}  // namespace match
