#include "ControlsLayout.h"

#include <algorithm>

#include "core/Stored.h"

namespace {

ControlsLayout::Slot slotOf(Sprite* button) {
  const float x = button->pos().x;
  const Rect box = button->box();
  return {.button = button,
          .key = "buttonConfig_" + button->name(),
          .defaultX = x,
          .x = x,
          .reachLeft = x - box.x,
          .reachRight = box.right() - x};
}

}  // namespace

ControlsLayout::ControlsLayout(const GameButtons& atDefaults, float screenLeft, float screenRight)
    : screenLeft_(screenLeft), screenRight_(screenRight) {
  const auto [left, right, jump, kick, lowKick] = atDefaults;
  standard_ = {slotOf(left), slotOf(right), slotOf(lowKick), slotOf(kick), slotOf(jump)};
  kickGap_ = (jump->box().x - kick->box().right()) / 2;
  moveGap_ = (right->box().x - left->box().right()) / 2;
  leftMargin_ = left->box().x - screenLeft;
  resetPositions();
}

void ControlsLayout::resetPositions() {
  reversed_ = false;
  slots_ = standard_;
  initBorders();
}

void ControlsLayout::reverse() {
  if (reversed_) return resetPositions();
  reversed_ = true;
  auto [left, right, lowKick, kick, jump] = standard_;
  for (Slot* slot : {&lowKick, &kick, &jump}) slot->x = -slot->x;
  right.x = screenRight_ - leftMargin_ - right.reachRight;
  left.x = right.x - 2 * moveGap_ - left.reachRight;
  slots_ = {jump, kick, lowKick, left, right};
  initBorders();
}

void ControlsLayout::loadPositions() {
  if (Stored<bool>("isButtonsReversed")) reverse();
  for (Slot& slot : slots_) slot.x = slot.defaultX + float(Stored<double>(slot.key)) * 1_w;
}

// The match reads only the offsets, which include the swap.
void ControlsLayout::savePositions() const {
  StoreTogether together;
  for (const Slot& slot : slots_) {
    Stored<double> offset(slot.key);
    offset = (slot.x - slot.defaultX) / 1_w;
  }
  Stored<bool>("isButtonsReversed") = reversed_;
}

void ControlsLayout::moveTo(const Sprite* button, float x) {
  const int place = placeOf(button);
  slots_[place].x = x;
  for (int i = place + 1; i < count; ++i) slots_[i].x = std::max(slots_[i].x, slots_[i - 1].x + pitch(i - 1));
  for (int i = place - 1; i >= 0; --i) slots_[i].x = std::min(slots_[i].x, slots_[i + 1].x - pitch(i));
  reorder();
}

bool ControlsLayout::atDefaults() const {
  return std::ranges::all_of(slots_, [](const Slot& slot) { return slot.x == slot.defaultX; });
}

int ControlsLayout::placeOf(const Sprite* button) const { return int(std::ranges::find(slots_, button, &Slot::button) - slots_.begin()); }

float ControlsLayout::pitch(int place) const {
  const bool betweenArrows = slots_[place].button == standard_.front().button;
  const float gap = betweenArrows ? .6f * moveGap_ : kickGap_;
  return slots_[place].reachRight + 2 * gap + slots_[place + 1].reachLeft;
}

void ControlsLayout::initBorders() {
  slots_.front().minX = screenLeft_ + kickGap_ + slots_.front().reachLeft;
  for (int i = 1; i < count; ++i) slots_[i].minX = slots_[i - 1].minX + pitch(i - 1);
  slots_.back().maxX = screenRight_ - kickGap_ - slots_.back().reachRight;
  for (int i = count - 2; i >= 0; --i) slots_[i].maxX = slots_[i + 1].maxX - pitch(i);
}

void ControlsLayout::reorder() {
  for (Slot& slot : slots_) slot.x = std::max(slot.minX, std::min(slot.x, slot.maxX));
}
