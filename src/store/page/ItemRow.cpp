#include "ItemRow.h"

#include <algorithm>
#include <cmath>

#include "core/AudioManager.h"
#include "engine/Clock.h"
#include "engine/Ease.h"
#include "ui/lists/SlideAxis.h"

namespace {
float tilePitch() { return 150_u; }
float tabStripWidth() { return 90_u; }
}  // namespace

ItemRow::ItemRow() {
  belt_ = add<Node>();
  auto* pallet = belt_->add<Sprite>({.height = 40.5_u}, "page/store/palet.png");
  beltWidth_ = std::max(1.3f * pallet->box().w, 1_w + tabStripWidth());
  pallet->stretch(beltWidth_, 40.5_u);
  belt_->add<Sprite>({.at = {beltWidth_, 0}, .width = beltWidth_, .height = 40.5_u}, "page/store/palet.png");
  itemContainer_ = add<Node>();

  onTouch({.began = [this](const Touch& touch) { return began(touch); },
           .moved = [this](const Touch& touch) { moved(touch); },
           .ended = [this](const Touch& touch) { letGo(touch, true); },
           .cancelled = [this](const Touch& touch) { letGo(touch, false); }});
  updates(true);
}

void ItemRow::show(std::unique_ptr<TabTiles> tiles, float beltY) {
  stopMoving();
  tiles_ = std::move(tiles);
  belt_->pos({belt_->pos().x, beltY});
  focused_ = count() > 0 ? std::clamp(tiles_->start(), 0, count() - 1) : none;
  travelled_ = double(std::max(0, focused_)) * tilePitch();
  refill();
}

void ItemRow::refill() {
  itemContainer_->removeChildren();
  inView_.clear();
  layOut();
  engine::fire(onItemSelected, focused_ == none ? StoreOffer{} : tiles_->select(focused_));
}

void ItemRow::stopMoving() {
  drag_ = {};
  inertia_ = 0;
  direction_ = 0;
  target_ = none;
}

void ItemRow::settle() {
  stopMoving();
  target_ = focused_;
}

float ItemRow::xOf(int position) const { return float(double(position) * tilePitch() - travelled_); }

int ItemRow::nearest() const { return int(std::lround(travelled_ / tilePitch())); }

Node* ItemRow::focusedTile() const { return inView_.contains(focused_) ? inView_.at(focused_) : nullptr; }

int ItemRow::nearestNew(int side) const {
  if (!tiles_) return none;
  const std::span<const int> positions = tiles_->newPositions();
  if (side < 0) {
    const auto behind = std::ranges::lower_bound(positions, focused_);
    return behind == positions.begin() ? none : *(behind - 1);
  }
  const auto ahead = std::ranges::upper_bound(positions, focused_);
  return ahead == positions.end() ? none : *ahead;
}

// ---- Finger and wheel

bool ItemRow::reaches(const Touch& touch) const {
  const float y = touch.in(*this).y;
  return y >= -29_u && y <= 171_u;
}

bool ItemRow::began(const Touch& touch) {
  if (touch.at.x < tabStripWidth()) return false;
  inertia_ = 0;
  if (target_ != none) direction_ = xOf(target_) > 0 ? -1 : 1;
  target_ = none;
  if (!reaches(touch)) return false;
  drag_ = {.finger = touch.id, .lastMove = engine::seconds()};
  return true;
}

void ItemRow::moved(const Touch& touch) {
  if (touch.id != drag_.finger) return;
  if (!reaches(touch)) return letGo(touch, false);

  const float dx = .75f * (touch.at.x - touch.before.x);
  if (const float passed = float(engine::seconds() - drag_.lastMove); passed > 0) {
    drag_.velocity += std::min(passed / .1f, 1.f) * (dx / passed - drag_.velocity);
    drag_.lastMove = engine::seconds();
  }
  drag_.distance += std::abs(dx);
  drag_.moving = drag_.distance > 3_u;
  if (!drag_.moving || dx == 0) return;
  shift(dx);
  direction_ = dx < 0 ? -1 : 1;
}

void ItemRow::letGo(const Touch& touch, bool mayTap) {
  if (touch.id != drag_.finger) return;
  const Drag drag = std::exchange(drag_, {});
  const float speed = engine::seconds() - drag.lastMove > .1 ? 0 : drag.velocity / 60;
  const float x = touch.in(*this).x;
  if (std::abs(speed) >= 2_u) {
    inertia_ = speed;
    direction_ = speed < 0 ? -1 : 1;
  } else if (mayTap && !drag.moving && count() > 0 && std::abs(x) > tilePitch() / 2) {
    target_ = std::clamp(nearest() + (x < 0 ? -1 : 1), 0, count() - 1);
  }
}

void ItemRow::onWheel(float amount) {
  if (count() == 0 || drag_.finger != none) return;
  const int notches = wholeNotches(turned_, amount);
  if (notches == 0) return;
  target_ = std::clamp((target_ == none ? nearest() : target_) + notches, 0, count() - 1);
  inertia_ = 0;
}

void ItemRow::bringToCentre(int position) {
  if (position < 0 || position >= count()) return;
  stopMoving();
  travelled_ = double(position) * tilePitch();
}

// ---- Motion

void ItemRow::update(float dt) {
  if (count() == 0) return;
  if (drag_.finger == none) glide(engine::frames(dt));
  layOut();
  if (const int centre = nearest(); centre != focused_ && std::abs(xOf(centre)) < 50_u) focus(centre);
}

void ItemRow::glide(float k) {
  if (target_ != none) {
    const float x = xOf(target_);
    if (std::abs(x) >= .5f) return shift(-x * (1 - std::pow(.75f, k)));
    return bringToCentre(target_);
  }
  if (direction_ == 0) return;

  shift(19 * engine::spend(inertia_, .95f, k));
  if (std::abs(inertia_) >= 5_u) return;
  inertia_ = 0;

  // It settles on the tile that is on its way to the centre, never on the one that has passed it.
  constexpr double hair = 1e-6;
  const double tiles = travelled_ / tilePitch();
  const int coming = int(direction_ < 0 ? std::ceil(tiles - hair) : std::floor(tiles + hair));
  if (std::abs(xOf(coming)) <= .01f) return bringToCentre(coming);
  shift(-xOf(coming) * (1 - std::pow(.8f, k)));
}

void ItemRow::shift(float dx) {
  const double end = double(std::max(0, count() - 1)) * tilePitch();
  const double before = std::exchange(travelled_, std::clamp(travelled_ - dx, 0., end));
  const float x = std::fmod(belt_->pos().x + float(before - travelled_), beltWidth_);
  belt_->pos({x > 0 ? x - beltWidth_ : x, belt_->pos().y});
}

void ItemRow::layOut() {
  const int reach = int(.5_w / tilePitch()) + 2;
  const int first = std::max(0, nearest() - reach), last = std::min(count() - 1, nearest() + reach);
  std::erase_if(inView_, [&](const auto& entry) {
    const bool gone = entry.first < first || entry.first > last;
    if (gone) entry.second->remove();
    return gone;
  });

  for (int position = first; position <= last; ++position) {
    Node*& tile = inView_[position];
    const float x = xOf(position);
    if (!tile) {
      tile = itemContainer_->add<Node>({.z = -position});  // a tag hangs over its right neighbour
      tiles_->fill(tile, position);
      if (position == focused_) tiles_->focus(tile, true);
    } else if (tile->pos().x == x) {
      continue;
    }
    tile->pos({x, 0});
    tile->scale(tiles_->tileScale() * (1 - std::min(std::abs(x) / 2, 100_u) / 400_u));
    tiles_->moved(tile);
  }
}

void ItemRow::focus(int position) {
  if (Node* before = focusedTile()) tiles_->focus(before, false);
  focused_ = position;
  tiles_->focus(focusedTile(), true);
  sound("kix.wav");
  engine::fire(onItemSelected, tiles_->select(position));
}
