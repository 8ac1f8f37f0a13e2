#include "MenuInGameUseItem.h"

#include <algorithm>

#include "HudParts.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "engine/Random.h"
#include "game/items/Api.h"
#include "ui/Make.h"

namespace {

constexpr int fanSlots = 3, middleSlot = 1, noSlot = -1;

Vec2 fanPlace(int slot) { return slot == middleSlot ? Vec2{-70_u, 0} : Vec2{-40_u, slot == 0 ? 50_u : -50_u}; }

// True in rooms where each kick-off brings one random power. It is always in the middle slot.
bool powersComeByChance() { return delegate()->match.has(RoomFeature::randomItem); }

int firstSlotOf(int power) {
  if (powersComeByChance()) return middleSlot;
  return power < fanSlots ? power : noSlot;
}

int ownDiamonds() { return UserSettings::getInstance()->getDiamond(); }

std::string drawPower(const std::vector<FGameItemInfo>& list, const std::vector<std::string>& except = {}) {
  std::vector<std::string> names;
  for (const FGameItemInfo& item : list)
    if (std::ranges::find(except, item.key) == except.end()) names.push_back(item.key);
  return engine::pick(names, std::string());
}

// One that the user has picked lately; empty: none is known.
std::string favouritePower() { return getGameItemByName(engine::pick(rememberedPowers(), std::string())).key; }

}  // namespace

MenuInGameUseItem::MenuInGameUseItem() {
  panel_ = add<Node>({.at = {.5_w - 8_u, 70_u}});
  fan_ = panel_->add<Node>();
  powerButton_ = addButton(panel_, {.z = 5, .height = 51_u, .name = "powers"}, "game/powersButton.png", {});
  powerButton_->image->flip(true);
  powerButton_->setOpacity(200);
  powerButton_->onPressFilter([this](ButtonImage*) { return buttonShown_; });
  powerButton_->onPress([this](ButtonImage*) { pressButton(); });
  reset();
  if (delegate()->match.tutorialMatch) flashButton();
}

void MenuInGameUseItem::reset(bool withPrices) {
  panel_->visible(!selected_.empty());
  if (panel_->visible()) showButton();
  used_.clear();
  powers_.clear();
  fan_->removeChildren();
  for (const std::string& name : selected_) addPower(name, withPrices);
  if (!withPrices) powerButton_->setTexture("game/powersButton.png");
  if (offerActive_) removeFlash();
  offerActive_ = false;
  offerEnabled_ = delegate()->featureOn("diamondPowers") && engine::roll(100) < delegate()->number("showDiamondItemsRatio2");
  if (open_) close();
}

void MenuInGameUseItem::addPower(const std::string& name, bool withPrice) {
  const int i = int(powers_.size());
  Power& power = powers_.emplace_back(Power{.name = name, .slot = firstSlotOf(i)});
  power.button =
      addButton(fan_, {.height = 64_u, .scale = 0, .hidden = power.slot == noSlot, .name = name}, getGameItemByName(name).picture(), {});
  power.button->onPress([this, i](ButtonImage*) { useItem(i); });
  if (!withPrice) return;
  const Vec2 size = power.button->size();
  power.tag = power.button->add<Node>({.at = {-size.x / 3, size.y / 3}});
  power.price = delegate()->number("itemInitialDiamondValue");
  showPrice(power);
}

void MenuInGameUseItem::showPrice(Power& power) {
  const bool affordable = ownDiamonds() >= power.price;
  const float height = .4f * power.button->size().y;
  power.button->image->tint(affordable ? ink::white : Color{120, 120, 120});
  power.tag->removeChildren();
  const std::string picture = sformat(affordable ? "game/itemDiamond-%i.png" : "game/itemRedDiamond-%i.png", power.price);
  const bool hasPicture = power.price >= 2 && power.price <= 7 && power.price != 4;  // the server may set any price
  if (hasPicture)
    power.tag->add<Sprite>({.height = height}, picture);
  else
    addText(power.tag, {}, to_string(power.price), look(.8f * height, affordable ? ink::diamond : Color{255, 80, 80}).outlined(2_u));
}

// ---- The fan

bool MenuInGameUseItem::usable() const { return panel_->visible() && buttonShown_; }

void MenuInGameUseItem::pressButton() {
  if (!usable()) return;
  if (open_)
    close();
  else
    open();
}

void MenuInGameUseItem::open() {
  if (!visible()) return;
  removeFlash();
  engine::fire(opened_);
  open_ = true;
  for (const Power& power : powers_) showItem(power);
  powerButton_->setOpacity(255);
}

void MenuInGameUseItem::showItem(const Power& power) {
  power.button->visible(!power.spent && power.slot != noSlot);
  power.button->stopActions();
  power.button->scale(0);
  if (open_ && power.button->visible())
    power.button->run(engine::together(engine::scaleTo(.75f, .1f), engine::moveTo(fanPlace(power.slot), .1f)));
}

void MenuInGameUseItem::close() {
  engine::fire(closed_);
  open_ = false;
  for (const Power& power : powers_) {
    power.button->stopActions();
    power.button->run(engine::together(engine::scaleTo(0, .1f), engine::moveTo({}, .1f)));
  }
  powerButton_->setOpacity(200);
}

void MenuInGameUseItem::showButton() {
  buttonShown_ = true;
  slideTo(powerButton_, 0);
}

void MenuInGameUseItem::hideButton() {
  buttonShown_ = false;
  slideTo(powerButton_, powerButton_->size().x / 2 + 8_u);
  engine::fire(closed_);
}

// ---- Using a power

MenuInGameUseItem::Power* MenuInGameUseItem::holderOf(int slot) {
  const auto found = std::ranges::find_if(powers_, [slot](const Power& p) { return !p.spent && p.slot == slot; });
  return found == powers_.end() ? nullptr : &*found;
}

void MenuInGameUseItem::useSlot(int slot) {
  if (!usable() || slot == noSlot) return;
  if (const Power* power = holderOf(slot)) useItem(int(power - powers_.data()));
}

void MenuInGameUseItem::useItem(int i) {
  if (i < 0 || i >= int(powers_.size()) || powers_[i].spent) return;
  const std::string name = powers_[i].name;
  if (canUse_ && !canUse_(name)) return sound("wrong.wav");
  const int price = offerActive_ ? powers_[i].price : 0;
  if (offerActive_ && !pay(powers_[i])) return;
  killPowerButton(powers_[i]);
  engine::fire(itemUsed_, name, price);
}

// Each purchase makes the others dearer: 2, 3, 5, 6, 7.
bool MenuInGameUseItem::pay(Power& power) {
  if (ownDiamonds() < power.price) {
    power.tag->stopActions();
    power.tag->visible(true);
    power.tag->run(engine::blink(3, .7f));
    sound("wrong.wav");
    return false;
  }
  sound("purchase.wav");
  UserSettings::getInstance()->setDiamond(ownDiamonds() - power.price);
  for (Power& other : powers_) {
    if (&other == &power) continue;
    other.price += other.price == 3 ? 2 : 1;
    showPrice(other);
  }
  return true;
}

void MenuInGameUseItem::killPowerButton(Power& power) {
  power.spent = true;
  power.button->visible(false);
  used_.push_back(power.name);
  fillFreeSlots();
  if (!canOpen()) hideButton();
}

void MenuInGameUseItem::fillFreeSlots() {
  for (int slot = 0; slot < fanSlots; ++slot) {
    Power* waiting = holderOf(noSlot);
    if (!waiting || holderOf(slot)) continue;
    waiting->slot = slot;
    showItem(*waiting);
  }
}

void MenuInGameUseItem::restoreItem(const std::string& name) {
  const auto power = std::ranges::find_if(powers_, [&](const Power& p) { return p.spent && p.name == name; });
  const auto entry = std::ranges::find(used_, name);
  if (power == powers_.end() || entry == used_.end()) return;
  used_.erase(entry);
  // If another power has taken the slot meanwhile, the later one in the list waits for a free slot again.
  Power* rival = powersComeByChance() ? nullptr : holderOf(power->slot);
  power->spent = false;
  if (rival) {
    Power& later = *std::max(rival, &*power);
    later.slot = noSlot;
    showItem(later);
  }
  showItem(*power);
  fillFreeSlots();
  for (Power& offered : powers_)
    if (offered.tag) showPrice(offered);  // the price was paid back, so the player can afford more
  if (!buttonShown_) showButton();
}

// ---- Powers for diamonds

void MenuInGameUseItem::showDiamondItems(int secondsLeft, int userScore, int opponentScore) {
  constexpr int stepsBetweenChances = 30;
  if (!offerEnabled_ || canOpen() || offerActive_) return;
  ++offerCheckCount_;
  if (offerCheckCount_ < stepsBetweenChances) return;
  offerCheckCount_ = 0;
  const int gap = std::abs(userScore - opponentScore);
  if (gap < 2 || gap > 5 || secondsLeft <= 10) return;
  if (engine::roll(secondsLeft - 10) != 0) return;  // likelier as the clock runs down
  displayDiamondItems(userScore >= opponentScore, 1 + engine::roll(gap - 2));
}

void MenuInGameUseItem::displayDiamondItems(bool leading, int count) {
  if (canOpen()) return;
  determineDiamondItems(leading, count);
  close();
  reset(true);
  powerButton_->setTexture("game/powersButton-diamond.png");
  flashButton();
  powerButton_->setOpacity(255);
  offerActive_ = true;
  sound("perfect.wav");
}

void MenuInGameUseItem::determineDiamondItems(bool leading, int count) {
  const auto& needed = leading ? diamondDefenceItems() : diamondAttackItems();
  const auto& others = leading ? diamondAttackItems() : diamondDefenceItems();
  std::string keep = favouritePower();
  if (keep.empty()) keep = drawPower(needed);
  std::vector<std::string> offer{drawPower(needed, {keep})};
  if (count >= 2) offer.push_back(keep);
  if (count >= 3) offer.push_back(drawPower(others, offer));
  setSelected(offer);
}

void MenuInGameUseItem::flashButton() {
  using namespace engine;
  removeFlash();
  flash_ = powerButton_->holder->add<Sprite>({.z = 1, .height = 51_u}, "game/powersButtonFlash.png");
  flash_->flip(true);
  flash_->opacity(0);
  flash_->run(forever(sequence(fadeTo(0, .2f), fadeTo(100, .2f))));
}

void MenuInGameUseItem::removeFlash() {
  if (flash_) std::exchange(flash_, nullptr)->remove();
}
