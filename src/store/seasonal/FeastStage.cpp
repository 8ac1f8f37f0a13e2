#include "FeastStage.h"

#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "store/money/Api.h"
#include "store/offers/OfferStage.h"
#include "ui/DialogSimpleAlert.h"
#include "ui/Effects.h"
#include "ui/Make.h"

namespace {

constexpr float feastPriceFactor = 5;

Action soundStep(const char* name) {
  return engine::call([name] { sound(name); });
}

// Shows where the offer can be found again.
void bounceHomeButton() {
  using namespace engine;
  if (const auto& button = delegate()->specialBundleButton) button->run(sequence(delay(.1f), scaleTo(1.1f, .05f), scaleTo(1, .25f)));
}

void growAfter(Node* node, float wait, float seconds) {
  using namespace engine;
  node->scale(0);
  node->visible(true);
  node->run(sequence(delay(wait), scaleTo(1, seconds, ease::backOut)));
}

// The old price pops up, turns red, is struck out and makes way for the real one.
void priceAnimation(Node* in, const FeastStage& feast, Fn done) {
  using namespace engine;
  const float high = feast.background->box().h;
  const float room = .28f * feast.background->box().w;
  auto* struck = in->add<Node>({.at = {0, feast.oldPriceFrom * high}});
  const TextStyle oldLook = stage::priceLook(feast.oldPriceSize).shaded({0, 0, 0, 150}, {0, -.003_h}).within(room);
  auto* old = addText(struck, {}, IAPManager::getProductPriceWithDiscount(feast.product, feastPriceFactor), oldLook);
  const float length = old->box().w + .01_h;
  const Place linePlace{.at = {-length / 2, 0}, .anchor = corner::left, .width = length, .height = .1f * old->box().h};
  auto* line = struck->add<Sprite>(linePlace, "empty.png");
  line->tint({223, 46, 46});
  const Vec2 fullLine = line->scale();
  line->scale(Vec2{0, fullLine.y});
  struck->scale(0);

  const TextStyle newLook = stage::priceLook(feast.priceSize).shaded({0, 0, 0, 80}, {1_u, -1_u}).within(room);
  auto* price = in->add<Node>({.at = {0, feast.priceAt * high}});
  addText(price, {}, IAPManager::getProductPrice(feast.product), newLook);
  price->scale(0);

  const Action popUp = sequence(delay(.2f), soundStep("but3.wav"), scaleTo(1.4f, .2f, ease::backOut), delay(.3f));
  const Action redden = sequence(call([old] { old->run(tintTo({233, 46, 46}, .2f)); }), scaleTo(1, .2f), delay(.2f));
  const Action strike = sequence(soundStep("popupOpen.wav"), call([line, fullLine] { line->run(scaleTo(fullLine, .2f)); }), delay(.3f));
  const Action makeWay = sequence(moveTo({0, feast.oldPriceTo * high}, .2f, ease::backOut), soundStep("correct.wav"));
  const Action throb = call([price] { fx::throb(price, 1, 1.05f, .25f); });
  const Action showPrice = call([=] { price->run(sequence(scaleTo(1, .2f, ease::backOut), throb, call(done))); });
  struck->run(sequence(popUp, redden, strike, makeWay, showPrice));
}

}  // namespace

double feastSecondsLeft() { return delegate()->specialBundleEndTime - engine::wholeEpochSeconds(); }

bool feastPopupIsDue() { return UserSettings::getInstance()->getSpecialBundleNextShowTime() <= 0 && feastSecondsLeft() >= 1; }

Fn FeastStage::purchase(PopupBase* popup) const {
  return [popup, product = product, congratulation = congratulation] {
    buyProduct(engine::page()->alive, product, [open = engine::Weak<PopupBase>(popup), congratulation] {
      if (open) open->close();
      sound("correct.wav");
      DialogSimpleAlert::show(tr("Congratulations"), congratulation, [] { delegate()->page("Modes", false); });
    });
  };
}

void FeastStage::openingAnimation(PopupBase* popup) const {
  using namespace engine;
  Node* in = popup->popup->content;
  popup->popup->closableByBackKey = false;
  in->scale(getSceneScale());
  fx::rays(in, 2);

  auto later = [popup] {
    popup->close();
    bounceHomeButton();
  };
  const Rect panel = background->box();
  const stage::Buttons buttons = stage::addButtons(in, {.buyAt = {.3f * panel.w, -.48f * panel.h}}, later, purchase(popup));
  buttons.later->visible(false);
  buttons.buy->visible(false);
  auto showButtons = [buttons] {
    growAfter(buttons.later, 0, .3f);
    growAfter(buttons.buy, .2f, .3f);
  };

  const Vec2 fullTitle = title->scale();
  title->scale(Vec2{0, fullTitle.y});
  title->run(scaleTo(fullTitle, .3f, ease::backOut));
  description->opacity(0);
  description->run(sequence(delay(.2f), fadeTo(255, .2f)));
  stage::springIn(tiles, .4f, plusSigns, .5f);

  after(popup->alive, 1.2f, [=, feast = *this] {
    for (Node* node : feast.breathing) stage::breathe(node, 1.03f);
    fx::glow(buttons.buy->image, 175, .5f);
    priceAnimation(in, feast, showButtons);
  });
}
