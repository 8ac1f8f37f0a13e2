#include "SeasonRoom.h"

#include <algorithm>
#include <cstdio>

#include "core/Delegate.h"
#include "core/Json.h"
#include "core/UserSettings.h"
#include "progress/events/Api.h"
#include "ui/Make.h"

namespace {

constexpr struct {
  const char* name;
  LeagueColors colors;
} leagueStyles[] = {
    {"amateur", {{225, 182, 73}, {144, 97, 0}}},        {"rookie", {{79, 193, 233}, {21, 97, 125}}},
    {"professional", {{160, 212, 104}, {70, 111, 26}}}, {"star", {{160, 212, 104}, {70, 111, 26}}},
    {"superstar", {{254, 153, 102}, {175, 105, 70}}},   {"legend", {{172, 146, 236}, {81, 57, 138}}},
    {"master", {{250, 125, 125}, {164, 81, 81}}},       {"fantastic", {{55, 55, 55}, {140, 140, 140}}},
};

// Lowers the star room's price to the player's gold if the free room is closed to him, so that he can always play somewhere.
RoomTerms seasonTerms(const Json& league) {
  RoomTerms terms = RoomTerms::read(league, RoomTerms::Money::asListed);
  if (terms.leagueId == leagueId::star && hasOutgrownAmateurs())
    terms.entryPrice = std::min(terms.entryPrice, UserSettings::getInstance()->getGold());
  return terms;
}

TextStyle nameOn(Color face) {
  const bool dark = .299 * face.r + .587 * face.g + .114 * face.b < 110;
  return look(40_u, dark ? ink::white : Color{0, 0, 0})
      .shaded(dark ? Color{0, 0, 0, 230} : Color{255, 255, 255, 125}, {2_u, -2_u})
      .within(.9_h);
}

}  // namespace

LeagueColors leagueColors(const std::string& background) {
  if (background == "event") return {EventManager::getInstance()->eventRoomColor1, EventManager::getInstance()->eventRoomColor2};
  int r = 0, g = 0, b = 0;
  if (std::sscanf(background.c_str(), "%9d,%9d,%9d", &r, &g, &b) == 3) {
    auto channel = [](int value, double share) { return uint8_t(std::clamp(value, 0, 255) * share); };
    auto color = [&](double share) { return Color{channel(r, share), channel(g, share), channel(b, share)}; };
    return {color(1), color(.55)};
  }
  for (const auto& style : leagueStyles)
    if (background == style.name) return style.colors;
  return leagueStyles[0].colors;
}

bool hasOutgrownAmateurs() { return UserSettings::getInstance()->getSupporters() > delegate()->number("seasonFanLimitQX"); }

SeasonRoom::SeasonRoom(const Json& league, bool sponsored) : RoomCard(seasonTerms(league)) {
  const LeagueColors colors = leagueColors(league.text("background"));
  auto* panel = sponsored ? add<Sprite>({.width = 390_u, .height = 260_u}, "VARNHOLT/rooms-varnholt.jpg")
                          : add<Sprite>({.at = {0, 3.25_u}, .width = 390_u, .height = 255_u}, "empty.png");
  panel->blend(engine::Blend::Copy);
  panel->tint(colors.face);
  addFrame(sponsored ? "popup/rooms/specialRoomFrameNoCount.png" : "popup/rooms/roomFrameNoCount.png");
  addText(this, {.at = {0, 95_u}}, terms.name, nameOn(colors.face).within(sponsored ? .65_h : .9_h));

  const bool crowded = sponsored && addSponsor();
  addText(this, {.at = {0, crowded ? 25_u : 45_u}}, tr("REWARD"), look(crowded ? 12_u : 15_u, colors.edge).plain())
      ->opacity(sponsored ? 150 : 255);
  addPrize(crowded ? 5_u : 15_u, crowded ? 20_u : 30_u);
  if (terms.prizeDiamond)
    add<Sprite>({.at = {0, -22.5_u}, .width = 36_u}, "page/store/diamond.png");
  else
    add<Sprite>({.at = {0, -23.75_u}, .scale = frame->scale().x}, "popup/rooms/roomGold.png");
}

bool SeasonRoom::addSponsor() {
  const EventManager& events = *EventManager::getInstance();
  const int played = events.sponsorProgressCurrent, needed = events.sponsorProgressTotal;
  const Color yellow{255, 204, 0}, shadow{0, 0, 0, 125};
  const Vec2 at{-142_u, 67_u};
  add<Sprite>({.at = at, .height = 50_u}, "VARNHOLT/footballer.png");
  addText(this, {.at = at + Vec2{0, 48_u}}, "Bonus Ödül",
          look(14_u, yellow, "forcetogrobold").plain().outlined(float(int(1_h / 200)), {174, 71, 8}));
  addText(this, {.at = at + Vec2{0, 32.5_u}}, played < needed ? sformat("%i/%i", played, needed) : "Kazanıldı",
          look(12_u, ink::white, "forcetogrobold").shaded(shadow, {1_u, -1_u}));
  if (played >= needed) return false;
  addText(this, {.at = {0, 56_u}}, tr("Play in this room and win the sponsor's outfit!"),
          look(10_u, yellow).shaded(shadow, {1_u, -1_u}).boxed({240_u, 0}));
  return true;
}
