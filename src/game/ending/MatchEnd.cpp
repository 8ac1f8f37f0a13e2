#include "MatchEnd.h"

#include <algorithm>

#include "MatchCredits.h"
#include "RobotReportPost.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "engine/Particles.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/ScoreBoard.h"
#include "game/hud/SmileyNode.h"
#include "game/items/PopupSelectItems.h"
#include "game/local/GuardedScore.h"
#include "game/online/Commands.h"
#include "game/page/Match.h"
#include "game/result/PopupGameEnd.h"
#include "game/skills/Api.h"
#include "game/stadium/Stadium.h"
#include "net/SocketTCP.h"
#include "progress/events/Api.h"
#include "progress/missions/Api.h"
#include "rooms/cups/Api.h"
#include "rooms/hosted/Api.h"
#include "store/ads/Api.h"
#include "store/boosters/Api.h"
#include "teams/service/Api.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/PopupManager.h"

using Reason = MatchResult::Reason;

namespace {

constexpr int mostRematches = 2;
constexpr int pointsForWin = 3;
constexpr int backInRoomAfter = 6;  // seconds

GameEndOutcome outcomeFor(int side, int winner) {
  if (winner == 0) return GameEndOutcome::Draw;
  return winner == side ? GameEndOutcome::Won : GameEndOutcome::Lost;
}

int gainBetween(int64_t before, int64_t now) { return int(std::clamp<int64_t>(now - before, -1'000'000'000, 1'000'000'000)); }

}  // namespace

MatchEnd::MatchEnd(Match& match) : robotReport(match), match_(match), steps_(Alive::under(match.alive)) {}

void MatchEnd::listen() {
  RobotReportPost::get().matchEnded.connect(match_.alive, [this](const Reply& push) {
    const MatchContext& context = match_.context;
    const bool comesOnOwnLine = !match_.link.onLobbyLine() && (!context.matchFound || delegate()->matchSocket->connected());
    if (!comesOnOwnLine && !context.setup.robotMatch) endGameCall(push.whole);
  });
}

void MatchEnd::matchBegins() {
  const auto& products = *SpecialProductManager::getInstance();
  record = {.doubleGoldOn = products.getX2TimeLeft(Booster::doubleGold) > 0,
            .doubleFansOn = products.getX2TimeLeft(Booster::doubleFans) > 0,
            .doublePointsOn = products.getX2TimeLeft(Booster::doublePoints) > 0 && !match_.context.setup.teamLeagueMatch};
  robotReport.matchBegins();
}

void MatchEnd::reset() {
  MatchContext& context = match_.context;
  steps_.renew();
  overlay_.reset();
  context.endShown = context.opponentGone = context.opponentConnectionLost = false;
  match_.stage.menuInGame->visible(true);
  RobotReportPost::get().sendAgain();
}

// ---- The result

void MatchEnd::reportRobotResult(int score1, int score2) {
  const MatchResult::Pair score{score1, score2};
  match_.exit.closeConfirm();
  robotReport.timeUp(score, [this, score](const Reply& reply) {
    if (reply.whole.has("type")) return endGameCall(reply.whole);
    if (!match_.context.matchOver) endGame({.won = MatchResult::leader(score), .score = score});
  });
}

void MatchEnd::endGameCall(const Json& message) {
  MatchContext& context = match_.context;
  if (context.matchOver || context.leaving) return;
  const MatchResult result = MatchResult::from(message);
  if (context.setup.spectating) return showSpectator(result);
  if (!context.setup.multiplayerMatch && message.flag("badudpconn")) {
    match_.online.stopOnline();
    return match_.search.callOff(tr("Match is Canceled"), tr("Opponent failed connecting to the game."));
  }

  if (result.reason != Reason::timeUp) context.rematchCount = mostRematches;
  context.opponentConnectionLost = result.reason == Reason::playerPacketLoss;
  context.opponentGone = context.opponentConnectionLost || result.reason == Reason::playerDisconnected;
  context.connectionPause |= context.opponentConnectionLost;
  if (!context.allPlayersFetched) {
    if (context.matchFound) match_.search.opponentDisconnectDuringSearch();
    return;
  }

  if (context.setup.multiplayerMatch)
    match_.link.returnToLobby();  // first, because the next requests go to the lobby
  else if (match_.link.onLobbyLine())
    delegate()->mainSocket->resumeInLobby();
  endGame(result);
}

void MatchEnd::showSpectator(const MatchResult& result) {
  match_.context.matchOver = true;
  match_.start.stop();
  match_.stage.pauseOverlay->visible(false);
  match_.link.returnToLobby();
  const ScoreBoard& board = *match_.stage.scoreBoard;
  const std::string score = sformat("%s %i - %i %s", board.name1Label->text(), result.score[0], result.score[1], board.name2Label->text());
  DialogSimpleAlert::show(tr("Match Over"), score, engine::guard(match_.alive, [this] { match_.exit.returnToPage(); }));
}

void MatchEnd::endGame(const MatchResult& result) {
  MatchContext& context = match_.context;
  const MatchSetup& setup = context.setup;
  context.endShown = context.matchOver = true;
  context.matchFound = context.matchStarted = false;
  creditMissions(match_, result);
  clearField();

  fillRecord(result);
  if (setup.multiplayerMatch) {
    decideSeries(result);
  } else {
    record.outcome = outcomeFor(context.mySide, result.won);
    creditCounters(result, context.mySide, setup.robotMatch);
  }

  if (!setup.teamLeagueMatch) fetchRanks();
  if (!setup.robotMatch) sound("end.wav");
  fetchGains(result);
}

void MatchEnd::clearField() {
  MatchStage& stage = match_.stage;
  match_.start.stop();
  match_.start.hideMatchCounter();
  match_.exit.closeConfirm();
  match_.search.closeAlert();
  match_.search.closeScreen();
  if (stage.popupSelectItems) stage.popupSelectItems->close();
  match_.hints.hideArrow();
  match_.controls.fadeOut();
  match_.wastingReferee.resetWarnings();
  stage.hideWarningSigns();
  stage.hideReferees();
  stage.smileyNode->closeSmileyPanel();
  stage.pauseOverlay->visible(false);
  stage.scoreBoard->hide();
  if (stage.stadium->visible()) return;
  // The match has ended before it began: show a stadium behind the result all the same.
  stage.stadium->createStadium();
  stage.stadium->visible(true);
}

// ---- What the popup shows

SideResult MatchEnd::sideResult(int side, const MatchResult& result) const {
  const auto& player = match_.start.players[side];
  const Json& data = player.data;
  SideResult shown{.style = player.style(),
                   .userId = data.text("user.id", player.id),
                   .username = data.text("user.username"),
                   .country = data.text("user.country"),
                   .goals = result.of(result.score, side),
                   .supporters = player.supporters()};
  if (match_.context.setup.teamLeagueMatch) {
    shown.teamName = data.text("clan.name");
    shown.teamId = data.number("clan.clanid");
    shown.teamLogo = data.number("clan.icon");
  } else {
    shown.rank = data.number("stats.rank");
  }
  return shown;
}

void MatchEnd::fillRecord(const MatchResult& result) {
  const MatchContext& context = match_.context;
  const MatchSetup& setup = context.setup;
  const auto& user = *UserSettings::getInstance();
  MatchPlayers& players = match_.start.players;
  record.ownResult = sideResult(context.mySide, result);
  record.opponentResult = sideResult(context.opponentSide(), result);
  record.ownFigureScale = players[context.mySide].figureScale();
  record.opponentFigureScale = players[context.opponentSide()].figureScale();
  record.goldStat.base = setup.prizeInDiamonds ? user.getDiamond() : user.getGold();
  record.fansStat.base = record.ownResult.supporters;
  record.pointsStat.base =
      setup.teamLeagueMatch ? TeamManager::getInstance()->teamMatchPoints() : players[context.mySide].data.number("stats.points");
  record.withoutPoints = result.withoutPoint;
  record.rematchVisible = context.rematchCount < mostRematches && setup.countsForSeason();
  record.nextMatchVisible = true;
}

void MatchEnd::decideSeries(const MatchResult& result) {
  const MatchContext& context = match_.context;
  const int length = std::max(context.gameSettings.number("matches"), 1);
  const std::optional<int> winner = series_.add(result, length);
  seriesUndecided = !winner;
  const MatchResult::Pair wins = result.winsFromServer.value_or(series_.wins);
  record.matchesToWin = length - MatchResult::of(series_.wins, context.mySide);
  record.ownResult.seriesWins = result.of(wins, context.mySide);
  record.opponentResult.seriesWins = result.of(wins, context.opponentSide());
  if (result.won != 0) record.winnerSide = result.won == context.mySide ? gameWinner::user : gameWinner::opponent;
  record.nextMatchVisible = !winner && !context.setup.playerRoomMatch;  // a room's next match begins in the room
  record.outcome = winner ? outcomeFor(context.mySide, *winner) : GameEndOutcome::Normal;
}

void MatchEnd::fetchRanks() {
  for (SideResult* side : {&record.ownResult, &record.opponentResult})
    ask(steps_, command::playerRank, {{"id", side->userId}}, [this, side](const Reply& reply) {
      side->rank = reply.result.number("rank", side->rank);
      match_.stage.popupGameEnd->updateRanks();
    });
}

void MatchEnd::fetchGains(const MatchResult& result) {
  ask(steps_, command::profile, {}, [this, result](const Reply& reply) {
    takeGains(reply.ok ? reply.result : Json(), result);
    if (match_.context.opponentGone)
      tellOpponentLeft(result.withoutPoint);
    else
      endGameFinal();
    if (const int fans = record.fansStat.delta; fans > 0)
      DailyMissionManager::getInstance()->handleEvent(DailyMissionEventType::GetFans, fans);
  });
}

// A value that the profile lacks counts as unchanged.
void MatchEnd::takeGains(const Json& profile, const MatchResult& result) {
  const MatchSetup& setup = match_.context.setup;
  const bool won = result.won == match_.context.mySide;
  auto gain = [&](const StatRow& row, const char* path) { return gainBetween(row.base, profile.number(path, row.base)); };

  if (profile.has("user.gold")) record.extraGold = result.of(result.extraGold, match_.context.mySide);
  record.goldStat.delta =
      setup.prizeInDiamonds ? gain(record.goldStat, "user.diamond") : gainBetween(record.extraGold, gain(record.goldStat, "user.gold"));
  record.fansStat.delta = gain(record.fansStat, "user.supporters");
  if (setup.teamLeagueMatch) {
    record.pointsStat.delta = won ? pointsForWin : 0;
    TeamManager::getInstance()->lastTeamMatchWon = won;
  } else {
    record.pointsStat.delta = gain(record.pointsStat, "stats.points");
  }

  if (profile.isObject()) GameManager::takeProfile(profile);
  GameManager::sendTags();
}

void MatchEnd::tellOpponentLeft(bool withoutPoint) {
  const MatchContext& context = match_.context;
  std::string message = tr("%s got scared of you and left the game!", record.opponentResult.username);
  if (withoutPoint && !context.setup.multiplayerMatch)
    message = tr("The match is canceled because the opponent was winning.");
  else if (context.opponentConnectionLost)
    message = tr("Opponent disconnected from the game or experiencing connection problems.");
  match_.stage.smileyNode->hideButton();
  DialogSimpleAlert::show(withoutPoint ? tr("Opponent Disconnected") : tr("Opponent Left The Game"), message,
                          engine::guard(steps_, [this] { endGameFinal(); }));
}

// ---- The last steps

void MatchEnd::endGameFinal() {
  match_.context.endShown = true;
  overlay_ = Busy();
  endGameFinalStep0();
}

void MatchEnd::endGameFinalStep0() {
  const MatchContext& context = match_.context;
  if (!context.setup.multiplayerMatch || !context.setup.teamWallMatch) return endGameFinalStep1();
  const SideResult& mine = record.ownResult;
  const SideResult& other = record.opponentResult;
  // Only the player with more goals tells the team, or side 1 after a draw.
  if (mine.goals < other.goals || (mine.goals == other.goals && context.mySide != 1)) return endGameFinalStep1();
  TeamManager::getInstance()->shareMatchResult(sharedSide(mine), sharedSide(other), true,
                                               engine::guard(steps_, [this] { endGameFinalStep1(); }));
}

void MatchEnd::endGameFinalStep1() {
  MatchStage& stage = match_.stage;
  if (!AdManager::getInstance()->isPurchasedRemoveAds()) setVisible({stage.useItemMenu, stage.menuInGame, stage.smileyNode}, false);
  auto afterwards = [this] { engine::after(steps_, .25f, [this] { endGameFinalStep2(); }); };
  engine::after(steps_, 1, [this, afterwards] { adBreak(steps_, false, afterwards); });
}

void MatchEnd::endGameFinalStep2() {
  MatchContext& context = match_.context;
  MatchStage& stage = match_.stage;
  overlay_.reset();
  context.endShown = false;
  stage.smileyNode->buttonToRight();
  if (!context.opponentGone) stage.smileyNode->showButton();  // an open menu may have hidden it
  setVisible({stage.latencyLabel, stage.watchersNode, stage.useItemMenu, stage.ball}, false);
  stage.fireball->stop();
  match_.view.clearTrail();
  if (context.setup.cupMatch) {
    context.matchOver = true;
    const auto [score1, score2] = guardedScore();
    return openCupGameEnd(context.mySide, score1, score2);
  }

  stage.menuInGame->visible(true);
  stage.smileyNode->visible(true);
  auto showResult = engine::guard(steps_, [this, &setup = context.setup] {
    if (setup.multiplayerMatch && setup.teamWallMatch) return delegate()->page("Modes", {{"openTeam", "OK"}}, false);
    openResult();
  });
  auto* events = EventManager::getInstance();
  events->checkIfCompletedEvent(EventManager::PlayMatch, [events, showResult] { events->fetchEventDataForVarnholtIfRequired(showResult); });
}

void MatchEnd::openResult() {
  PopupGameEnd& popup = *match_.stage.popupGameEnd.get();
  popup.onReMatch([this] { match_.rematch.request(); });
  popup.onNextMatch([this] { match_.exit.onEventNextMatch(false); });
  popup.onLeave([this](Fn way) { match_.exit.leaveBy(std::move(way)); });
  popup.open(record);
  match_.rematch.resultOpened();
  if (match_.context.setup.playerRoomMatch) returnToRoomIn(backInRoomAfter);
}

// Counts down only while the result is on top. After another popup the count begins anew.
void MatchEnd::returnToRoomIn(int seconds) {
  if (seconds == 0) return PlayerRooms::returnToRoom();
  engine::after(steps_, 1, [this, seconds] {
    const bool inView = PopupManager::getInstance()->openStack().back() == match_.stage.popupGameEnd->popup;
    returnToRoomIn(inView ? seconds - 1 : backInRoomAfter);
  });
}
