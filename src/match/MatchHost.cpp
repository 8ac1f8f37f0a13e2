#include "MatchHost.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <utility>

#include "Advance.h"
#include "Conditions.h"

namespace match {
namespace {

constexpr int64_t second = 1'000'000;
constexpr int64_t quietAfter = 1'500'000;
constexpr int64_t awayAfter = 3 * second;
constexpr int64_t goneAfter = 15 * second;
constexpr int64_t farthestAhead = second;  // how far an input's time may be ahead of the host's
constexpr int64_t inputsKeptFor = 1'500'000;
constexpr int64_t inputsToldFor = 599'999;  // in every snapshot, in case the relay got lost
// Inputs of each player in a snapshot: few enough for one datagram, and neither player's crowd out the other's.
constexpr ptrdiff_t mostTold = 38;

constexpr int64_t delayMargin = 4000;     // above what the slower line needs
constexpr int64_t delayFallsOneIn = 100;  // the input delay falls by a hundredth of the time that passes
constexpr int64_t tracedDelayChange = 10'000;

}  // namespace

MatchHost::MatchHost(const Rules& rules, const HostSettings& settings, Listener listener)
    : state(initialState(rules)),
      rules_(rules),
      settings_(withinLimits(settings)),
      tickUs_(second / settings_.tickrate),
      listener_(std::move(listener)) {}

void MatchHost::start(int64_t clock) {
  startClock_ = clock;
  nextTickClock_ = clock;
  started_ = true;
  paused_ = false;
  for (Side& side : sides_) {
    side.lastHeard = clock;
    side.lastReportedGone = clock;
  }
  trace("start: tick rate %d, input rate %d, input delay at most %d ms", settings_.tickrate, settings_.cmdrate, settings_.maxInputDelayMs);
}

int64_t MatchHost::matchTime(int64_t clock) const { return (paused_ ? pauseClock_ : clock) - startClock_; }

int64_t MatchHost::update(int64_t clock) {
  if (!started_) return clock + tickUs_;
  if (clock < nextTickClock_) return nextTickClock_;
  tick(clock);
  nextTickClock_ += tickUs_;
  if (nextTickClock_ <= clock) nextTickClock_ = clock + tickUs_;  // what is missed is missed
  return nextTickClock_;
}

void MatchHost::receive(int player, std::string_view inputPacket, int64_t clock) {
  InputPacket packet;
  if (!started_ || player < 0 || player > 1 || !readInputPacket(inputPacket, packet)) return;
  Side& side = sides_[player];
  side.lastHeard = clock;
  side.lastPacketClock = clock;
  side.echoClock = packet.sendClock;
  if (packet.delayMs) side.delayNeedUs = packet.delayMs * 1000;
  const int64_t now = matchTime(clock);
  if (packet.estimatedHostTime != InputPacket::unknown) {
    constexpr int64_t most = 2'000'000'000;  // fits 32 bits
    const int64_t lead = std::clamp(packet.estimatedHostTime, now - most, now + most) - now;
    side.leads.push_back({clock, int32_t(lead)});
  }

  std::vector<PlayerEvent> fresh;
  for (InputEvent& input : packet.inputs) {
    if (input.seq <= side.lastSeq) continue;
    const int64_t came = input.time;
    const int64_t last = side.inputs.all().empty() ? 0 : side.inputs.all().back().time;
    input.time = std::max({std::min(came, now + farthestAhead), last, state.time});
    if (!side.inputs.add(input)) break;
    if (input.time > came) trace("p%d input %lld us late", player + 1, (long long)(uint64_t(state.time) - uint64_t(came)));
    side.lastSeq = input.seq;
    fresh.push_back({uint8_t(player), input});
  }
  relay(1 - player, fresh);
}

void MatchHost::usePowerup(int player, Item item, int64_t time, int64_t clock) {
  if (!started_ || player < 0 || player > 1 || item == Item::None) return;
  time = std::max(std::min(time, matchTime(clock) + farthestAhead), state.time);
  const InputEvent input{time, 0, 0, item};
  if (!sides_[player].inputs.add(input)) return;
  relay(1 - player, {{uint8_t(player), input}});
  trace("p%d power-up %s at %.3f", player + 1, itemName(item), double(time) * 1e-6);
}

void MatchHost::relay(int to, const std::vector<PlayerEvent>& events) const {
  if (events.empty() || !listener_.send) return;
  std::string bytes;
  writeRelay(events, bytes);
  listener_.send(to, datagram::relay, bytes);
}

void MatchHost::tick(int64_t clock) {
  bool away = false;
  if (isUnderWay(state)) {
    for (int p : {0, 1}) away |= isAway(p, clock);  // asks for both, because `isAway` also sets `quiet`
  } else {
    for (Side& side : sides_) side.quiet = false;
  }
  pause(away, clock);
  updateDelay();
  if (!paused_ && state.phase != Phase::Over) play(clock);
  sendSnapshots(clock);
}

bool MatchHost::isAway(int player, int64_t clock) {
  Side& side = sides_[player];
  const int64_t silence = clock - side.lastHeard;
  side.quiet = silence > quietAfter;
  // Don't touch `lastHeard`: he is still away, and the match must not go on without him.
  if (silence > goneAfter && clock - side.lastReportedGone > goneAfter && listener_.playerLeft) {
    trace("p%d quiet %.1f s: left", player + 1, double(silence) * 1e-6);
    side.lastReportedGone = clock;
    listener_.playerLeft(player);
  }
  return silence > awayAfter;
}

void MatchHost::pause(bool away, int64_t clock) {
  if (away == paused_) return;
  if (away) {
    pauseClock_ = clock;
  } else {
    startClock_ += clock - pauseClock_;
    for (Side& side : sides_) side.leads.clear();
  }
  paused_ = away;
  trace(away ? "paused" : "resumed");
}

// Raises the delay at once, because late inputs hurt, and lowers it slowly, because players feel every change. A silent player doesn't
// lower it.
void MatchHost::updateDelay() {
  const int64_t needs[] = {sides_[0].delayNeedUs, sides_[1].delayNeedUs};
  const int64_t need = std::max(needs[0], needs[1]);
  if (need <= 0) return;
  const int64_t allowed = std::max(settings_.maxInputDelayMs, 0) * int64_t(1000);
  const int64_t target = std::min(need + delayMargin, allowed);
  const int64_t fall = paused_ ? 0 : tickUs_ / delayFallsOneIn;
  inputDelayUs_ = std::max(target, inputDelayUs_ - fall);
  if (std::abs(inputDelayUs_ - tracedDelayUs_) < tracedDelayChange) return;
  tracedDelayUs_ = inputDelayUs_;
  trace("input delay %lld ms (needs %lld, %lld ms)", (long long)inputDelayUs_ / 1000, (long long)needs[0] / 1000,
        (long long)needs[1] / 1000);
}

void MatchHost::play(int64_t clock) {
  events_.clear();
  const bool waiting = state.phase <= Phase::Countdown;
  advance(state, rules_, {{&sides_[0].inputs.all(), &sides_[1].inputs.all()}}, matchTime(clock), &events_);
  for (const Event& event : events_) {
    // Silence counts from the start of play.
    if (event.kind == EventKind::MatchStarted && waiting) {
      for (Side& side : sides_) side.lastHeard = std::max(side.lastHeard, clock);
    }
    traceEvent(event);
    if (listener_.event) listener_.event(event);
  }
  for (Side& side : sides_) side.inputs.dropBefore(state.time - inputsKeptFor);
}

void MatchHost::traceEvent(const Event& event) const {
  const bool used = event.kind == EventKind::ItemUsed;
  if (used || event.kind == EventKind::ItemRefused) {
    trace("p%d power-up %s %s", event.player + 1, itemName(Item(event.value)), used ? "done" : "refused");
  } else if (event.kind == EventKind::Goal) {
    trace("p%d goal: %d-%d", event.player + 1, state.players[0].score, state.players[1].score);
  }
}

void MatchHost::sendSnapshots(int64_t clock) {
  if (!listener_.send) return;
  Snapshot snapshot;
  snapshot.stateTime = state.time;
  snapshot.hostTime = matchTime(clock);
  snapshot.inputDelayMs = uint16_t(std::min<int64_t>(inputDelayUs_ / 1000, UINT16_MAX));
  snapshot.hostFlags = paused_ ? SnapshotHeader::paused : 0;
  snapshot.state = state;
  for (int p : {0, 1}) {
    if (sides_[p].quiet) snapshot.hostFlags |= SnapshotHeader::quiet[p];
    snapshot.ticks[p] = uint8_t(std::clamp(ticks[p], 0, UINT8_MAX));
    const std::vector<InputEvent>& inputs = sides_[p].inputs.all();
    auto input = sides_[p].inputs.from(state.time - inputsToldFor);
    if (inputs.end() - input > mostTold) input = inputs.end() - mostTold;
    for (; input != inputs.end(); ++input) snapshot.playerEvents.push_back({uint8_t(p), *input});
  }
  std::string bytes;
  for (int p : {0, 1}) {
    Side& side = sides_[p];
    while (!side.leads.empty() && side.leads.front().clock < clock - second) side.leads.pop_front();
    snapshot.minLead = SnapshotHeader::noLead;
    for (const Lead& lead : side.leads) snapshot.minLead = std::min(snapshot.minLead, lead.us);
    snapshot.echoClock = side.echoClock;
    snapshot.holdUs = uint32_t(std::clamp<int64_t>(clock - side.lastPacketClock, 0, UINT32_MAX));
    snapshot.lastSeq = side.lastSeq;
    writeSnapshot(snapshot, bytes);
    listener_.send(p, datagram::snapshot, bytes);
  }
}

void MatchHost::trace(const char* format, ...) const {
  if (!listener_.trace) return;
  char line[512];
  const int begun = std::snprintf(line, sizeof line, "%8.3f ", double(state.time) * 1e-6);
  va_list values;
  va_start(values, format);
  std::vsnprintf(line + begun, sizeof line - size_t(begun), format, values);
  va_end(values);
  listener_.trace(line);
}

}  // namespace match
