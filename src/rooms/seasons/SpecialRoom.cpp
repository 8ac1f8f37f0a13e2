#include "SpecialRoom.h"

#include "core/Json.h"
#include "ui/Make.h"

namespace {

constexpr SpecialKind specialKinds[] = {
    {leagueId::fireball, "Fire Ball", "Every shoot is on fire", "powerShotRoom.jpg", "Fire Ball"},
    {leagueId::randomItem, "Random Item", "A new random item at every whistle", "randomPowerRoom.jpg", "Random Item"},
    {leagueId::bomb, "Bomb Room", "Ball can explode anytime!", "bomb.png", "Bomb"},
};

constexpr std::pair<std::string_view, RoomFeature> featureWords[] = {
    {"no_powers", RoomFeature::noSuperPowers},       {"rand_length", RoomFeature::refereeEndsAnyTime}, {"chaos", RoomFeature::chaos},
    {"continuous_powershot", RoomFeature::fireball}, {"random_power", RoomFeature::randomItem},        {"bomb", RoomFeature::bombBall},
};

RoomTerms specialTerms(const Json& league, const SpecialKind& kind) {
  RoomTerms terms = RoomTerms::read(league, RoomTerms::Money::gold);
  terms.name = tr(kind.name);
  return terms;
}

}  // namespace

const SpecialKind* SpecialKind::of(const Json& league) {
  for (const SpecialKind& kind : specialKinds)
    if (kind.leagueId == league.number("leagueId")) return &kind;
  return nullptr;
}

SpecialRoom::SpecialRoom(const Json& league, const SpecialKind& of) : RoomCard(specialTerms(league, of)), kind(of) {
  for (const Json& listed : league.array("features"))
    for (const auto& [word, feature] : featureWords)
      if (listed.text("") == word) features.insert(feature);

  add<Sprite>({.width = 390_u, .height = 260_u}, sformat("popup/rooms/%s", kind.picture))->blend(engine::Blend::Copy);
  addFrame("popup/rooms/specialRoomFrameNoCount.png");
  addText(this, {.at = {0, 95_u}}, terms.name, look(40_u).shaded({0, 0, 0, 160}, {2_u, -2_u}).within(.9_h));
  addText(this, {.at = {0, 60_u}}, tr(kind.rule), look(16_u).shaded({0, 0, 0, 110}, {2_u, -2_u}).within(360_u));
  addPrize(12_u, 30_u);
  add<Sprite>({.at = {0, -23.75_u}, .scale = frame->scale().x}, "popup/rooms/roomGold.png");
}

MatchSetup SpecialRoom::match() const {
  MatchSetup setup = RoomCard::match();
  setup.stakeMatch = true;
  setup.specialRoomMatch = true;
  setup.roomFeatures = features;
  return setup;
}
