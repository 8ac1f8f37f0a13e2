#include "MatchStart.h"

#include "MatchSettings.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "game/bot/OfflineAI.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/ScoreBoard.h"
#include "game/hud/SmileyNode.h"
#include "game/items/PopupSelectItems.h"
#include "game/online/Commands.h"
#include "game/page/Match.h"
#include "game/search/PopupSearchMatch.h"
#include "game/skills/Api.h"
#include "game/stadium/Stadium.h"
#include "net/SocketTCP.h"
#include "rooms/cups/Api.h"

MatchStart::MatchStart(Match& match) : players(match), match_(match), steps_(Alive::under(match.alive)) {}

engine::Timer MatchStart::later(float seconds, void (MatchStart::*step)()) {
  return engine::after(steps_, seconds, [this, step] { (this->*step)(); });
}

void MatchStart::stop() {
  steps_.renew();
  picking_ = false;
}

void MatchStart::reset() {
  stop();
  hideMatchCounter();
  match_.stage.useItemMenu->visible(false);
  players.reset();
  match_.context.everyoneReady = match_.context.allPlayersFetched = false;
  match_.context.powersUsed = 0;
}

void MatchStart::awaitServer(float seconds) {
  serverLimit_.stop();
  serverLimit_ = later(seconds, &MatchStart::startTimedOut);
}

void MatchStart::startTimedOut() {
  delegate()->forceFakePlayer = true;
  const std::string title = tr("Match is Canceled"), message = tr("You failed connecting to the game.");
  if (match_.context.setup.multiplayerMatch) return match_.exit.returnWithAlert(title, message);
  match_.link.hangUp();
  match_.online.stopOnline();
  match_.stage.pauseOverlay->visible(false);
  delegate()->mainSocket->connectToLobby({});
  match_.search.callOff(title, message);
}

// ---- Up to the pick

void MatchStart::onAllPlayersConnected() {
  if (match_.search.calledOff()) return;
  serverLimit_.stop();
  match_.context.matchFound = true;  // not set yet against a friend or in a rematch: neither begins with a search
  const MatchSetup& setup = match_.context.setup;
  if (setup.bonusMatchFactor == 1 || !setup.stakeMatch) sound("but3.wav");
  if (auto& screen = match_.search.popupSearchMatch) screen->foundStep1();
  match_.link.ask(command::matchPlayers, {}, [this](const Reply& reply) { players.matchDataCall(reply.whole); });
}

void MatchStart::onAllPlayersFetched() {
  if (std::exchange(match_.context.allPlayersFetched, true)) return;
  const MatchSetup& setup = match_.context.setup;
  const bool bonus = setup.bonusMatchFactor != 1;
  for (int side : {1, 2}) match_.stage.player(side)->updateScale();
  if (setup.localSimulation() && !bonus) sound("but3.wav");
  auto screen = match_.search.popupSearchMatch;
  screen->foundStep2();

  const bool bannerFirst = bonus && !setup.stakeMatch;
  if (bannerFirst) engine::after(screen->alive, 3, engine::guard(steps_, [screen] { screen->foundBonusMatch(); }));
  const float introSeconds = setup.stakeMatch ? 6 : 3;  // the stakes take their time to fly into the vault
  later(bannerFirst ? 7 : introSeconds, &MatchStart::openPick);

  match_.end.matchBegins();
  match_.stage.smileyNode->visible(true);
  match_.stage.smileyNode->showButton();
}

void MatchStart::openPick() {
  picking_ = true;
  if (auto& screen = match_.search.popupSearchMatch) screen->setTitle(tr("Match is Loading"));
  if (auto& picker = match_.stage.popupSelectItems) return picker->open();
  onPopupSelectItemsClosed();
}

void MatchStart::onPopupSelectItemsClosed() {
  const MatchContext& context = match_.context;
  if (!std::exchange(picking_, false)) return;  // the picker also closes when its match is off
  if (!context.setup.localSimulation()) {
    match_.link.tell(command::ready, {{"ready", true}});
    if (!context.everyoneReady) awaitServer(patience::handshake);
    return;
  }
  meetComputer();
  onGameSettings(localSettings(match_));
  match_.stage.applyBallSize(context.localRules.ballSize);
  onEveryoneReady();
  match_.computer.offlineAI->reset();
}

void MatchStart::meetComputer() {
  const MatchContext& context = match_.context;
  match_.local.begin();
  OfflineAI& computer = *match_.computer.offlineAI;
  if (!context.setup.cupMatch) return computer.calculateMistakeFrequencyFromFans(supportersOf(match_, context.mySide));

  match_.goals.resetBall();
  match_.goals.resetHeads();
  match_.stage.ball->visible(false);
  showCupPlayers();
  computer.calculateMistakeFrequencyFromFans(supportersOf(match_, context.opponentSide()));
  if (context.customMatch()) computer.setMistakeFrequency(float(10 - ZebCupManager::getInstance()->botDifficulty) / 9);
}

void MatchStart::showCupPlayers() {
  const auto& user = *UserSettings::getInstance();
  const auto& cups = *ZebCupManager::getInstance();
  const std::string rival = cups.rivalName(cups.getCurrentCupLevel());
  // Only a server tells the player's country. Until one has, take the device's.
  const bool countryKnown = !user.getCountry().empty() || !user.getSelectedCountry().empty();
  const std::string country = countryKnown ? user.getCountry() : Bridge::getInstance()->getCountryCode();
  ScoreBoard& board = *match_.stage.scoreBoard;
  board.setCountry1(country);
  board.setCountry2(country);
  board.setName1(match_.context.mySide == 1 ? user.getUsername() : rival);
  board.setName2(match_.context.mySide == 2 ? user.getUsername() : rival);
}

// ---- Onto the field

bool MatchStart::onGameSettings(const Json& settings) {
  if (!settings.has("goalarea") || !settings.has("ball")) return false;
  match_.context.gameSettings = settings;
  if (!match_.context.setup.localSimulation()) match_.online.startOnline();
  applySettings(match_);
  return true;
}

void MatchStart::onEveryoneReady() {
  MatchContext& context = match_.context;
  if (context.matchOver || match_.search.calledOff()) return;
  stop();
  if (auto& picker = match_.stage.popupSelectItems) picker->close();
  context.everyoneReady = true;
  if (auto& screen = match_.search.popupSearchMatch) screen->setTitle(tr("Match is Starting"));
  match_.stage.smileyNode->missionPending = true;
  if (context.setup.cupMatch || context.setup.spectating)
    onEveryoneReadyStep2();
  else
    step2_ = later(3, &MatchStart::onEveryoneReadyStep2);

  if (context.setup.localSimulation()) return;
  match_.online.expectSnapshots();
  waitingOverlay_ = engine::after(steps_, 5, [this] {
    match_.hold.pauseCountdown = -1;
    match_.stage.pauseOverlay->visible(true);
  });
  awaitServer(patience::firstSnapshot);
}

void MatchStart::firstSnapshotCame() {
  waitingOverlay_.stop();
  serverLimit_.stop();
  match_.stage.pauseOverlay->visible(false);
}

void MatchStart::onEveryoneReadyStep2() {
  const MatchSetup& setup = match_.context.setup;
  MatchStage& stage = match_.stage;
  step2_.stop();
  placeSmileyButton();
  if (setup.tutorialMatch) {
    stage.myPlayer()->setStyle({});
  } else {
    pointAtOwnFigure();
    engine::after(steps_, .5f, [&stage] { stage.scoreBoard->show(); });
  }
  match_.controls.faceGoal();

  setVisible({stage.player1, stage.world, stage.stadium, stage.counterNode}, true);
  stage.player2->visible(!setup.tutorialMatch);
  match_.search.closeScreen();
  if (!setup.stakeMatch) playAmbient();
  if (setup.has(RoomFeature::randomItem)) match_.powers.refreshRandomPower();
  if (setup.localSimulation()) startMatchCounter();
  if (!setup.spectating && players.known()) later(15, &MatchStart::refreshProfile);
}

void MatchStart::placeSmileyButton() {
  const MatchStage& stage = match_.stage;
  SmileyNode& emotes = *stage.smileyNode;
  const bool onLeft = Stored<bool>("isSmileyButtonOnLeft", true);
  if (onLeft)
    emotes.buttonToLeft();
  else
    emotes.buttonToRight();
  const bool covered = onLeft ? stage.menuInGame->isOpen() : stage.useItemMenu->isOpen();
  if (!covered) return emotes.showButton();
  emotes.hideButton();
  emotes.setButtonVisible(false);
}

void MatchStart::pointAtOwnFigure() {
  const MatchContext& context = match_.context;
  const PlayerActor& figure = *match_.stage.myPlayer();
  if (figure.hasSmiley() || context.setup.spectating) return;
  const float height = context.has(RoomFeature::bigPlayers) ? 50_u : 20_u;
  match_.hints.showArrowAtPosition({figure.getPosition().x, height * PlayerSkillManager::getInstance()->getScaleFactor(context.mySide)});
}

// Fetches the user's profile again, because the result shows what has changed since the entry was paid.
void MatchStart::refreshProfile() {
  const int side = match_.context.mySide;
  auto answered = [this, side](const Reply& reply) {
    if (!reply.ok) return;
    auto& user = *UserSettings::getInstance();
    user.setRank(reply.result.number("stats.rank", user.getRank()));
    takeProfileBalances(reply.result);
    if (reply.result.text("user.username").empty()) return;
    engine::after(steps_, 3, [this, side, data = reply.result] { players[side].data = data; });
  };
  match_.link.ask(command::profile, {{"id", players[side].id}}, engine::guard(steps_, answered));
}
