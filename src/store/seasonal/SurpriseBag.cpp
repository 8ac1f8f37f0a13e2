#include "SurpriseBag.h"

#include <cmath>

#include "PopupSummerOffer.h"
#include "core/AudioManager.h"
#include "engine/Clock.h"
#include "ui/Make.h"

namespace {

constexpr float fanShrink = .11f;  // from one pair to the next

// The earlier a pair leaves the bag, the further out and the smaller it is. The last item is alone in the middle.
int pairsFromMiddle(int index) { return (PopupSummerOffer::products - 1) / 2 - index / 2; }

float fanScale(int index) { return pairsFromMiddle(index) == 0 ? 1 + fanShrink : 1 - fanShrink * float(pairsFromMiddle(index)); }

float fanX(int index, float width) {
  float x = 0;
  for (int j = 0; j < pairsFromMiddle(index); ++j) x += 2_u + width / 2 * (j == 0 ? 2 : 2 - float(2 * j + 1) * fanShrink);
  return index % 2 == 0 ? -x : x;
}

}  // namespace

SurpriseBag::SurpriseBag(const Sprite& background) : panel_{background.box().w, background.box().h}, pictureScale_(background.scale().x) {
  bagFallAnimation();
  run(engine::sequence(engine::delay(.98f), engine::call([this] { bagOpenAnimation(); })));
}

void SurpriseBag::bagFallAnimation() {
  using namespace engine;
  const float top = .5_h / (getSceneScale() * getSceneScale());
  auto drop = [&](Vec2 landing, float size, float wait) {
    const Vec2 to = landing * panel_;
    auto* bag = add<Sprite>({.at = {to.x, top}, .anchor = corner::bottom, .scale = size * pictureScale_}, picture("bag-closed.png"));
    const Vec2 full = bag->scale();
    const Action thud = repeat(3, call([] { sound("bounce2.wav"); }));
    bag->run(sequence(delay(wait), moveTo(to, .2f, ease::in(3)), thud, scaleTo(full * Vec2{1, .85f}, .08f, ease::backOut),
                      scaleTo(full, .6f, ease::elasticOut(.7f))));
    return bag;
  };
  Sprite* left = drop({-.15f, -.1f}, .7f, 0);
  Sprite* right = drop({.15f, -.1f}, .7f, .2f);
  left->flip(true);
  left->opacity(180);
  right->opacity(180);
  frontBag_ = drop({0, -.2f}, 1, .4f);
}

void SurpriseBag::bagOpenAnimation() {
  frontBag_->picture(picture("bag-opened.png"));
  sound("bagZip.wav");
  for (int index = 0; index < PopupSummerOffer::products; ++index) fanOut(index);
}

void SurpriseBag::fanOut(int index) {
  using namespace engine;
  const std::string name = PopupSummerOffer::getProductTypeForIndex(index) + to_string(PopupSummerOffer::getProductIDForIndex(index));
  const Rect bag = frontBag_->box();
  auto* item = addButton(this, {.at = bag.center() + Vec2{0, .15f * bag.h}, .name = name}, picture("items/" + name + ".png"), {});
  item->fitH(item->size().y * .55f * pictureScale_);
  item->noPressScale = true;
  item->image->opacity(180);
  item->scale(0);
  if (PopupSummerOffer::isProductOwned(index))
    item->holder->add<Sprite>({.scale = .55f * pictureScale_, .name = "owned"}, picture("purchased.png"));

  const float size = fanScale(index);
  const Vec2 to{fanX(index, item->size().x), .24f * panel_.y - .8f * item->size().y * size};
  const float wait = std::pow(float(index), 1.25f) / 20 + .25f;
  const float flight = float(index + 1) * .05f;
  const Action takeOff = call([] { sound("but3.wav"); });
  const Action landed = call([this, item] { item->onPress([this](ButtonImage* pressed) { zoom(pressed); }); });
  item->run(sequence(delay(wait), takeOff, eased(ease::sineOut, together(moveTo(to, flight), scaleTo(size, flight))), landed));
  item->image->run(sequence(delay(wait), fadeTo(255, flight, ease::sineOut)));
  item->tag(index);
}

void SurpriseBag::zoom(ButtonImage* item) {
  using namespace engine;
  const bool wasZoomed = item == zoomedItem_;
  unzoom();
  if (wasZoomed) return;
  zoomedItem_ = item;
  item->z(1000);
  item->stopActions();
  item->run(sequence(scaleTo(2, .05f), delay(1), call([this] { unzoom(); })));
}

void SurpriseBag::unzoom() {
  ButtonImage* item = std::exchange(zoomedItem_, nullptr);
  if (!item) return;
  item->z(0);
  item->stopActions();
  item->run(engine::scaleTo(fanScale(item->tag()), .05f));
}
