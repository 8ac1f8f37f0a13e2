#include "OnlineMatch.h"

#include <algorithm>

#include "OnlineEffects.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/FPlayerStyle.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/ScoreBoard.h"
#include "game/page/Match.h"
#include "game/skills/Api.h"
#include "match/Conditions.h"
#include "net/SocketTCP.h"

using match::Phase;

namespace {

constexpr size_t mostQueuedPackets = 128;

int64_t matchClockUs() { return int64_t(engine::seconds() * 1e6); }

Vec2 fieldPlace(double x, double y) { return {float(x), float(y)}; }

// True when `isSo` has been true for more than `limit` seconds. The count then begins anew.
bool hasLasted(float& seconds, bool isSo, float dt, float limit) {
  seconds = isSo ? seconds + dt : 0;
  if (seconds <= limit) return false;
  seconds = 0;
  return true;
}

}  // namespace

OnlineMatch::OnlineMatch(Match& match) : match_(match), owner_(match.alive) {}

OnlineMatch::~OnlineMatch() { ConnectionHost::get().leaveMatch(*this); }

void OnlineMatch::startOnline() {
  stopOnline();
  MatchContext& context = match_.context;
  const Json& settings = context.gameSettings;
  if (!settings.isObject("sim")) return;
  const match::Rules rules = match::rulesFromJson(settings.object("sim"));
  const match::HostSettings host{.tickrate = settings.number("tickrate", 30),
                                 .cmdrate = settings.number("cmdrate", 30),
                                 .opponentbehind = settings.number("opponentbehind")};
  if (context.setup.spectating)
    matchClient.startSpectator(rules, host, matchClockUs());
  else
    matchClient.start(rules, host, match::playerOf(context.mySide), matchClockUs());

  context.onlineRules = rules;
  context.onlineRunning = true;
  context.lastScore1 = context.lastScore2 = 0;
  for (int side : {1, 2}) {
    PlayerSkillManager::getInstance()->setSkillFactors(side, rules.skills[match::playerOf(side)]);
    match_.stage.player(side)->updateScale();
  }
  match_.stage.applyBallSize(rules.ballSize);
}

void OnlineMatch::stopOnline() {
  match_.context.onlineRunning = false;
  matchClient = {};
  run_ = {};
  std::lock_guard lock(packetMutex);
  packetQueue.clear();
}

void OnlineMatch::reset() {
  receiving_ = false;
  stopOnline();
  watch_ = {};
  probe_.reset();
  match_.stage.latencyLabel->visible(false);
  match_.stage.watchersNode->visible(false);
}

bool OnlineMatch::live() const { return matchClient.synced && matchClient.view.state.phase == Phase::Play; }

// ---- In and out

void OnlineMatch::expectSnapshots() { receiving_ = true; }

void OnlineMatch::matchPacketReceived(int command, const char* payload, int length) {
  if (!receiving_ || length <= 0) return;
  NetPacket packet{command, std::string(payload, size_t(length)), matchClockUs()};
  std::lock_guard lock(packetMutex);
  packetQueue.push_back(std::move(packet));
  if (packetQueue.size() > mostQueuedPackets) packetQueue.pop_front();
}

// True: there was a snapshot.
bool OnlineMatch::feedClient() {
  std::deque<NetPacket> packets;
  {
    std::lock_guard lock(packetMutex);
    packets.swap(packetQueue);
  }
  bool snapshot = false;
  for (const NetPacket& packet : packets) {
    if (packet.command == match::datagram::relay) {
      matchClient.receiveRelay(packet.bytes);
      continue;
    }
    matchClient.receive(packet.bytes, packet.receivedAt);
    watch_.snapshotCame();
    snapshot = true;
  }
  return snapshot;
}

void OnlineMatch::netButton(Button button, bool down) {
  const auto bit = uint8_t(1 << (int(button) - int(Button::left)));
  const bool direction = bit & match::button::held;
  if (!direction && !down) return;
  if (direction) run_.heldButtons = down ? bit : run_.heldButtons & ~bit;
  const int64_t now = matchClockUs();
  matchClient.buttons(run_.heldButtons, direction ? 0 : bit, now);
  sendOnlineInput(now);
}

int64_t OnlineMatch::usePowerup(const std::string& name) { return matchClient.usePowerup(match::itemFromName(name), matchClockUs()); }

void OnlineMatch::sendOnlineInput(int64_t now) {
  if (matchClient.spectator || !matchClient.packetDue(now) || !datagramsCanGo()) return;
  std::string packet;
  matchClient.writePacket(packet, now);
  delegate()->matchSocket->udp()->cmdBytes(match::datagram::inputs, packet);
}

// True when the own figure can move again: once as predicted, which may be too early, and once as the host confirms it.
bool OnlineMatch::ownFigureGotFree() {
  const int me = match::playerOf(match_.context.mySide);
  const int helpless = match::isHelpless(matchClient.view.state.players[me]) + match::isHelpless(matchClient.confirmed.players[me]);
  return helpless < std::exchange(run_.helpless, helpless);
}

// ---- One frame

void OnlineMatch::onlineFrame(float dt) {
  const bool heard = feedClient();
  const int64_t now = matchClockUs();
  sendOnlineInput(now);
  if (!matchClient.synced) return;
  matchClient.update(now);
  if (ownFigureGotFree()) matchClient.buttons(run_.heldButtons, 0, now);  // the rules release a helpless player's buttons
  sendOnlineInput(now);
  if (heard && watch_.connectionProblem && !hostPaused() && !matchClient.stalled) watch_.recovered();

  const bool first = !std::exchange(run_.firstFrameDone, true);
  if (first) catchUp();
  followPhase();
  showClock();
  moveBodies();

  events_.clear();
  matchClient.takeEvents(events_);
  for (const match::Event& event : events_) onlineEvent(match_, event);
  // The first frame shows all powers that are in force already. Mute them, or they would all sound at once.
  AudioManager::getInstance()->effectsHeld = first;
  onlineVisuals(match_, matchClient.view.state);
  AudioManager::getInstance()->effectsHeld = false;

  makeUpForLostEvents(dt);
  showGhosts();
  if (const MatchContext& context = match_.context; context.matchStarted && !context.connectionPause && !context.matchOver) animate();
  giveUpOnSilence(heard, dt);
}

void OnlineMatch::catchUp() {
  const match::State& state = matchClient.view.state;
  match_.start.firstSnapshotCame();
  watch_.recovered();
  match_.goals.announceScore(state.players[0].score, state.players[1].score);
  if (state.golden) match_.stage.scoreBoard->makeGold();
}

void OnlineMatch::followPhase() {
  const match::State& confirmed = matchClient.confirmed;
  if (confirmed.phase == Phase::Play || confirmed.phase == Phase::Pause) return match_.start.startMatch();
  if (confirmed.phase == Phase::Over || !match_.stage.counterNode->visible()) return;
  const int digit = match::countdownDigit(matchClient.rules, confirmed);
  if (std::exchange(run_.countdownDigit, digit) != digit) match_.start.showCounterDigit(digit);
}

void OnlineMatch::showClock() {
  const match::Rules& rules = matchClient.rules;
  const match::State& confirmed = matchClient.confirmed;
  const int played = int(std::max<int64_t>(0, confirmed.time - rules.waitUs - rules.countdownUs) / 1'000'000);
  const int shown = rules.timed ? match::clockSeconds(confirmed) : played;
  if (rules.timed) match_.powers.showDiamondSpecialItems(shown, true);
  ScoreBoard& board = *match_.stage.scoreBoard;
  board.setTime(shown);
  board.setP1Ticks(matchClient.lastHeader.ticks[0]);
  board.setP2Ticks(matchClient.lastHeader.ticks[1]);
}

void OnlineMatch::moveBodies() {
  const auto& view = matchClient.view;
  for (int p : {0, 1}) {
    MatchBody& body = match_.stage.player(match::sideOf(p))->body;
    body.x = float(view.playerX[p]);
    body.y = float(view.playerY[p]);
    body.vy = float(match::gamePlayerSpeed(matchClient.rules, view.playerVy[p]));
    body.cloneX = float(view.cloneX[p]);
    body.cloneY = float(view.cloneY[p]);
  }
  Flight& ball = match_.ball;
  match_.view.turnBall(float(view.ballX) - ball.x);
  ball = {float(view.ballX), float(view.ballY), float(match::gameBallSpeed(matchClient.rules, view.ballVx)),
          float(match::gameBallSpeed(matchClient.rules, view.ballVy))};
}

// After a gap in the snapshots a goal, or the whistle after it, is known only from the state.
void OnlineMatch::makeUpForLostEvents(float dt) {
  const MatchContext& context = match_.context;
  const match::State& confirmed = matchClient.confirmed;

  const int score1 = confirmed.players[0].score, score2 = confirmed.players[1].score;
  const bool goalMissed = score1 > context.lastScore1 || score2 > context.lastScore2;
  if (hasLasted(run_.scoreMismatchTime, goalMissed, dt, 1.5f)) match_.goals.goal(score1, score2);

  const bool playedOn = context.matchStarted && !context.ballInPlay && live() && confirmed.phase == Phase::Play;
  if (hasLasted(run_.whistleOverdueTime, playedOn, dt, .5f)) match_.goals.onEventRemoteResetPositions();
  if (confirmed.golden && !match_.stage.scoreBoard->goldenGoal) match_.stage.scoreBoard->makeGold();
}

void OnlineMatch::showGhosts() {
  const match::State& confirmed = matchClient.confirmed;
  const MatchStage& stage = match_.stage;
  if (stage.ballGhost) {
    stage.ballGhost->visible(true);
    stage.ballGhost->pos(stage.ballPlace(fieldPlace(confirmed.ballX, confirmed.ballY)));
  }
  const int side = match_.context.mySide;
  if (PlayerActor* ghost = stage.ghosts[side]) {
    const match::PlayerState& player = confirmed.players[match::playerOf(side)];
    if (!ghost->visible()) ghost->setHead(stage.myPlayer()->getStyle().head);
    ghost->visible(true);
    ghost->setPosition(stage.figurePlace(fieldPlace(player.x, player.y)));
  }
}

void OnlineMatch::animate() {
  MatchContext& context = match_.context;
  run_.frameFraction += context.frameFactor;
  const int wholeFrames = int(run_.frameFraction);
  run_.frameFraction -= float(wholeFrames);
  context.resetFrames = std::max(0, context.resetFrames - wholeFrames);

  for (int side : {1, 2}) {
    const match::PlayerState& player = matchClient.view.state.players[match::playerOf(side)];
    Input& input = match_.stage.player(side)->body.input;
    const bool free = !match::isHelpless(player);
    input.left = free && (player.buttons & match::button::left);
    input.right = free && (player.buttons & match::button::right);
    if (player.reverseTime > 0) std::swap(input.left, input.right);
    match_.moves.stepAnimationsForPlayer(side, context.frameFactor, wholeFrames);
    input.kick = input.kick2 = input.jump = false;
  }
  match_.powers.animateExplosion(context.frameFactor);
  match_.powers.blinkBomb(context.frameFactor);
}
