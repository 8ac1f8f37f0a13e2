// How good the line to the match server is, and how that shows.
#include "OnlineMatch.h"
#include "core/Delegate.h"
#include "core/FrameRate.h"
#include "game/page/Match.h"
#include "net/SocketTCP.h"

void OnlineMatch::matchSocketLostConnection() { watch_.connectionProblem = true; }

void OnlineMatch::matchSocketReconnected() { watch_.recovered(); }

void OnlineMatch::watchLine(float dt) {
  constexpr int lastSeconds = 3;
  watch_.step(dt, matchClient.synced && match::clockSeconds(matchClient.confirmed) <= lastSeconds);
}

bool OnlineMatch::datagramsCanGo() {
  const SocketTCP* line = delegate()->matchSocket;
  return line && line->connected() && line->udp() && line->udp()->open();
}

bool OnlineMatch::hostPaused() const { return matchClient.lastHeader.hostFlags & match::SnapshotHeader::paused; }

bool OnlineMatch::holdsPlay() const { return watch_.connectionProblem || (matchClient.synced && (hostPaused() || matchClient.stalled)); }

// A spectator plays on neither side, although his `mySide` is 1.
int OnlineMatch::ownSide() const {
  constexpr int beside = 3;
  return match_.context.setup.spectating ? beside : match_.context.mySide;
}

int OnlineMatch::problemSide() const {
  const int mine = ownSide();
  if (!matchClient.synced) return mine;
  auto quiet = [&](int side) {
    return hostPaused() && (matchClient.lastHeader.hostFlags & match::SnapshotHeader::quiet[match::playerOf(side)]);
  };
  for (int side : {1, 2}) {
    const bool blamed = quiet(side) && (!quiet(otherSide(side)) || otherSide(side) != mine);
    if (blamed || (watch_.connectionProblem && side == mine)) return side;
  }
  return watch_.connectionProblem ? mine : 0;
}

void OnlineMatch::onUpdateConnectionProblem(int side) {
  match_.stage.pauseTitleLabel->text(side == ownSide() ? tr("You are experiencing connection problems")
                                                       : tr("Opponent is experiencing connection problems"));
}

// Leaves the match if the host keeps the connection open, but sends neither snapshots nor a result.
void OnlineMatch::giveUpOnSilence(bool heard, float dt) {
  constexpr float grace = 15;
  run_.silentTime = heard && matchClient.confirmed.phase != match::Phase::Over ? 0 : run_.silentTime + dt;
  if (run_.silentTime > float(delegate()->number("pauseWaitTime")) + grace) match_.link.connectionProblemCausedExit();
}

// ---- Latency

void OnlineMatch::latencyCheck() {
  constexpr int probeDatagram = 5;
  const MatchContext& context = match_.context;
  if (!context.matchStarted || context.matchOver || context.setup.localSimulation() || !datagramsCanGo()) return;
  const auto sent = probe_.send(engine::seconds());
  if (sent.lastWasLost) newLatency(LatencyProbe::lost);
  delegate()->matchSocket->udp()->cmdBytes(probeDatagram, &sent.number, 1);
}

void OnlineMatch::latencyCheckReceivedFromUDP(const char* payload, int length) {
  if (length < 1) return;
  if (const auto ms = probe_.echo(*payload, engine::seconds()))
    engine::post([this, owner = owner_, ms] {
      if (owner) newLatency(*ms);
    });
}

void OnlineMatch::newLatency(int ms) {
  const MatchContext& context = match_.context;
  probe_.newLatency(ms);
  delegate()->newGlobalLantency(ms);
  Label& label = *match_.stage.latencyLabel;
  const int mean = int(probe_.getLatency());
  label.text(sformat("%d ms", mean));
  label.tint(pingColor(mean, {}));
  label.visible(context.matchStarted && !context.matchOver && !context.setup.localSimulation());
  placeLatency();
}

void OnlineMatch::showWatchers(int count) {
  match_.stage.watchersLabel->text(to_string(count));
  match_.stage.watchersNode->visible(count > 0 && !match_.context.matchOver);
  placeLatency();
}

void OnlineMatch::placeLatency() {
  const MatchStage& stage = match_.stage;
  Label& label = *stage.latencyLabel;
  if (!label.visible() && !stage.watchersNode->visible()) return;
  label.pos({FrameRate::counterLeft() - .03_h - .5_w, FrameRate::counterTop() - .5_h});
  stage.watchersNode->pos(label.pos() - Vec2{label.visible() ? .03_h + label.size().x : 0, 0});
  const Vec2 count = stage.watchersLabel->size();
  stage.watchersEye->pos({-count.x - .01_h, -count.y / 2});
}
