#include "Stadium.h"

#include <algorithm>
#include <cmath>

#include "NameTag.h"
#include "StadiumBackdrop.h"
#include "StadiumLook.h"
#include "StandardCrowd.h"
#include "SupportersNode.h"
#include "core/AudioManager.h"
#include "engine/Canvas.h"
#include "engine/Random.h"

namespace {

// Draws the tree into a picture, and shows that in its place. The tree must be centred on the frame. The picture is only as high as the
// tree, because empty pixels cost as much to draw as full ones.
Sprite* addBaked(Node* in, Node& tree, int z) {
  const Rect filled = tree.familyBox();
  const float low = std::max(filled.y, -.5_h), high = std::min(filled.top(), .5_h);
  const Vec2 size{1_w, high - low}, middle{0, (low + high) / 2};
  const Vec2 pixels = size * std::min(1.f, 1024 / size.x);
  auto* picture = in->add<engine::Canvas>({.at = middle, .z = z, .width = size.x, .height = size.y}, int(std::lround(pixels.x)),
                                          int(std::lround(pixels.y)));
  tree.scale(picture->size() * Vec2{1 / size.x, 1 / size.y});
  tree.pos(picture->size() / 2 - middle * tree.scale());
  picture->clear();
  picture->draw(tree);
  return picture;
}

}  // namespace

void Stadium::createStadium(const StadiumSide& side1, const StadiumSide& side2) {
  removeChildren();
  const StadiumLook look = StadiumLook::choose();
  const Ref<StadiumBackdrop> backdrop = engine::make<StadiumBackdrop>(look);
  if (look.team)
    buildTeamStadium(side1, side2, backdrop->stand);
  else
    buildStandardStadium(side1, side2, *backdrop, look.billboard);
  addBaked(this, *backdrop, -1)->blend(engine::Blend::Copy);
}

void Stadium::buildStandardStadium(const StadiumSide& side1, const StadiumSide& side2, StadiumBackdrop& backdrop, const Art& billboard) {
  const Stand& stand = backdrop.stand;
  Node* crowdLayer = addPitchLayer(this);
  const Place onStand{.at = stand.at(0, 0), .scale = stand.scale};
  Node* stillSeats = backdrop.onStand->add<Node>(onStand);
  const auto addHalf = [&](const StadiumSide& side, float sign) {
    backdrop.addTeamBoard(side, sign);
    addNameTag(backdrop.onStand, stand, side.nameTag, side.jersey, sign);
    return crowdLayer->add<StandardCrowd>(onStand, side, sign, stillSeats);
  };
  crowds_ = {addHalf(side1, -1), addHalf(side2, 1)};
  crowdLayer->add<Sprite>({.at = {0, stand.foot + 17_u}, .width = stand.width}, billboard);
}

void Stadium::buildTeamStadium(const StadiumSide& side1, const StadiumSide& side2, const Stand& stand) {
  createSeats(side1, side2, stand);
  addBaked(this, *makeTeamDecorations(stand, side1, side2), 0)->tint({120, 120, 120});
  const Place lights{.at = {0, .5_h}, .anchor = engine::corner::top, .width = 1_w};
  add<Sprite>(lights, "game/teamStadium/light-top.png")->tint({150, 150, 150});
  add<Sprite>(lights, "game/teamStadium/light.png");
}

void Stadium::createSeats(const StadiumSide& side1, const StadiumSide& side2, const Stand& stand) {
  Node* crowdLayer = addPitchLayer(this);
  engine::fire(onTeamStadium);
  crowds_[0] = crowdLayer->add<SupportersNode>({.at = stand.at(0, 0)}, side1, stand);
  crowds_[1] = crowdLayer->add<SupportersNode>({.at = stand.at(0, 0)}, side2, stand);
  crowds_[1]->scale({-1, 1});
}

void Stadium::step(float dt) {
  for (Crowd* crowd : crowds_)
    if (crowd) crowd->step(dt);
}

void Stadium::newExcitement(int side) {
  if (Crowd* crowd = crowds_[side == 1 ? 0 : 1]) crowd->newExcitement();
}

void playAmbient() { AudioManager::getInstance()->playBackgroundMusic(sformat("ambient%i.mp3", engine::roll(6) + 1), .2f); }
