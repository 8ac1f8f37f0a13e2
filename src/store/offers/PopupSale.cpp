#include "PopupSale.h"

#include <algorithm>
#include <cmath>

#include "OfferStage.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/GameManager.h"
#include "core/LocalizationManager.h"
#include "store/money/Api.h"
#include "ui/Effects.h"
#include "ui/Make.h"

namespace {

constexpr int firstWithFlashPrice = 3;  // among the store's packets

std::string roughTimeLeft(double seconds) {
  const int minutes = int(std::max(0., seconds) / 60);
  if (minutes < 60) return sformat("%i %s", minutes, tr("MINS"));
  return sformat("%i %s", minutes / 60, minutes < 120 ? tr("Hour") : tr("Hours"));
}

}  // namespace

int Sale::variant() const { return type == SaleType::flash && storeIndexOf(packet) >= firstWithFlashPrice ? 2 : 1; }

std::string Sale::label() const { return sformat("Packet %i, Type %i", packet, int(type)); }

void PopupSale::setUp(Sale sale) {
  sale_ = sale;
  popup->closableByBackKey = false;
  popup->silent = sale.type != SaleType::reopened;
}

std::string PopupSale::product(int variant) const { return IAPManager::getDiamondPacketId(storeIndexOf(sale_.packet), variant); }

void PopupSale::build() {
  Node* in = content();
  fx::rays(in, .5f);
  in->add<Sprite>({.z = -1, .height = .7_h}, "popup/sale/bg.png");
  const float titleSize = LocalizationManager::getInstance()->russian ? 18.5_u : 23_u;
  const TextStyle titleLook = look(titleSize).shaded({15, 15, 15, 120}, {0, -.005_h}).within(285_u);
  titleLabel_ = addText(in, {.at = {0, 70_u}}, tr("Special Offer For You"), titleLook);
  if (sale_.type == SaleType::flash) showFlashTime();
  stage::addButtons(
      in, {.buyAt = {85_u, -100_u}, .height = 50_u, .fontSize = 15_u}, [this] { close(); }, [this] { purchasePacket(); });
  addBadge();
  addPacket();
  addPrices();
  if (popup->silent) sound("forGoldWin.wav");
  in->scale(getSceneScale() * getSceneScale() * 1.1f);
}

void PopupSale::addBadge() {
  auto* badge = content()->add<Node>({.at = {187_u, 100_u}});
  badge->add<Sprite>({.height = 74_u}, "popup/sale/saleBadge.png");
  fx::throb(badge, 1.1f, 1.15f, .25f);
  badge->scale(0);
  if (sale_.type == SaleType::reopened) {
    badge->add<Sprite>({.at = {-18_u, 0}, .height = 22_u}, "popup/sale/hourGlass.png");
    const TextStyle style = look(10.9_u).plain().within(35_u);
    addText(badge, {.at = {-8_u, 5.8_u}, .anchor = engine::corner::left}, roughTimeLeft(sale_.secondsLeft), style);
    addText(badge, {.at = {-8_u, -5.8_u}, .anchor = engine::corner::left}, tr("left"), look(9.3_u).plain().within(35_u));
    return;
  }
  constexpr Color pale{255, 255, 255, 225};
  const int percent = IAPManager::discountPercent(storeIndexOf(sale_.packet), sale_.variant());
  addText(badge, {.at = {-1_u, 7.8_u}}, sformat("%%%i", percent), look(25.7_u, pale, "forcetogrobold").plain().within(50_u));
  addText(badge, {.at = {0, -11.7_u}}, tr("discount"), look(11.7_u, pale).plain().within(48_u));
}

void PopupSale::addPacket() {
  using namespace engine;
  constexpr Color shade{0, 0, 0, 125};
  const int index = storeIndexOf(sale_.packet);
  const float high = .32_h;
  const Place place{.at = {-85_u, -10_u}, .height = high, .name = "packet"};
  Node* tile = addButton(content(), place, "popup/sale/item.png", [this] { purchasePacket(); })->holder;
  const TextStyle nameLook = look(.125f * high).shaded(shade, {0, -.0023_w}).within(.8f * high);
  addText(tile, {.at = {0, .385f * high}}, IAPManager::getDiamondPacketName(index), nameLook);

  auto* icon = tile->add<Sprite>({.at = {0, .063f * high}, .height = .4f * high}, IAPManager::getDiamondPacketIcon(index));
  icon->run(forever(sequence(scaleTo(icon->scale() * 1.035f, 1, ease::inOut(2)), scaleTo(icon->scale(), 1, ease::inOut(2)))));

  const TextStyle amountLook = look(.225f * high).shaded(shade, {0, -.004_w}).within(.58f * high);
  auto* amount = addText(tile, {.at = {0, -.29f * high}}, intFormat(IAPManager::getDiamondPacketAmmount(index)), amountLook);
  stage::addCurrency(amount, "page/purchase/diamondMarket.png", .17f * high);
}

void PopupSale::addPrices() {
  constexpr Color shade{0, 0, 0, 100};
  const Vec2 oldAt{75_u, 14.7_u};
  const TextStyle oldLook = stage::priceLook(23.4_u, stage::oldPriceGrey).shaded(shade, {0, -2_u}).within(.4_h);
  const auto* old = addText(content(), {.at = oldAt}, IAPManager::getProductPrice(product(0)), oldLook);
  auto* strike = content()->add<Sprite>({.at = oldAt, .width = old->box().w, .height = 2.5_u}, "empty.png");
  strike->tint({229, 56, 59});
  strike->opacity(200);
  strike->turn(-8);

  const TextStyle newLook = stage::priceLook(42.9_u, stage::priceYellow).shaded(shade, {0, -3_u}).within(.45_h);
  fx::throb(addText(content(), {.at = {oldAt.x, -21.7_u}}, IAPManager::getProductPrice(product(sale_.variant())), newLook), 1, 1.05f, .25f);
}

void PopupSale::showFlashTime() { titleLabel_->text(tr("%i Seconds For This Offer", int(std::ceil(sale_.secondsLeft)))); }

void PopupSale::step(float dt) {
  if (sale_.type != SaleType::flash || purchasing_) return;
  const double shown = std::ceil(sale_.secondsLeft);
  sale_.secondsLeft -= dt;
  if (sale_.secondsLeft < .001) {
    sound("wrong.wav");
    close();
  } else if (std::ceil(sale_.secondsLeft) != shown) {
    showFlashTime();
  }
}

void PopupSale::purchasePacket() {
  purchasing_ = true;
  // The sale itself ends when the server confirms the receipt, which may happen only after the next launch.
  auto concluded = [self = engine::Weak<PopupSale>(this), label = sale_.label()](const std::string&, int state, auto&&...) {
    if (self) self->purchasing_ = false;
    if (state <= IAPManager::Failed) return sound("wrong.wav");
    Bridge::getInstance()->reportGAIEvent("Offer", "Purchase", label);
    if (self) self->close();
    sound("purchase.wav");
    GameManager::fetchProfileData();
  };
  IAPManager::getInstance()->purchase(product(sale_.variant()), concluded);
}
