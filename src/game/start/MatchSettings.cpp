#include "MatchSettings.h"

#include <algorithm>
#include <cstdlib>

#include "core/UserSettings.h"
#include "engine/Random.h"
#include "game/bot/OfflineAI.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/ScoreBoard.h"
#include "game/items/Api.h"
#include "game/page/Atlas.h"
#include "game/page/Match.h"
#include "game/stadium/Stadium.h"
#include "rooms/cups/Api.h"
#include "store/boosters/Api.h"
#include "teams/service/Api.h"

namespace {

std::string nameOnBoard(const Match& match, int side) {
  const ScoreBoard& board = *match.stage.scoreBoard;
  return (side == 1 ? board.name1Label : board.name2Label)->text();
}

// ---- Made on the device

// The more fans a computer opponent has, the more it seems to have bought.
StadiumSide drawnDecoration(std::string name, int fans) {
  const float standing = fans > 100 ? float(fans) / 10 : 0;
  auto chance = [&](float share, int of = 100) { return float(engine::roll(of)) < standing * share; };
  return {.drum = chance(.45f),
          .torch = chance(.35f),
          .flag = chance(.4f),
          .banner = chance(.5f),
          .nameTag = chance(.2f) ? std::move(name) : "",
          .jersey = chance(.35f, 20) ? engine::roll(10) + 1 : 0};
}

void addDecoration(Body& settings, int side, const StadiumSide& decoration) {
  const std::string prefix = sformat("p%d_", side);
  settings.add(prefix + "stadiumDrum", decoration.drum)
      .add(prefix + "stadiumTourch", decoration.torch)
      .add(prefix + "stadiumFlag", decoration.flag)
      .add(prefix + "stadiumBanner", decoration.banner)
      .add(prefix + "stadiumNameTag", decoration.nameTag)
      .add(prefix + "stadiumJersey", decoration.jersey);
}

// ---- Applied

void addTeam(Match& match, int side, StadiumSide& half) {
  const MatchContext& context = match.context;
  if (const Json& data = match.start.players[side].data; data.flag("clan.hasclan")) {
    half.teamName = data.text("clan.name");
    half.teamNumber = data.number("clan.icon");
  } else if (context.setup.cupMatch && side == context.mySide) {
    addOwnTeam(half);
  }
}

StadiumSide stadiumHalf(Match& match, int side) {
  const Json& settings = match.context.gameSettings;
  const std::string prefix = sformat("p%d_", side), tag = prefix + "stadiumNameTag";
  StadiumSide half{.supporters = float(std::clamp(settings.real(sformat("p%dsupporters", side)), 0., 1e9)),
                   .drum = settings.flag(prefix + "stadiumDrum"),
                   .torch = settings.flag(prefix + "stadiumTourch"),
                   .flag = settings.flag(prefix + "stadiumFlag"),
                   .banner = settings.flag(prefix + "stadiumBanner"),
                   .nameTag = settings.flag(tag) ? nameOnBoard(match, side) : settings.text(tag),
                   .jersey = settings.number(prefix + "stadiumJersey")};
  addTeam(match, side, half);
  return half;
}

void handOutPowers(Match& match) {
  constexpr size_t mostPowers = 32;
  const MatchContext& context = match.context;
  BySide<std::vector<std::string>> powers;
  for (int side : {1, 2})
    for (const Json& item : context.gameSettings.array(sformat("p%ditems", side)))
      if (!item.text("").empty() && powers[side].size() < mostPowers) powers[side].push_back(item.text(""));
  MenuInGameUseItem& menu = *match.stage.useItemMenu;
  menu.setSelected(powers[context.mySide]);
  menu.reset();
  menu.visible(!context.setup.spectating && !context.setup.tutorialMatch);
  match.stage.scoreBoard->setP1Ticks(int(powers[1].size()));
  match.stage.scoreBoard->setP2Ticks(int(powers[2].size()));
}

}  // namespace

StadiumSide boughtDecoration(std::string name) {
  const auto& products = *SpecialProductManager::getInstance();
  auto owned = [&](StadiumItem item) { return products.getStadiumTimeLeft(item) > 0; };
  return {.drum = owned(StadiumItem::drums),
          .torch = owned(StadiumItem::torches),
          .flag = owned(StadiumItem::flags),
          .banner = owned(StadiumItem::banners),
          .nameTag = owned(StadiumItem::nameTag) ? std::move(name) : "",
          .jersey = products.getStadiumColor()};
}

void addOwnTeam(StadiumSide& half) {
  auto* teams = TeamManager::getInstance();
  if (!teams->hasTeam()) return;
  half.teamName = teams->getTeamData().name;
  half.teamNumber = teams->getTeamData().icon;
}

int ballKindOf(const MatchContext& context) {
  if (context.setup.bonusMatchFactor != 1) return goldenBall;
  const int kind = std::clamp(context.gameSettings.number("ball"), 1, ballKinds);
  const bool chosenByPlayer = context.setup.playerRoomMatch || context.customMatch();
  return kind == goldenBall && !chosenByPlayer ? 2 : kind;
}

float goalAreaOf(const Json& settings) { return float(std::clamp(settings.real("goalarea", 1), .1, 3.)); }

int supportersOf(Match& match, int side) {
  const MatchContext& context = match.context;
  if (!context.setup.cupMatch) return match.start.players[side].supporters();
  return side == context.mySide ? UserSettings::getInstance()->getSupporters() : std::atoi(context.param("opponentFans").c_str());
}

Json localSettings(Match& match) {
  const MatchContext& context = match.context;
  const int mine = context.mySide, other = context.opponentSide();
  const auto& cups = *ZebCupManager::getInstance();
  OfflineAI& computer = *match.computer.offlineAI;
  computer.stock = match.computer.selectItemsForAI();

  Body settings{{"time", to_string(context.localRules.timed ? int(match.local.secondsLeft) : -1)},  // -1: the board keeps its "-"
                {"ball", to_string(context.customMatch() ? cups.ball : engine::roll(ballKinds) + 1)},
                {"p1supporters", supportersOf(match, 1) / 10.},
                {"p2supporters", supportersOf(match, 2) / 10.}};
  addDecoration(settings, mine, boughtDecoration(nameOnBoard(match, mine)));
  addDecoration(settings, other, drawnDecoration(nameOnBoard(match, other), supportersOf(match, other)));
  settings.add("goalarea", sformat("%g", context.has(RoomFeature::smallGoals) ? .5f : context.localRules.goalArea))
      .add(sformat("p%ditems", mine), context.selectedItems)
      .add(sformat("p%ditems", other), keysOf(computer.stock));
  return Json::parse(settings.text());
}

void applySettings(Match& match) {
  const Json& settings = match.context.gameSettings;
  MatchStage& stage = match.stage;
  match.view.forgetLastStep();
  stage.stadium->createStadium(stadiumHalf(match, 1), stadiumHalf(match, 2));
  engine::dropUnusedTextures();
  for (int side : {1, 2}) match.goals.scaleGoalArea(side, goalAreaOf(settings));
  handOutPowers(match);
  if (settings.has("time")) stage.scoreBoard->setTime(settings.number("time"));
  stage.showBall(ballKindOf(match.context), stage.hasSpecialLook(1) || stage.hasSpecialLook(2));
}
