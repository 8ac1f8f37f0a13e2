#include "Crowd.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Stadium.h"
#include "core/Delegate.h"
#include "engine/Random.h"

namespace {

using engine::roll;

constexpr size_t mostFans = 250;
constexpr int fanFrames = 14;
constexpr int funnyFan = 9;  // kept rare

constexpr Rect drumPictures[] = {{2, 1, 33, 44}, {2, 48, 34, 30}};
constexpr Rect torchPictures[] = {{36, 0, 24, 31}, {60, 0, 22, 30}, {83, 0, 22, 37}, {106, 0, 20, 29}};
constexpr Rect flagPictures[] = {{40, 38, 28, 44}, {72, 38, 34, 44}, {110, 38, 29, 44}, {143, 38, 29, 44}};
constexpr int longTorch = 2;

// The small pictures are sharp enough, because the fans are far away.
engine::TextureRef crowdSheet(const char* name, int jersey) {
  return engine::texture(sformat("%sgame/%s%i.png", delegate()->isHD() ? "texture-sd/" : "", name, jerseyColor(jersey)));
}

Art fromSheet(const engine::TextureRef& sheet, Rect r, float unit) { return {sheet, {r.x * unit, r.y * unit, r.w * unit, r.h * unit}}; }

bool bothHandsUp(int frame) {
  constexpr int frames[] = {0, 2, 5, 6, 8, 10, 13};
  return std::ranges::find(frames, frame) != std::end(frames);
}

int frameRarelyFunny(int oneIn) {
  const int frame = roll(fanFrames);
  return frame == funnyFan && roll(oneIn) != 0 ? roll(fanFrames) : frame;
}

int holdingFrame() {
  int frame = roll(fanFrames);
  if (!bothHandsUp(frame)) return frame;
  do frame = roll(fanFrames);
  while (bothHandsUp(frame) || (frame == funnyFan && roll(3) != 0));
  return frame;
}

}  // namespace

Crowd::Crowd(int jersey, float longestStep)
    : fanSheet_(crowdSheet("taraftar", jersey)),
      itemSheet_(crowdSheet("fanItems", jersey)),
      sheetUnit_(delegate()->isHD() ? .5f : 1),
      longestStep_(longestStep) {}

std::vector<Crowd::Item> Crowd::heldItems(const StadiumSide& side) {
  std::vector<Item> items;
  if (side.flag) items.push_back(Item::flag);
  if (side.torch) items.push_back(Item::torch);
  return items;
}

Sprite* Crowd::addSeats(Node* in, int count) const {
  return in->add<Sprite>(fromSheet(fanSheet_, {0, roll(2) ? 210.f : 170.f, 40.f * float(count), 35}, sheetUnit_));
}

void Crowd::addFan(const Seat& seat, Pose pose, std::optional<Item> item) {
  if (fans_.size() >= mostFans) return;
  int frame = pose == Pose::holding ? holdingFrame() : frameRarelyFunny(pose == Pose::any ? 2 : 3);
  if (pose == Pose::drummingWithAHandFree && bothHandsUp(frame)) frame = roll(fanFrames);
  // Leaves out half a pixel above and below, or the neighbour on the sheet would bleed in.
  const Rect region{float(frame % 7 * 45 + 1), float(frame / 7 * 80) + .5f, 43, 79};
  auto* sprite = fanLayer->add<Sprite>({.at = seat.at, .z = seat.z, .anchor = {.5f, .25f}, .height = seat.fanHeight, .name = "fan"},
                                       fromSheet(fanSheet_, region, sheetUnit_));
  sprite->tint(seat.light);
  if (roll(2)) sprite->scale(sprite->scale() * Vec2{-1, 1});
  Fan& fan = fans_.emplace_back(Fan{.sprite = sprite, .restY = seat.at.y});
  if (item) giveItem(fan, *item, seat);
}

void Crowd::giveItem(Fan& fan, Item item, const Seat& seat) {
  using namespace engine::corner;
  const auto addItem = [&](Place place, Rect picture) {
    place.z = seat.z;
    fan.item = itemLayer_->add<Sprite>(place, fromSheet(itemSheet_, picture, sheetUnit_));
  };
  Vec2 mirror{fan.sprite->scale().x < 0 ? -1.f : 1.f, 1};
  switch (item) {
    case Item::drum:
      addItem({.width = fan.sprite->box().w, .name = "drum"}, drumPictures[roll(2)]);
      fan.itemOffset = Vec2{2, 0} * mirror;
      break;
    case Item::torch: {
      const int picture = roll(4);
      addItem({.anchor = bottom, .height = .8f * seat.fanHeight, .name = "torch"}, torchPictures[picture]);
      fan.itemOffset = (picture == longTorch ? Vec2{-6, 4} : Vec2{-5.2f, 7}) * mirror * reach(seat);
      break;
    }
    case Item::flag:
      addItem({.anchor = bottomLeft, .height = (.6f + .4f * engine::random01()) * seat.fanHeight, .name = "flag"}, flagPictures[roll(4)]);
      fan.itemOffset = Vec2{-8, 5} * mirror * reach(seat);
      mirror.x = -mirror.x;  // the cloth flies away from his face
      break;
  }
  fan.item->scale(fan.item->scale() * mirror);
  const auto grey = uint8_t(std::min(255, seat.light.r + 70));  // it catches more light than he does, but must not outshine the ball
  fan.item->tint({grey, grey, grey});
  placeItem(fan);
}

void Crowd::placeItem(const Fan& fan) {
  const float angle = fan.motion.turn * std::numbers::pi_v<float> / 180;
  const float sin = std::sin(angle), cos = std::cos(angle);
  const Vec2 d = fan.itemOffset;
  fan.item->pos(fan.sprite->pos() + Vec2{d.x * cos + d.y * sin, d.x * sin + d.y * cos});
  fan.item->turn(1.2f * fan.motion.turn);
}

void Crowd::step(float dt) {
  const float frames = 60 * std::min(dt, longestStep_);
  for (Fan& fan : fans_) {
    fan.motion.step(frames);
    fan.sprite->pos({fan.sprite->pos().x, fan.restY + fan.motion.height});
    fan.sprite->turn(fan.motion.turn);
    if (fan.item) placeItem(fan);
  }
}

void Crowd::newExcitement() {
  for (Fan& fan : fans_) fan.motion.cheer();
}
