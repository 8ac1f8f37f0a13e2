#include "StadiumBackdrop.h"

#include <algorithm>

#include "Stadium.h"
#include "StadiumLook.h"
#include "engine/Random.h"
#include "teams/service/Api.h"
#include "ui/Make.h"

namespace {

constexpr Color dusk{150, 150, 150};  // the team stadium's concrete under floodlight

Sprite* addLogo(Node* in, Vec2 at, float height, const StadiumSide& side) {
  return in->add<Sprite>({.at = at, .height = height}, TeamManager::getFlagPathByIndex(side.teamNumber));
}

}  // namespace

Node* addPitchLayer(Node* in) { return in->add<Node>({.at = {0, -getSceneOffset()}, .scale = getSceneScaleForStadium()}); }

StadiumBackdrop::StadiumBackdrop(const StadiumLook& look) {
  addSky(look);
  addPitchAndStand(look);
  addForeground(look);
  if (look.team) add<Sprite>({.at = {0, .05_h}, .width = 1_w, .height = 1.2_h}, "game/teamStadium/shadow.png")->opacity(240);
}

void StadiumBackdrop::addSky(const StadiumLook& look) {
  using engine::roll;
  add<Sprite>({.at = {0, .5_h}, .anchor = engine::corner::top, .width = 1_w}, look.sky);
  const auto farOut = [] { return .2_w + float(roll(int(1_w / 3))); };
  std::vector<float> places{-farOut(), float(roll(41) - 20) * 1_u, farOut()};
  engine::shuffle(places);
  const float heights[] = {63_u, 39.5_u, 50_u};
  for (int i = 0; i < 3; ++i) {
    const Vec2 at{places[i], .5_h - float(roll(50)) * 1_u};
    auto* cloud = add<Sprite>({.at = at, .anchor = engine::corner::top, .height = heights[i]}, sformat("game/cloud%i.png", i + 1));
    if (look.faintClouds) cloud->opacity(100);
  }
}

void StadiumBackdrop::addPitchAndStand(const StadiumLook& look) {
  using namespace engine::corner;
  Node* pitch = addPitchLayer(this);
  const float width = 1_w / getSceneScaleForStadium();
  const Vec2 grassAt = look.team ? Vec2{2_u, -5_u} : Vec2{3.3_u, -25_u};
  const float grassHeight = look.team ? 96.5_u : 75_u;
  const auto* grass = pitch->add<Sprite>({.at = grassAt, .anchor = top, .height = grassHeight}, look.grass);
  if (grass->box().x > -width / 2)  // in a wide frame it doesn't reach both edges
    pitch->add<Sprite>({.at = {0, grassAt.y}, .z = -1, .anchor = top, .width = 1.02f * width, .height = grassHeight}, look.grass);

  onStand = pitch->add<Node>();
  const float foot = grassAt.y + (look.team ? 31_u : -2.5_u);
  auto* floor = onStand->add<Sprite>({.at = {0, foot}, .anchor = bottom, .width = width}, look.stand);
  stand = {.width = width, .height = floor->box().h, .foot = foot, .scale = floor->scale().y};
  if (look.team) {
    floor->tint(dusk);
    // Fills the gap between pitch and stand, because the boards are too low to hide it in narrow frames.
    onStand->add<Box>({.at = {0, grassAt.y}, .z = -1, .anchor = bottom}, Color{16, 22, 44}, Vec2{width, 32_u});
  }
  if (look.night)
    for (float across : {-.405f, 0.f, .405f})
      onStand->add<Sprite>({.at = stand.at(across, .9f), .scale = stand.scale}, "game/spotlight.png");
}

void StadiumBackdrop::addForeground(const StadiumLook& look) {
  const float height = getSceneScale() * 61_u;
  auto* ground = add<Sprite>({.at = {0, height - .5_h}, .anchor = engine::corner::top, .height = height}, look.foreground);
  ground->flip(engine::roll(2));
  if (ground->box().w < 1_w) ground->fitWidth(1_w);
}

void StadiumBackdrop::addTeamBoard(const StadiumSide& side, float sign) {
  if (side.teamName.empty()) return;
  const float up = side.nameTag.empty() ? .645f : .545f;  // below the letter cards
  const auto at = [&](float across) { return stand.at(sign * across, up); };
  onStand->add<Sprite>({.at = at(.175f), .height = .17f * stand.height}, "game/stadiumTeamBackground.png")->flip(sign > 0);
  addText(onStand, {.at = at(.16f)}, side.teamName, look(11_u, {85, 85, 85}, "forcetogrobold").plain().within(.4f * stand.height));
  addLogo(onStand, at(.24f), .1f * stand.height, side)->opacity(200);
}

Ref<Node> makeTeamDecorations(const Stand& stand, const StadiumSide& side1, const StadiumSide& side2) {
  constexpr float nearer = 1.125f;  // than the stand
  Ref<Node> decorations = engine::make<Node>();
  Node* pitch = addPitchLayer(decorations.get());
  Node* front = pitch->add<Node>({.scale = nearer});

  const Vec2 boardAt{0, stand.foot - 11_u};
  const auto* board = front->add<Sprite>({.at = boardAt, .width = stand.width}, "game/teamStadium/tribun-reklam.png");
  const bool noTeams = side1.teamName.empty() && side2.teamName.empty();
  const auto* names = front->add<Sprite>({.at = boardAt, .height = .9f * board->box().h, .hidden = noTeams}, "game/teamStadium/teamBg.png");
  const float wallY = stand.at(0, .36f).y / nearer;  // between the tiers in every shape of frame
  front->add<Sprite>({.at = {0, wallY}, .width = stand.width}, "game/teamStadium/tribun-duvar.png")->tint(dusk);

  const auto addTeam = [&](const StadiumSide& side, float sign, Color ink) {
    if (side.teamName.empty()) return;
    for (float across : {.389f, .2949f, .2008f}) {
      Sprite* small = addLogo(front, {sign * across * stand.width, wallY}, .065f * stand.height, side);
      small->tint(dusk);
      small->opacity(200);
    }
    const Sprite* logo = addLogo(front, {sign * .14f * stand.width, boardAt.y}, .0975f * stand.height, side);
    const Vec2 beside = logo->pos() - Vec2{sign * (logo->box().w / 2 + .01_h), 0};
    addText(front, {.at = beside, .anchor = sign < 0 ? engine::corner::left : engine::corner::right}, side.teamName,
            look(.035_h, ink).plain().within(.1f * names->box().w));
  };
  addTeam(side1, -1, ink::white);
  addTeam(side2, 1, {0, 0, 0});
  return decorations;
}
