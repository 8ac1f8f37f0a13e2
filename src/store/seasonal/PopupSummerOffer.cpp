#include "PopupSummerOffer.h"

#include <array>

#include "SurpriseBag.h"
#include "core/AudioManager.h"
#include "progress/bags/Api.h"
#include "store/catalogue/PurchaseManager.h"
#include "store/money/IAPManager.h"
#include "store/money/Paying.h"
#include "store/offers/OfferStage.h"
#include "ui/Effects.h"
#include "ui/Make.h"

namespace {

constexpr const char* bagProduct = "springbag";

struct BagItem {
  const char* kind;
  int id;
};
constexpr std::array<BagItem, PopupSummerOffer::products> bagItems{{{"kuyruk", 40},
                                                                    {"kuyruk", 41},
                                                                    {"forma", 94},
                                                                    {"forma", 95},
                                                                    {"gozluk", 47},
                                                                    {"sapka", 67},
                                                                    {"krampon", 71},
                                                                    {"krampon", 72},
                                                                    {"head", 97},
                                                                    {"head", 98},
                                                                    {"kombin", 229}}};

// `side` is -1 at the left, 1 at the right.
void addBagBadge(const Sprite* background, float side, const char* picture, std::string words) {
  const Rect panel = background->box();
  auto* badge = background->parent()->add<Node>({.at = {side * .45f * panel.w, .45f * panel.h}});
  const auto* ground = badge->add<Sprite>({.scale = background->scale().x}, SurpriseBag::picture(picture));
  addText(badge, {}, std::move(words), look(14_u).plain().outlined(1_u).within(.78f * ground->box().w))->turn(side * 15);
}

}  // namespace

std::string PopupSummerOffer::getProductTypeForIndex(int index) { return bagItems.at(size_t(index)).kind; }

int PopupSummerOffer::getProductIDForIndex(int index) { return bagItems.at(size_t(index)).id; }

bool PopupSummerOffer::isProductOwned(int index) {
  return PurchaseManager::getInstance()->hasItem(getProductTypeForIndex(index), getProductIDForIndex(index));
}

bool PopupSummerOffer::areAllProductsOwned() {
  for (int index = 0; index < products; ++index)
    if (!isProductOwned(index)) return false;
  return true;
}

bool PopupSummerOffer::initialize() {
  return IAPManager::hasPrice(bagProduct) && PurchaseManager::getInstance()->listHasCome() && !areAllProductsOwned();
}

void PopupSummerOffer::build() {
  Node* in = content();
  const auto* background = in->add<Sprite>({.z = -5, .height = .85_h}, SurpriseBag::picture("bg.png"));
  const Rect panel = background->box();
  const TextStyle titleLook = look(25_u).plain().outlined(1.5_u).within(.65f * panel.w);
  const auto* title = addText(in, {.at = {0, .37f * panel.h}}, tr("Surprise Spring Bag!"), titleLook);
  addText(in, {.at = {0, title->box().y - 5_u}, .anchor = engine::corner::top}, tr("Get an exclusive item each time you open this bag!"),
          look(13_u, ink::peach).plain().outlined(1_u).within(.9f * panel.w));
  addText(in, {.at = {0, -.25f * panel.h}}, tr("Only"), look(12_u, ink::peach));
  addText(in, {.at = {0, -.34f * panel.h}}, IAPManager::getProductPrice(bagProduct),
          stage::priceLook(25_u).shaded({0, 0, 0, 80}, {2_u, -2_u}).within(.5f * panel.w));
  addBagBadge(background, -1, "purpleBadge.png", tr("Guaranteed"));
  addBagBadge(background, 1, "orangeBadge.png", tr("Exclusive"));

  const stage::ButtonsLook buttonsLook{.buyAt = {.3f * panel.w, -.48f * panel.h}, .buy = tr("Open Bag")};
  const stage::Buttons buttons = stage::addButtons(
      in, buttonsLook, [this] { close(); }, [this] { purchase(); });
  fx::glow(buttons.buy->image, 175, .5f);
  fx::rays(in, 2);
  in->add<SurpriseBag>(*background);
  in->scale(getSceneScale() * getSceneScale());
}

void PopupSummerOffer::purchase() {
  auto concluded = [this, owner = Alive::Token(alive)](auto&&, int state, auto&&, const std::string& kind, int id) {
    if (state <= IAPManager::Failed) return sound("wrong.wav");
    reloadAfterPurchase(owner, [this, kind, id] {
      close();
      sound("correct.wav");
      openSummerBag(kind, id);
    });
  };
  IAPManager::getInstance()->purchase(bagProduct, concluded);
}
