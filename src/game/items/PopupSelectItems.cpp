#include "PopupSelectItems.h"

#include <algorithm>
#include <cmath>

#include "Api.h"
#include "PowerGrid.h"
#include "PowerPick.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Commands.h"
#include "core/Delegate.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "store/money/Api.h"
#include "ui/CurrencyBar.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

constexpr float secondsToPick = 15;

}  // namespace

PopupSelectItems::PopupSelectItems() = default;
PopupSelectItems::~PopupSelectItems() = default;

PopupSelectItems* PopupSelectItems::setUp() {
  popup->closableByBackKey = popup->endsTyping = false;  // the player may be typing in the chat, which lies above it
  return this;
}

void PopupSelectItems::build() {
  pick_ = std::make_unique<PowerPick>(PowerRules::ofComingMatch());
  selectedItems.clear();
  stockKnown_ = false;
  timeLeft_ = secondsToPick;
  addFixedParts();
  setWaiting(true);
  if (delegate()->offline) {
    pick_->fillStock();
    stockKnown_ = true;
    return loaded();
  }
  fetchStock([this] { loaded(); });
}

void PopupSelectItems::addFixedParts() {
  Node* in = content();
  in->scale(.9f * std::pow(getSceneScale(), 1.35f));
  auto* frame = in->add<Sprite>({.z = 1, .height = 1_h}, "popup/com/bg-cerceve-430x320.png");
  frame->scale(frame->scale() * Vec2{1, .9f});
  const Vec2 size{frame->box().w, frame->box().h};
  in->add<Sprite>({.width = size.x * .95f, .height = size.y * .92f}, "popup/selectitems/bg.jpg");
  loadingSprite_ = in->add<Sprite>({.height = .2_h}, "loading.png");
  grid_ = in->add<PowerGrid>(size);

  Node* timer = in->add<Node>({.at = {208_u, 133.2_u}, .z = 2});
  timer->add<Sprite>({.height = 45_u}, "popup/selectitems/bg-timer.png");
  timerLabel_ =
      addText(timer, {.at = {0, .5_u}, .scale = .8f}, "15", look(20_u, {0, 0, 0}, "forcetogrobold").shaded({247, 247, 60}, {1_u, -1_u}));

  auto* onward =
      addButton(in, {.at = {0, -130.5_u}, .z = 2, .height = 50_u}, "button/green-150x50.png", tr("Continue"), [this] { close(); });
  fx::glow(onward->image, 175, .4f);
}

void PopupSelectItems::addBalances() {
  content()->add<CurrencyBar>({.at = {-145_u, 139.5_u}, .z = 2})->setup(35_u, CurrencyBar::Gold)->button->disable();
  content()->add<CurrencyBar>({.at = {-25_u, 139.5_u}, .z = 2})->setup(35_u, CurrencyBar::Diamond)->button->disable();
}

void PopupSelectItems::fetchStock(Fn taken) {
  ask(alive, command::powerUps, {},
      [this, taken](const Reply& reply) {
        if (reply.silent) return;
        if (reply.ok || !stockKnown_) pick_->takeStock(reply.result);
        stockKnown_ |= reply.ok;
        taken();
      },
      {.anyStatus = true});
}

void PopupSelectItems::loaded() {
  setWaiting(false);
  grid_->fill(*pick_, [this](const FGameItemInfo& power) { tapped(power); });
  auto priced = [this](const FGameItemInfo& power) { return !pick_->isItemDisabled(power.key) && pick_->stock(power.key) == 0; };
  if (std::ranges::any_of(gameItems(), priced)) addBalances();

  for (const std::string& key : rememberedPowers()) {
    if (pick_->isItemDisabled(key) || pick_->stock(key) <= 0 || pick_->isOn(key)) continue;
    if (!pick_->hasFreeSlot()) {
      // Delays the alert, because offline the picker is still being built here.
      engine::after(alive, 0, [this] { onAdd(); });
      break;
    }
    pick_->switchOn(key);
  }
  grid_->show(*pick_);
}

bool PopupSelectItems::onAdd() {
  if (pick_->hasFreeSlot()) return true;
  prompt_ = DialogSimpleAlert::show(tr("Sorry!"), pick_->whyNoMore());
  return false;
}

void PopupSelectItems::tapped(const FGameItemInfo& power) {
  if (pick_->isOn(power.key)) {
    pick_->switchOff(power.key);
    return grid_->show(*pick_);
  }
  if (!onAdd()) return;
  if (pick_->stock(power.key) <= 0) return buy(power);
  pick_->switchOn(power.key);
  grid_->show(*pick_);
}

void PopupSelectItems::buy(const FGameItemInfo& power) {
  const Price price{power.price(), power.costsDiamonds()};
  if (price.amount == 0) {  // the store's catalogue had not arrived when the grid was filled
    prompt_ = DialogSimpleAlert::show(tr("Sorry!"), tr("Prices are not known yet."));
    return;
  }
  if (!affordable(price)) {
    prompt_ = openNotEnoughCurrency(
        price.currency(), price.diamonds ? tr("You don't have enough diamond.") : tr("You don't have enough gold for this purchase."));
    return;
  }
  setWaiting(true);
  auto answered = [this, key = power.key](const Reply& reply) {
    setWaiting(false);
    if (reply.ok) takeBalances(reply.result);
    if (reply.ok || pick_->stock(key) > 0) bought(key);  // a stock shows that it was bought, because there was none before
  };
  ask(alive, command::buyPowerUp, {{"item", power.key}}, answered, {.spends = true, .inDoubt = [this](Fn next) { fetchStock(next); }});
}

void PopupSelectItems::bought(const std::string& key) {
  sound("purchase.wav");
  pick_->bought(key);
  grid_->show(*pick_);
}

void PopupSelectItems::setWaiting(bool waiting) {
  loadingSprite_->visible(waiting);
  grid_->visible(!waiting);
}

void PopupSelectItems::step(float dt) {
  if (!popup->isOpenComplete()) return;
  if (loadingSprite_->visible()) loadingSprite_->turn(loadingSprite_->turn() + 600 * dt);
  timeLeft_ -= dt;
  if (timeLeft_ <= 0) return close();
  timerLabel_->text(to_string(int(timeLeft_)));
  timerLabel_->scale(timeLeft_ > 10 ? .8f : 1);
}

void PopupSelectItems::closed() {
  // Closes alerts and the market, because they would cover the kick-off.
  if (prompt_) prompt_->close();
  closeMarket();
  selectedItems = pick_->selected();
  if (stockKnown_ || !selectedItems.empty()) pick_->remember();
  engine::fire(continueCallback_);
}
