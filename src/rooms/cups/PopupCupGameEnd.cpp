#include "PopupCupGameEnd.h"

#include "Api.h"
#include "core/AudioManager.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/OfflineProfile.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "game/figure/Api.h"
#include "store/money/Api.h"
#include "ui/Make.h"
#include "ui/popups/Dialogs.h"

namespace {

constexpr Color endShadow{20, 20, 20, 125};

std::string verdict(bool won, int lead) {
  if (won) return tr("You Won");
  if (lead > 0) return tr("Failed");  // at the objective
  return lead == 0 ? tr("Tie") : tr("You Lost");
}

void backToCups(bool fade) { delegate()->page("Modes", {{"openPlayCup", "OK"}}, fade); }

}  // namespace

void openCupGameEnd(int userSide, int p1Score, int p2Score) { openPopup<PopupCupGameEnd>(userSide, p1Score, p2Score); }

void PopupCupGameEnd::setUp(int side, int leftGoals, int rightGoals) {
  userSide = side;
  p1Score = leftGoals;
  p2Score = rightGoals;
  popup->closableByBackKey = false;
}

PopupCupGameEnd::Outcome PopupCupGameEnd::readMatch() const {
  const ZebCupManager& cups = *ZebCupManager::getInstance();
  const int level = cups.getCurrentCupLevel();
  return {.level = level,
          .won = cups.isWin(userGoals(), rivalGoals()),
          .replay = cups.replaying,
          .rivalName = cups.rivalName(level),
          .rivalStyle = cups.getRivalStyleForCupLevel(cups.selectedCup, level)};
}

void PopupCupGameEnd::build() {
  ZebCupManager& cups = *ZebCupManager::getInstance();
  const Outcome match = readMatch();
  cups.customMatch = cups.replaying = false;

  content()->scale(getSceneScale() * .9f);
  const Rect ground = content()->add<Sprite>({.z = -1, .height = 1_h}, "popup/zebcup/bg.png")->box();
  addTitle(match.won);
  addPlayer(1, match);
  addPlayer(2, match);
  addScores();
  const bool setback = !match.won && !match.replay;
  if (setback && cups.didLostManyMatches())
    addSkipOffer(ground);
  else
    addContinue();
}

void PopupCupGameEnd::addTitle(bool won) {
  const int lead = userGoals() - rivalGoals();
  const std::string title = verdict(won, lead);
  const Color color = won ? Color{233, 238, 0} : Color{239, 72, 61};
  addText(content(), {.at = {0, .31_h}}, title, look(40_u, color).shaded({0, 0, 0, 120}, {2_u, -2_u}).within(.6_h));
  // If there was an objective, its alert has played a sound already.
  if (won && !ZebCupManager::getInstance()->objective.available) engine::after(alive, .2f, [] { sound("forGoldWin.wav"); });
  if (lead <= 0) engine::after(alive, .25f, [] { sound("forGoldLose.wav"); });
}

void PopupCupGameEnd::addPlayer(int side, const Outcome& match) {
  const UserSettings& user = *UserSettings::getInstance();
  const bool own = side == userSide;
  const float x = side == 1 ? -.45_h : .45_h;
  content()->add<Sprite>({.at = {x, .04_h}, .height = .48_h}, own == match.won ? "popup/zebcup/winner.png" : "popup/zebcup/loser.png");
  addText(content(), {.at = {x, -.185_h}, .z = 1}, own ? user.getUsername() : match.rivalName, look(14_u).shaded(endShadow).within(.32_h));
  auto* figure = content()->add<PlayerActor>()->init(side - 1, false);
  figure->setStyle(own ? user.getStyle() : match.rivalStyle);
  figure->setScale(.6_u);
  figure->setPosition({x, -.077_h});
  figure->animateForUI(false, true);
}

void PopupCupGameEnd::addScores() {
  auto addScore = [this](float x, int goals, int others) {
    const Color color = goals > others ? Color{254, 205, 47} : ink::white;
    addText(content(), {.at = {x, 0}}, to_string(goals), look(60_u, color, "forcetogrobold").shaded(endShadow, {2_u, -2_u}).within(52_u));
  };
  addScore(-50_u, p1Score, p2Score);
  addText(content(), {}, "-", look(60_u, ink::white, "forcetogrobold").shaded(endShadow, {2_u, -2_u}));
  addScore(50_u, p2Score, p1Score);
}

void PopupCupGameEnd::addContinue() {
  addButton(content(), {.at = {0, -100_u}, .height = 50_u}, "button/orange-150x50.png", tr("Continue"), [this] {
    close();
    engine::after(engine::page()->alive, .1f, [] { backToCups(true); });
  });
}

void PopupCupGameEnd::addSkipOffer(Rect ground) {
  addButton(content(), {.at = {ground.right() - 10_u, ground.top() - 10_u}, .height = 47_u, .name = "close"}, "popup/zebcup/close.png",
            [] { backToCups(true); });
  const int price = ZebCupManager::getInstance()->getSkipPrice();
  auto* button = addButton(content(), {.at = {0, -.32_h}, .height = .12_h}, "popup/zebcup/goldButton.png",
                           tr("Skip this match for %s gold", intFormat(price)), [this, price] { askToSkip(price); });
  button->label->style(look(.05_h).shaded({0, 0, 0, 100}).within(button->size().x * .9f));
}

void PopupCupGameEnd::askToSkip(int price) {
  if (!payable({price}, tr("You don't have enough gold to skip to the next match."))) return;
  confirm({.title = tr("Skip For %s", intFormat(price)),
           .message = tr("Are you sure you want to skip to the next match by paying gold?"),
           .goldTitle = true},
          engine::guard(alive, [this, price] { skip(price); }));
}

void PopupCupGameEnd::skip(int price) {
  {
    StoreTogether paidAndSkipped;
    OfflineProfile::addGold(-price);
    ZebCupManager::getInstance()->skipMatch();
  }
  sound("purchase.wav");
  close();
  engine::after(engine::page()->alive, 1, [overlay = Busy()] { backToCups(false); });
}
