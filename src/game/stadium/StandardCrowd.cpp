#include "StandardCrowd.h"

#include "Stadium.h"
#include "engine/Random.h"

namespace {

float rowScale(int row) { return 1 - .05f * float(row); }
int rowDepth(int row) { return 1000 - 10 * row; }

}  // namespace

StandardCrowd::StandardCrowd(const StadiumSide& side, float sign, Node* still) : Crowd(side.jersey, .1f), sign_(sign) {
  addEmptySeats(still);
  constexpr int itemColumns = 15, holdersOfAnItem = 30;
  if (side.drum)
    for (int column = 0; column < itemColumns; ++column)
      if (engine::roll(7) != 0) seat(0, column, sign < 0 ? Pose::drumming : Pose::drummingWithAHandFree, Item::drum);

  std::vector<std::pair<int, int>> places;
  for (int row = 1; row < rows; ++row)
    for (int column = 0; column < itemColumns; ++column) places.emplace_back(row, column);
  engine::shuffle(places);
  auto next = places.begin();
  for (Item item : heldItems(side))
    for (int i = 0; i < holdersOfAnItem; ++i, ++next) seat(next->first, next->second, Pose::holding, item);

  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < columns; ++column)
      if (float(engine::roll(100)) < side.supporters && !taken_[row][column]) seat(row, column, Pose::any);
}

void StandardCrowd::addEmptySeats(Node* still) {
  for (int row = 0; row < rows; ++row) {
    const int blocks = row < 3 ? 2 : 3;  // the back rows have smaller seats, so they need one block more
    for (int block = 0; block < blocks; ++block) {
      Sprite* strip = addSeats(block == 2 || row == rows - 1 ? still : fanLayer, 8);
      const float height = 35 * .575f * rowScale(row);
      strip->fitHeight(height);
      strip->flip(engine::roll(2));
      strip->pos({sign_ * (height + (float(block) + .5f) * strip->box().w), float(50 + 15 * row)});
      strip->z(rowDepth(row));
    }
  }
}

void StandardCrowd::seat(int row, int column, Pose pose, std::optional<Item> item) {
  taken_[row][column] = true;
  const Vec2 at{sign_ * float(32 + 23 * column) * rowScale(row), float(47 + 15 * row)};
  addFan({.at = at, .fanHeight = 48 * rowScale(row), .z = rowDepth(row)}, pose, item);
}
