#include "SupportersNode.h"

#include <algorithm>
#include <cmath>

#include "Stadium.h"
#include "StadiumBackdrop.h"
#include "engine/Random.h"

// A block of seats, in shares of the stand's width and height. Its rows grow towards the pitch.
struct SupportersNode::AreaInformation {
  float left, right;  // of the top row
  float leftBelow;
  float top, bottom;
  float scale;  // of a seat in the top row, per unit of the stand's height
  int grey;
  float growsLeft = .5f;  // the share of a row's growth that goes to the left
  bool upper = false;
};

SupportersNode::SupportersNode(const StadiumSide& side, const Stand& stand) : Crowd(side.jersey, .03333f) {
  static constexpr AreaInformation areas[] = {
      {.left = -.5f, .right = -.2f, .leftBelow = -.55f, .top = .28f, .bottom = 0, .scale = 1 / 1000.f, .grey = 70},
      {.left = -.16f, .right = 0, .leftBelow = -.18f, .top = .28f, .bottom = 0, .scale = 1 / 1000.f, .grey = 70},
      {.left = -.5f, .right = -.16f, .leftBelow = -.55f, .top = .65f, .bottom = .45f, .scale = 1 / 1300.f, .grey = 50, .upper = true},
      {.left = -.12f,
       .right = 0,
       .leftBelow = -.12f,
       .top = .65f,
       .bottom = .45f,
       .scale = 1 / 1300.f,
       .grey = 50,
       .growsLeft = 1,
       .upper = true},
  };
  if (stand.height <= 0) return;
  Row drummers, others;
  for (const AreaInformation& area : areas) {
    const std::vector<Row> rows = addArea(area, stand);
    if (area.upper && getSceneScale() > .99f) continue;  // only narrow frames fill the upper tier
    for (const Row& row : rows) {
      Row& list = side.drum && !area.upper && &row == &rows.back() ? drummers : others;
      list.insert(list.end(), row.begin(), row.end());
    }
  }
  fill(side, drummers, std::move(others));
}

// Draws the empty seats. Returns the places for fans, row by row from the top.
std::vector<SupportersNode::Row> SupportersNode::addArea(const AreaInformation& area, const Stand& stand) {
  constexpr float seatWidth = 80, seatHeight = 70;
  constexpr int seatsInAStrip = 8;
  const float topScale = area.scale * stand.height;
  const float depth = (area.top - area.bottom) * stand.height;
  const int seats = int((area.right - area.left) * stand.width / (seatWidth * topScale));

  std::vector<Row> rows;
  for (float down = 0; down < depth;) {
    const int number = int(rows.size());
    const float scale = (1 + float(number) / 40) * topScale;
    const float growth = float(seats) * seatWidth * (scale - topScale);
    const float left = std::lerp(area.left, area.leftBelow, down / depth) * stand.width - area.growsLeft * growth;
    const auto grey = uint8_t(area.grey + 8 * number);
    const Color light{grey, grey, grey};
    const int z = 10 + 10 * number;
    const float fanHeight = 2.2f * seatHeight * scale;

    Row& row = rows.emplace_back();
    for (int k = 0; k < seats; ++k) {
      const Vec2 at{left + float(k) * seatWidth * scale, area.top * stand.height - down};
      row.push_back({.at = at + Vec2{seatWidth * scale / 2, -.15f * fanHeight}, .fanHeight = fanHeight, .z = z + 1, .light = light});
      if (k % seatsInAStrip != 0) continue;
      Sprite* strip = addSeats(fanLayer, std::min(seatsInAStrip, seats - k));
      strip->anchor(engine::corner::left);
      strip->fitHeight(seatHeight * scale);
      strip->pos(at);
      strip->z(z);
      strip->tint(light);
    }
    down += .8f * seatHeight * scale;
  }
  return rows;
}

void SupportersNode::fill(const StadiumSide& side, const Row& drummers, Row others) {
  for (const Seat& seat : drummers)
    if (engine::roll(7) != 0) addFan(seat, Pose::drumming, Item::drum);

  engine::shuffle(others);
  const int holdersOfAnItem = (int(others.size()) - int(drummers.size())) / 2;
  auto next = others.begin();
  for (Item item : heldItems(side))
    for (int i = 0; i < holdersOfAnItem; ++i) addFan(*next++, Pose::holding, item);
  for (; next != others.end(); ++next)
    if (float(engine::roll(100)) < side.supporters) addFan(*next, Pose::any);
}
