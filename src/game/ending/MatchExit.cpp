#include "MatchExit.h"

#include "core/AudioManager.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/SmileyNode.h"
#include "game/online/Commands.h"
#include "game/page/Match.h"
#include "net/SocketTCP.h"
#include "rooms/cups/Api.h"
#include "store/boosters/Api.h"
#include "store/money/Api.h"
#include "ui/popups/Dialogs.h"
#include "ui/popups/PopupConfirm.h"

MatchExit::MatchExit(Match& match) : match_(match) {}

void MatchExit::returnToPage() { delegate()->page(match_.context.returnPage, match_.context.returnParams(), false); }

void MatchExit::returnWithAlert(const std::string& title, const std::string& message) {
  if (!Alive::Token(match_.alive)) return;
  if (delegate()->pageSwitching) {  // this page is only just opening
    match_.after(0, [=, this] { returnWithAlert(title, message); });
    return;
  }
  delegate()->page(match_.context.returnPage);
  delegate()->tellOfMatchLine(title, message);
}

// ---- On

bool MatchExit::entryCovered() const {
  const MatchSetup& setup = match_.context.setup;
  return !setup.stakeMatch || delegate()->entryBalance() >= setup.entryPrice ||
         SpecialProductManager::getInstance()->getX2TimeLeft(Booster::combinedTicket) > 0;
}

bool MatchExit::checkEntry() {
  if (entryCovered()) return true;
  notEnoughGold();
  return false;
}

void MatchExit::notEnoughGold() {
  const MatchSetup& setup = match_.context.setup;
  const std::string message =
      setup.entryInDiamonds ? tr("You don't have enough diamond.") : tr("You don't have enough gold to play in this room.");
  openNotEnoughCurrency(setup.entryInDiamonds ? Currency::diamonds : Currency::gold, message, true);
}

void MatchExit::onEventNextMatch(bool entryChecked) {
  const MatchSetup& setup = match_.context.setup;
  if (setup.teamLeagueMatch) return returnToPage();
  if (!setup.multiplayerMatch && !entryChecked && !checkEntry()) return;
  match_.search.onEventStartWaiting();
  if (setup.multiplayerMatch)
    match_.link.connectToNamedServer();
  else
    match_.search.makeMatchmakingRequest();
}

// ---- Out

void MatchExit::exitAction() {
  const MatchContext& context = match_.context;
  const MatchSetup& setup = context.setup;
  if (exiting_ || exitConfirm) return;
  if (setup.tutorialMatch) {
    match_.after(.1f, [] { delegate()->page("Splash"); });
    return;
  }
  if (setup.cupMatch) return leaveCup();
  auto tellAndLeave = [this] { exitAfterServerCall(); };
  if (setup.multiplayerMatch) return leaveBy(tellAndLeave);

  if (costsNothing()) return returnToPage();
  confirmLeaving(context.matchFound ? tr("If you exit the game you will lose points and fans.") : tr("Do you want to return to the menu?"),
                 tellAndLeave);
}

void MatchExit::leaveBy(Fn way) {
  if (!betRuns()) return way();
  confirmLeaving(tr("If you exit the game you will lose %s gold.", intFormat(match_.context.setup.entryPrice)), std::move(way));
}

void MatchExit::confirmLeaving(const std::string& message, Fn way) {
  exitConfirm = confirm({.title = tr("Return To Menu"), .message = message}, engine::guard(match_.alive, std::move(way)));
}

bool MatchExit::betRuns() const {
  const MatchContext& context = match_.context;
  const bool inPlay = context.everyoneReady && !context.matchOver;
  return context.setup.multiplayerMatch && context.setup.stakeMatch && (inPlay || match_.end.seriesUndecided);
}

bool MatchExit::costsNothing() const {
  if (betRuns()) return false;
  const MatchContext& context = match_.context;
  const bool decided = context.matchOver || (context.allPlayersFetched && match_.end.robotReport.sent());
  const bool searching = context.buttonsHidden && !context.matchFound && !context.matchStarted;
  return decided || searching;
}

void MatchExit::closeConfirm() {
  if (exitConfirm) exitConfirm->close();
}

void MatchExit::stopPlay() {
  exiting_ = true;
  match_.context.menuPaused = true;  // halts a match on the device, because its time could run out before the page is left
  match_.start.stop();
  AudioManager::getInstance()->stopBackgroundMusic();
}

void MatchExit::leaveCup() {
  stopPlay();
  match_.menus.closePausePopup();
  ZebCupManager::getInstance()->leftMatch();
  match_.after(.1f, [overlay = Busy()] { delegate()->page("Modes", {{"openPlayCup", "OK"}}, false); });
}

void MatchExit::exitAfterServerCall() {
  stopPlay();
  match_.after(.1f, [this] { leave(); });
}

void MatchExit::leave() {
  constexpr float patience = 3;
  MatchContext& context = match_.context;
  const MatchSetup& setup = context.setup;
  const MatchStage& stage = match_.stage;
  context.pageParams = context.returnParams();
  if (context.matchFound && !setup.multiplayerMatch) context.pageParams["openPenalty"] = "OK";
  context.leaving = true;
  setVisible({stage.menuInGame, stage.useItemMenu, stage.pauseOverlay, stage.smileyNode}, false);

  auto goHome = [&context] { delegate()->page(context.returnPage, context.pageParams, false); };
  auto answered = [goHome](const Reply&) { goHome(); };
  if (!setup.localSimulation() && delegate()->matchSocket->connected())
    match_.link.ask(command::leaveMatch, {}, answered, {.raw = true});
  else if (setup.robotMatch && context.allPlayersFetched && !context.matchOver && !match_.end.robotReport.sent())
    match_.end.robotReport.leave(answered);
  else
    return goHome();
  match_.after(patience, [goHome, overlay = Busy()] { goHome(); });
}
