#include "PowerGrid.h"

#include "Api.h"
#include "PowerPick.h"
#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"
#include "ui/lists/SlideAxis.h"

namespace {

constexpr int gridColumns = 7;
constexpr int powersPerRow = 6;
constexpr int dimmedCell = 100;

Vec2 iconPlace() { return {0, 44_u}; }

}  // namespace

PowerGrid::PowerGrid(Vec2 frameSize) {
  strip_ = add<Clip>(clipShape(frameSize.x * .95f, frameSize.y * .9f))->add<SlideStrip>(stripFeel());
  strip_->axis.lo = -.38_h;
  strip_->takes = [this, frameSize](Vec2 screen) {
    return Rect{-frameSize.x / 2, -frameSize.y / 2, frameSize.x, frameSize.y}.contains(toLocal(screen));
  };
}

void PowerGrid::fill(const PowerPick& pick, Tap tap) {
  size_t next = 0;
  for (int place = 0; place < 2 * gridColumns; ++place) {
    if (place % gridColumns >= powersPerRow || next == gameItems().size()) {
      setCascadeOpacity(addCell(place, "popup/selectitems/comingSoon.png", tr("Coming Soon")), dimmedCell);
      continue;
    }
    const FGameItemInfo& power = gameItems()[next++];
    if (!pick.isItemDisabled(power.key)) {
      addPower(place, power, tap);
      continue;
    }
    Node* cell = addCell(place, power.picture(), power.title);
    setCascadeOpacity(cell, dimmedCell);
    if (!delegate()->match.cupMatch && !delegate()->match.specialRoomMatch)
      addButton(cell, {.at = iconPlace(), .height = 70_u}, "nothing.png", nullptr)->image->visible(false);
  }
  show(pick);
}

Node* PowerGrid::addCell(int place, Art picture, std::string title) {
  const Vec2 at{float(place % gridColumns - 2) * 74_u - 15_u, float(1 - place / gridColumns) * 110_u - .245_h};
  Node* cell = strip_->add<Node>({.at = at, .scale = .95f});
  cell->add<Sprite>({.at = iconPlace(), .height = 64_u, .name = "icon"}, std::move(picture));
  TextStyle style = look(LocalizationManager::getInstance()->russian ? 9_u : 12_u);
  style = style.boxed({.225_h, .1_h}, engine::Align::Center, engine::Align::Start);
  style.shrink = true;
  addText(cell, {.at = {0, -.025_h}}, std::move(title), style);
  return cell;
}

void PowerGrid::addPower(int place, const FGameItemInfo& power, Tap tap) {
  Node* in = addCell(place, power.picture(), power.title);
  Cell& cell = cells_[power.key];
  cell.icon = static_cast<Sprite*>(in->child("icon"));

  cell.price = in->add<Node>({.at = {9_u, 56_u}, .z = 1});
  cell.price->add<Sprite>({.height = 70_u}, power.costsDiamonds() ? "page/store/label3.png" : "page/store/label.png");
  const TextStyle figures = look(12_u, {0, 0, 0}, "forcetogrobold").plain().within(33_u);
  addText(cell.price, {.at = {1_u, 20.7_u}}, power.price() ? to_string(power.price()) : "?", figures)->turn(-29);

  cell.badge = in->add<Node>({.at = iconPlace() + Vec2{17_u, 28_u}});
  cell.badge->add<Sprite>({.height = 20.8_u}, "popup/selectitems/badge.png");
  cell.count = addText(cell.badge, {}, "-", look(12_u, ink::white, "forcetogrobold").plain().within(14_u));

  cell.tick = in->add<Sprite>({.at = iconPlace(), .height = 65.4_u}, "popup/selectitems/tick.png");
  auto* button = addButton(in, {.at = iconPlace(), .height = 70_u, .name = power.key}, "nothing.png", [tap, power] { tap(power); });
  button->image->visible(false);
}

void PowerGrid::show(const PowerPick& pick) {
  for (auto& [key, cell] : cells_) {
    const int stock = pick.stock(key);
    const bool on = pick.isOn(key);
    cell.icon->tint(on ? Color{80, 80, 80} : Color{});
    cell.tick->visible(on);
    cell.price->visible(stock == 0);
    cell.badge->visible(stock > 0 && !on);
    cell.count->text(to_string(stock));
  }
}
