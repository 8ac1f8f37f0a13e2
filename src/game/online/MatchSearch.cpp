#include "MatchSearch.h"

#include "Commands.h"
#include "core/Delegate.h"
#include "core/RobotMatches.h"
#include "core/Stored.h"
#include "core/Sums.h"
#include "core/UserSettings.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/SmileyNode.h"
#include "game/items/PopupSelectItems.h"
#include "game/page/Match.h"
#include "game/search/PopupSearchMatch.h"
#include "game/skills/Api.h"
#include "game/stadium/Stadium.h"
#include "net/SocketTCP.h"
#include "progress/bags/Api.h"
#include "progress/events/Api.h"
#include "teams/service/Api.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/Dialogs.h"
#include "ui/popups/PopupConfirm.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr float slowLineMs = 150;
constexpr float searchWindow = 40, expandOfferAfter = 25;
constexpr int mostLatencyWaits = 4;

bool peopleOnly(const MatchSetup& setup) {
  return setup.teamLeagueMatch || (setup.roomType == leagueId::event && EventManager::getInstance()->eventRoomOnlyRealPlayers);
}

bool isTopRoom(int league) { return league == leagueId::legend || league == leagueId::champions || league == leagueId::fantastic; }

bool lineIsSlow() {
  const Delegate& d = *delegate();
  return d.mainSocket->getLatencyAverage() > slowLineMs || (d.hasLatencyData() && d.getGlobalLatency() > slowLineMs);
}

bool takeForcedRobot() {
  if (!std::exchange(delegate()->forceFakePlayer, false)) return false;
  Stored<double>(Of::Account, "lastForceFakePlayerTime", 0, Key::Scrambled).set(engine::wholeEpochMinutes());
  return true;
}

PlayerCard::Player userCard() {
  const auto& user = *UserSettings::getInstance();
  PlayerCard::Player card{
      .style = user.getStyle(),
      .name = user.getUsername(),
      .country = user.getCountry(),
      .rank = user.getRank(),
      .fans = user.getSupporters(),
      .figureScale = PlayerSkillManager::getScaleFactorForLevel(PlayerSkillManager::getInstance()->getSkillLevel(SkillType::scale))};
  if (auto* teams = TeamManager::getInstance(); teams->hasTeam()) {
    const auto& team = teams->getTeamData();
    card.team = {team.icon, team.name, team.clanId};
  }
  return card;
}

}  // namespace

MatchSearch::MatchSearch(Match& match) : match_(match) {}

void MatchSearch::begin() {
  onEventStartWaiting();
  match_.link.listen();
  match_.end.listen();
  if (match_.context.setup.multiplayerMatch) {
    match_.link.matchInstanceId = match_.context.param("iid");
    return match_.link.connectToNamedServer();
  }
  onPush(match_.alive, command::matchServerAssigned, [this](const Reply& push) { matchServerAssigned(push.whole); });
  onPush(match_.alive, command::opponentToSimulate, [this](const Reply& push) { opponentToSimulate(push.whole); });
  onPush(match_.alive, command::searchRange, [this](const Reply& push) {
    if (!popupSearchMatch || !push.whole.has("min") || !push.whole.has("max")) return;
    popupSearchMatch->setSearchMinRange(push.whole.number("min"));
    popupSearchMatch->setSearchMaxRange(push.whole.number("max"));
  });
  makeMatchmakingRequest();
}

void MatchSearch::entered() {
  if (popupSearchMatch) popupSearchMatch->activate();
}

void MatchSearch::withdraw() {
  const MatchSetup& setup = match_.context.setup;
  // A request for a robot is on the server's list, too, until it is answered.
  if ((setup.robotMatch && !awaitSimulatedOpponent) || setup.multiplayerMatch || !delegate()->mainSocket->connected()) return;
  tell(command::search, {{"id", delegate()->matchInstanceId}, {"active", false}});
}

// ---- The waiting state, from which every match on this page starts

void MatchSearch::onEventStartWaiting() {
  hideField();
  forgetLastMatch();
  PopupManager::getInstance()->closeOpenPopups();
  openScreen();
  engine::dropUnusedTextures();
  match_.wastingReferee.resetWarnings();
  match_.goals.resetGame();
  match_.controls.dim();
}

void MatchSearch::hideField() {
  const MatchStage& stage = match_.stage;
  setVisible({stage.smileyNode, stage.world, stage.stadium, stage.player1, stage.player2}, false);
  stage.smileyNode->hideButton();
  stage.ball->visible(true);  // stays unseen until the world is shown
}

void MatchSearch::forgetLastMatch() {
  MatchContext& context = match_.context;
  MatchSetup& setup = context.setup;
  applyBonus(setup, 1);
  setup.robotMatch = false;
  context.matchStarted = false;
  context.buttonsHidden = true;
  context.lastScore1 = context.lastScore2 = 0;
  stopTimers();
  match_.rematch.reset();
  match_.start.reset();
  match_.online.reset();
  match_.end.reset();
  match_.computer.dismiss();
}

void MatchSearch::openScreen() {
  const bool ranked = !match_.context.setup.multiplayerMatch;
  auto* screen = (new PopupSearchMatch)->setUp();
  screen->user = userCard();
  const int fans = screen->user.fans;
  screen->setSearchMinRange(int(fans * 9LL / 10));
  screen->setSearchMaxRange(fans < 1 ? 10 : saturated(fans * 11LL / 10));
  screen->setRanked(ranked);
  screen->setTitle(ranked ? tr("Finding An Opponent") : tr("Opponent is Connecting"));
  screen->openAndForget();
  popupSearchMatch = screen;
  if (!std::exchange(holdSearchActivation, false)) screen->activate();
}

void MatchSearch::closeScreen() {
  if (popupSearchMatch) std::exchange(popupSearchMatch, nullptr)->destroy();
}

void MatchSearch::closeAlert() {
  if (searchAlert) std::exchange(searchAlert, nullptr)->destroy();
}

// ---- Asking the lobby

void MatchSearch::makeMatchmakingRequest() {
  awaitMatchServer = awaitSimulatedOpponent = true;
  match_.context.rematchCount = 0;
  match_.link.awaitHandshake();
  match_.link.hangUp();
  delegate()->mainSocket->connectToLobby({});
  TimedBag::updateBagCountIfNecessary();
  searchRetries = 0;
  latencyCheckFake();
}

void MatchSearch::searchAgainWithRobot() {
  delegate()->forceFakePlayer = true;
  match_.context.matchFound = false;
  makeMatchmakingRequest();
}

void MatchSearch::latencyCheckFake() {
  SocketTCP& lobby = *delegate()->mainSocket;
  if (!lobby.hasLatencyData() && lobby.udpReady()) {
    if (searchRetries < mostLatencyWaits) {
      ++searchRetries;
      nextStep_ = match_.after(3, [this] { latencyCheckFake(); });
      return;
    }
    lobby.addFakeLatencyData();
  }

  MatchSetup& setup = match_.context.setup;
  const bool slow = lineIsSlow();
  const bool newPlayer = robotsToBeat() > 0;
  const bool forced = takeForcedRobot();
  setup.robotMatch = (slow || newPlayer || forced) && !peopleOnly(setup);

  if (slow && (peopleOnly(setup) || isTopRoom(setup.roomType)))
    nextStep_ = match_.after(1, [this] { warnOfSlowLine(); });
  else
    nextStep_ = match_.after(UserSettings::getInstance()->fullSearchOffered ? 3 : 2, [this] { makeMatchmakingRequestAfterTest(); });
}

void MatchSearch::warnOfSlowLine() {
  slowLineWarning_ = confirm(
      {.title = tr("Warning"), .message = tr("Your connection quality is not enough to play in this room. Do you want to play anyway?")},
      engine::guard(match_.alive, [this] { makeMatchmakingRequestAfterTest(); }),
      engine::guard(match_.alive, [this] { match_.after(.1f, [this] { match_.exit.returnToPage(); }); }));
}

void MatchSearch::makeMatchmakingRequestAfterTest() {
  const MatchContext& context = match_.context;
  if (context.matchStarted || context.matchFound) return;
  UserSettings& user = *UserSettings::getInstance();
  Body request{{"id", delegate()->matchInstanceId},
               {"active", true},
               {"offlineMode", context.setup.robotMatch},
               {"leagueID", context.setup.roomType}};
  if (user.isFullSearch()) request.add("fullSearch", true);
  tell(command::search, request.add("useNewRanges", true));

  stopTimers();
  if (popupSearchMatch) popupSearchMatch->startCountdown(searchWindow);
  retry_ = match_.after(searchWindow, [this] {
    onEventStartWaiting();
    makeMatchmakingRequest();
  });
  if (user.fullSearchOffered) return;
  expandOffer_ = match_.after(expandOfferAfter, [this, &user] {
    if (popupSearchMatch) popupSearchMatch->showFullSearchButton();
    user.fullSearchOffered = true;
  });
}

void MatchSearch::stopTimers() {
  for (engine::Timer* timer : {&nextStep_, &retry_, &expandOffer_}) timer->stop();
}

// ---- Its answers

void MatchSearch::found() {
  awaitMatchServer = awaitSimulatedOpponent = false;
  stopTimers();
  if (slowLineWarning_) {  // an earlier request was answered after all, so "No" would now cost a match
    slowLineWarning_->onNo({});
    slowLineWarning_->close();
  }
  match_.context.matchFound = true;
  UserSettings::getInstance()->fullSearchOffered = false;
}

void MatchSearch::matchServerAssigned(const Json& push) {
  if (!awaitMatchServer || push.text("iid").empty() || !push.has("server.ip") || !push.has("server.port")) return;
  found();
  match_.context.setup.robotMatch = false;
  match_.link.matchInstanceId = push.text("iid");
  match_.link.connectMatchSocket(push.text("server.ip"), push.number("server.port"));
}

void MatchSearch::opponentToSimulate(const Json& push) {
  if (!awaitSimulatedOpponent) return;
  found();
  match_.context.setup.robotMatch = true;
  match_.context.selectedItems.clear();
  if (popupSearchMatch) popupSearchMatch->foundStep1();
  match_.start.players.matchDataCall(push);
}

void MatchSearch::opponentDisconnectDuringSearch() {
  if (!popupSearchMatch || searchAlert) return;
  if (!match_.context.setup.multiplayerMatch && !match_.context.matchFound) return match_.exit.onEventNextMatch(true);
  callOff(tr("Opponent Left The Game"), tr("Opponent disconnected from the game or experiencing connection problems."));
}

void MatchSearch::callOff(std::string title, std::string message) {
  if (searchAlert) return;
  match_.context.matchFound = false;
  match_.start.stop();
  if (auto& picker = match_.stage.popupSelectItems) picker->close();
  if (delegate()->isCutOff()) return;  // the page is left anyway, and only one of two alerts would be read
  auto goOn = [this] {
    if (match_.context.setup.multiplayerMatch)
      match_.exit.returnToPage();
    else
      match_.exit.onEventNextMatch(true);
  };
  searchAlert = DialogSimpleAlert::show(std::move(title), std::move(message), engine::guard(match_.alive, goOn));
  searchAlert->popup->closableByBackKey = false;
}

bool MatchSearch::calledOff() const { return bool(searchAlert); }
