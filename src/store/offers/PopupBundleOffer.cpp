#include "PopupBundleOffer.h"

#include "Commands.h"
#include "OfferStage.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/GameManager.h"
#include "core/LocalizationManager.h"
#include "core/Stored.h"
#include "engine/Random.h"
#include "game/items/Api.h"
#include "scenes/home/Api.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "ui/Counters.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/popups/Dialogs.h"

namespace {

constexpr Color bundleShade{0, 0, 0, 125};

Stored<bool> starterWarningHeard() { return Stored<bool>(Of::Account, "bundleConfirmShowed"); }

// Hides the node for `wait` seconds, then moves it from `from` to where it is now.
void slideIn(Node* node, Vec2 from, float wait) {
  using namespace engine;
  const Vec2 to = node->pos();
  node->pos(from);
  node->visible(false);
  node->run(sequence(delay(wait), call([node] { node->visible(true); }), moveTo(to, .4f, ease::backOut)));
}

void fadeIn(Node* node, int opacity) {
  node->opacity(0);
  node->run(engine::sequence(engine::delay(1), engine::fadeTo(opacity, .4f)));
}

// Shows all super powers in turn, and how many the bundle holds in total.
Node* addPowerParade(Node* in, int ofEach) {
  using namespace engine;
  const auto& powers = gameItems();
  auto* parade = in->add<Node>();
  auto* back = parade->add<Sprite>({.height = .2_h}, powers.front().picture());
  auto* front = parade->add<Sprite>({.height = .2_h}, powers.front().picture());
  auto shown = std::make_shared<size_t>(0);
  auto nextOn = [&](Sprite* sprite) {
    return call([sprite, shown] { sprite->picture(gameItems()[++*shown % gameItems().size()].picture()); });
  };
  front->run(forever(sequence(delay(.75f), nextOn(back), fadeTo(0, .2f), delay(.75f), nextOn(front), fadeTo(255, .2f))));

  const Vec2 corner{.08_h, .08_h};
  parade->add<Sprite>({.at = corner, .height = 30_u}, "popup/bundleoffer/bundle-red-bg.png");
  const TextStyle style = look(12_u, ink::white, "forcetogrobold").shaded(bundleShade).within(22_u);
  addText(parade, {.at = corner}, to_string(ofEach * int(powers.size())), style);
  return parade;
}

void createItemImage(ButtonImage* tile, const BundleItem& item) {
  const bool powers = item.kind == "bundlepower";
  const bool money = item.kind == "gold" || item.kind == "diamond";
  Node* picture =
      powers ? addPowerParade(tile->holder, item.value) : addItemPicture(tile->holder, item.kind, item.value, money ? .19_h : .22_h);
  picture->pos({0, -.03_h});
  if (item.kind != "kombin") stage::breathe(picture, 1.05f);  // an outfit's figure moves by itself

  const TextStyle style =
      look(17.5_u, {255, 255, 255, 220}).shaded(bundleShade, {0, -.0023_w}).within(money ? .18_h : .85f * tile->size().x);
  const std::string words = powers ? tr("Super Powers") : itemCaption(item.kind, item.value);
  auto* caption = addText(tile->holder, {.at = {0, .385f * tile->size().y}}, words, style);
  if (money) stage::addCurrency(caption, item.kind == "gold" ? "page/purchase/goldParticle.png" : "page/purchase/diamondMarket.png", 15_u);
}

void takeBundle(const BundleDetail& bundle) {
  Bridge::getInstance()->reportGAIEvent("Bundle Offer", "purchase", to_string(bundle.variant));
  bool newInStore = false;
  for (const BundleItem& item : bundle.items) {
    if (item.storeItem) QXAssetManager::getInstance()->markNew(item.kind, item.value);
    newInStore |= item.storeItem;
  }
  if (newInStore) ModesScene::addNewItemBadgeToStore();
  QXAssetManager::getInstance()->fetchStoreData();
  SpecialProductManager::getInstance()->getSpecialProductData(true);
  GameManager::fetchProfileData();
  sound("purchase.wav");
}

}  // namespace

void PopupBundleOffer::build() {
  const auto* background = content()->add<Sprite>({.z = -1, .height = .85_h}, "popup/bundleoffer/offer-bg.png");
  addHeading(background->box().w);
  addButtons();
  addPrices();
  createItems();
  if (offer_.playOpenSound) sound("forGoldWin.wav");
  rays_ = fx::rays(content(), 1.5f);
  raysSpeed_ = engine::roll(2) ? 30 : -30;
  setPurchasing(false);
  content()->scale(getSceneScale());
}

void PopupBundleOffer::addHeading(float width) {
  using engine::corner::left;
  const TextStyle titleLook = look(23_u).shaded({15, 15, 15, 120}, {0, -.005_h}).within(.55f * width);
  slideIn(addText(content(), {.at = {-.6_h, 107_u}, .anchor = left}, offer_.detail.title, titleLook), {-.6_h, .6_h}, .6f);

  const float size = LocalizationManager::getInstance()->russian ? 10.4_u : 13_u;
  const TextStyle captionLook = look(size, {98, 29, 0}).plain().within(.225f * width);
  slideIn(addText(content(), {.at = {145_u, 122_u}}, tr("Remaining Time"), captionLook), {145_u, .6_h}, .7f);
  timeLabel_ = addText(content(), {.at = {145_u, 107_u}}, "", look(16_u).shaded(bundleShade, {1_u, -1_u}).within(.28f * width));
  slideIn(timeLabel_, {145_u, .6_h}, .8f);
}

void PopupBundleOffer::addButtons() {
  const stage::Buttons buttons = stage::addButtons(
      content(), {.buyAt = {145_u, -125_u}, .height = 40_u, .fontSize = 12_u}, [this] { later(); }, [this] { purchasePacket(); });
  slideIn(buttons.later, {-145_u, -.7_h}, .3f);
  slideIn(buttons.buy, {145_u, -.7_h}, .45f);
  fx::glow(buttons.buy->image, 175, .5f);
}

void PopupBundleOffer::addPrices() {
  const BundleDetail& bundle = offer_.detail;
  const std::string worth = IAPManager::getProductPriceWithDiscount(bundle.productId, bundle.priceFactor);
  auto* former = addText(content(), {.at = {0, -66_u}}, worth, stage::priceLook(16.8_u, stage::oldPriceGrey).within(.28_h));
  auto* bar = content()->add<Sprite>({.at = former->pos(), .width = former->box().w + 10_u, .height = 2.5_u}, "empty.png");
  bar->tint({150, 0, 0});
  const TextStyle style = stage::priceLook(26_u, stage::priceYellow).shaded(bundleShade, {0, -2_u}).within(.35_h);
  auto* price = addText(content(), {.at = {0, -93_u}}, IAPManager::getProductPrice(bundle.productId), style);
  fadeIn(former, 255);
  fadeIn(bar, 180);
  fadeIn(price, 255);
  fx::throb(price, 1, 1.05f, .25f);
}

void PopupBundleOffer::createItems() {
  std::vector<Node*> tiles, plusSigns;
  Vec2 at{-150_u, 22_u};
  for (const BundleItem& item : offer_.detail.items) {
    const Place place{.at = at, .height = .4_h, .name = "tile " + item.kind};
    auto* tile = addButton(content(), place, "popup/bundleoffer/offer-item-bg.png", [this] { purchasePacket(); });
    tile->pressScale = .95f;
    createItemImage(tile, item);
    const Vec2 stride{tile->size().x + .02_h, 0};
    if (!tiles.empty())
      plusSigns.push_back(content()->add<Sprite>({.at = at - stride / 2, .z = 1, .height = .08_h}, "popup/bundleoffer/offer-plus.png"));
    tiles.push_back(tile);
    at += stride;
  }
  stage::springIn(tiles, .2f, plusSigns, .5f);
}

// Stops the countdown while the player pays, so that the offer can't run out meanwhile.
void PopupBundleOffer::setPurchasing(bool purchasing) {
  rays_->stopActions();
  stopCountdown(timeLabel_);
  if (purchasing) return;
  rays_->run(engine::forever(engine::turnBy(raysSpeed_, 1)));
  countdown(timeLabel_, offer_.end, timeIn::threeUnits, [this] {
    sound("wrong.wav");
    close();
  });
}

void PopupBundleOffer::later() {
  if (!offer_.starterPack || starterWarningHeard()) return close();
  const std::string warning =
      tr("This offer is special for you because you are new player and will never be available again after the time ends.");
  confirm({.title = tr("Are you sure?"), .message = warning}, [self = engine::Weak<PopupBundleOffer>(this)] {
    starterWarningHeard() = true;
    if (self) self->close();
  });
}

// First tells the server what the bundle holds, because the receipt names only the product.
void PopupBundleOffer::purchasePacket() {
  setPurchasing(true);
  std::vector<Body> items;
  for (const BundleItem& item : offer_.detail.items) items.push_back({{"key", item.kind}, {"value", item.value}});
  auto answered = [this](const Reply& reply) {
    if (reply.ok) return startStorePurchase();
    setPurchasing(false);
    if (reply.silent) refused(reply, tr("Purchase"));
  };
  ask(alive, command::announceBundle, {{"items", items}, {"productId", offer_.detail.productId}}, answered,
      {.overlay = true, .secret = true});
}

void PopupBundleOffer::startStorePurchase() {
  // Takes the bundle even if the popup was closed during the payment.
  auto concluded = [self = engine::Weak<PopupBundleOffer>(this), bundle = offer_.detail](const std::string&, int state, auto&&...) {
    if (state > IAPManager::Failed) return takeBundle(bundle);
    if (self) self->setPurchasing(false);
    sound("wrong.wav");
  };
  IAPManager::getInstance()->purchase(offer_.detail.productId, concluded);
}
