#include "FeastPopup.h"

#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "store/money/Api.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"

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

}  // namespace

int feastOutfit(const std::string& product) {
  if (product == "special_bundle_4") return 232;
  return product == "cup2018bundle" ? 231 : 0;
}

double FeastPopup::secondsLeft() { return delegate()->specialBundleEndTime - engine::wholeEpochSeconds(); }

bool FeastPopup::isDue() { return UserSettings::getInstance()->getSpecialBundleNextShowTime() <= 0 && secondsLeft() >= 1; }

void FeastPopup::build() {
  Node* in = content();
  popup->closableByBackKey = false;
  const auto* background = in->add<Sprite>({.z = -5, .height = offer_.height}, picture("bg.png"));
  panel_ = background->box();
  scale_ = background->scale().x;
  addBundle();
  fx::rays(in, 2);
  auto later = [this] {
    close();
    bounceHomeButton();
  };
  buttons_ = stage::addButtons(in, {.buyAt = at(.3f, -.48f)}, later, [this] { purchase(); });
  addPrices();
  in->scale(getSceneScale());
  openingAnimation();
}

void FeastPopup::addPrices() {
  const float room = .28f * panel_.w;
  former_ = content()->add<Node>({.at = at(0, offer_.oldPriceFrom)});
  const TextStyle oldLook = stage::priceLook(offer_.oldPriceSize).shaded({0, 0, 0, 150}, {0, -.003_h}).within(room);
  formerPrice_ = addText(former_, {}, IAPManager::getProductPriceWithDiscount(offer_.product, feastPriceFactor), oldLook);
  const float length = formerPrice_->box().w + .01_h;
  const Place linePlace{.at = {-length / 2, 0}, .anchor = engine::corner::left, .width = length, .height = .1f * formerPrice_->box().h};
  line_ = former_->add<Sprite>(linePlace, "empty.png");
  line_->tint({223, 46, 46});

  price_ = content()->add<Node>({.at = at(0, offer_.priceAt)});
  const TextStyle newLook = stage::priceLook(offer_.priceSize).shaded({0, 0, 0, 80}, {1_u, -1_u}).within(room);
  addText(price_, {}, IAPManager::getProductPrice(offer_.product), newLook);
}

void FeastPopup::openingAnimation() {
  using namespace engine;
  for (Node* later : {static_cast<Node*>(buttons_.later), static_cast<Node*>(buttons_.buy), former_, price_}) later->visible(false);
  const Vec2 fullTitle = title_->scale();
  title_->scale(Vec2{0, fullTitle.y});
  title_->run(scaleTo(fullTitle, .3f, ease::backOut));
  description_->opacity(0);
  description_->run(sequence(delay(.2f), fadeTo(255, .2f)));
  stage::springIn(tiles_, .4f, plusSigns_, .5f);

  after(alive, 1.2f, [this] {
    for (Node* node : breathing_) stage::breathe(node, 1.03f);
    fx::glow(buttons_.buy->image, 175, .5f);
    priceAnimation();
  });
}

void FeastPopup::priceAnimation() {
  using namespace engine;
  const Vec2 fullLine = line_->scale();
  line_->scale(Vec2{0, fullLine.y});
  former_->scale(0);
  former_->visible(true);

  const Action popUp = sequence(delay(.2f), soundStep("but3.wav"), scaleTo(1.4f, .2f, ease::backOut), delay(.3f));
  const Action redden = sequence(call([this] { formerPrice_->run(tintTo({233, 46, 46}, .2f)); }), scaleTo(1, .2f), delay(.2f));
  const Action strike = sequence(soundStep("popupOpen.wav"), call([=, this] { line_->run(scaleTo(fullLine, .2f)); }), delay(.3f));
  const Action makeWay = sequence(moveTo(at(0, offer_.oldPriceTo), .2f, ease::backOut), soundStep("correct.wav"));
  const Action showPrice = call([this] {
    growAfter(price_, 0, .2f);
    after(alive, .2f, [this] {
      fx::throb(price_, 1, 1.05f, .25f);
      showButtons();
    });
  });
  former_->run(sequence(popUp, redden, strike, makeWay, showPrice));
}

void FeastPopup::showButtons() {
  growAfter(buttons_.later, 0, .3f);
  growAfter(buttons_.buy, .2f, .3f);
}

void FeastPopup::purchase() {
  auto congratulate = [congratulation = offer_.congratulation] {
    sound("correct.wav");
    DialogSimpleAlert::show(tr("Congratulations"), congratulation, [] { delegate()->page("Modes", false); });
  };
  buyProduct(engine::page()->alive, offer_.product, congratulate);
}
