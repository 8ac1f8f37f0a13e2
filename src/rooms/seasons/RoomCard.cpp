#include "RoomCard.h"

#include <algorithm>

#include "core/Json.h"
#include "store/boosters/Api.h"
#include "ui/Make.h"

namespace {

constexpr int highestAmount = 999'999'999;  // so that it can be doubled

bool boosterRuns(Booster booster) { return SpecialProductManager::getInstance()->getX2TimeLeft(booster) != 0; }

}  // namespace

RoomTerms RoomTerms::read(const Json& league, Money money) {
  auto amount = [&](const char* key) { return std::clamp(league.number(key), 0, highestAmount); };
  auto inDiamonds = [&](const char* key) { return money == Money::asListed && league.text(key) == "diamond"; };
  RoomTerms terms{.leagueId = league.number("leagueId"),
                  .name = tr(league.text("name_en")),
                  .seconds = league.number("length") > 0 ? amount("length") : MatchSetup().matchTime,
                  .entryPrice = amount("entryPrice"),
                  .entryDiamond = inDiamonds("entryType"),
                  .prize = amount("price"),
                  .prizeDiamond = inDiamonds("prizeType")};
  terms.prizeDoubled = !terms.prizeDiamond && boosterRuns(Booster::doubleGold);
  if (terms.prizeDoubled) terms.prize *= 2;
  if (league.has("win")) terms.points = amount("win") * (boosterRuns(Booster::doublePoints) ? 2 : 1);
  return terms;
}

bool RoomTerms::entryIsWaived() { return boosterRuns(Booster::combinedTicket); }

std::string RoomTerms::entryText() const { return entryPrice < 1 || entryIsWaived() ? tr("Free") : intFormat(entryPrice); }

MatchSetup RoomCard::match() const {
  return {.params = {{"ranked", "true"}},
          .stakeMatch = terms.entryPrice > 0,
          .prizeInDiamonds = terms.prizeDiamond,
          .entryInDiamonds = terms.entryDiamond,
          .roomType = terms.leagueId,
          .matchTime = terms.seconds,
          .prize = terms.prize,
          .entryPrice = terms.entryPrice};
}

void RoomCard::addFrame(const char* picture) {
  frame = add<Sprite>({.height = 290_u}, Art(picture, {0, 0, 400, 290}));
  const float scale = frame->scale().x;
  counts = add<RoomCounts>({.at = Vec2{-1.75f, -55.25f} * scale}, scale);

  const Vec2 coinPlace{-158.75_u, -99.2_u};
  if (terms.entryDiamond)
    add<Sprite>({.at = coinPlace, .width = .8f * 36_u}, "page/store/diamond.png");
  else
    add<Sprite>({.at = coinPlace, .scale = .8f * scale}, "popup/rooms/roomGold.png");
  addTerm(-141_u, engine::corner::left, "Entrance Cost", terms.entryText());
  addTerm(5_u, engine::corner::center, "Points", terms.points ? intFormat(*terms.points) : "");
  addTerm(110_u, engine::corner::left, "Game Time", tr("%s sec", to_string(terms.seconds)));
}

void RoomCard::addTerm(float x, Vec2 anchor, const char* caption, std::string value) {
  auto letters = [](float size) { return look(size, {0, 0, 0}).plain().within(72_u); };
  addText(this, {.at = {x, -90_u}, .anchor = anchor}, tr(caption), letters(10_u))->opacity(150);
  addText(this, {.at = {x, -106_u}, .anchor = anchor}, std::move(value), letters(17_u));
}

void RoomCard::addPrize(float y, float size) {
  const Color face = terms.prizeDiamond ? ink::diamond : Color{255, 204, 0};
  const Color edge = terms.prizeDiamond ? Color{20, 90, 150} : Color{174, 71, 8};
  const float rest = terms.prize > 99'999 ? .87f : 1;
  auto* label = addText(this, {.at = {0, y}, .scale = rest}, intFormat(terms.prize),
                        look(size, face, "forcetogrobold").outlined(float(int(1_h / 175)), edge).shaded({0, 0, 0, 125}, {2_u, -2_u}));
  if (terms.prizeDoubled) label->run(engine::forever(engine::sequence(engine::scaleTo(1.1f * rest, .5f), engine::scaleTo(rest, .5f))));
}
