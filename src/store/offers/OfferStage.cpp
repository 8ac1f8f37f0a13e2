#include "OfferStage.h"

#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "engine/Clock.h"
#include "ui/Make.h"

namespace stage {
namespace {

void spring(Node* node, float wait, float from, Fn appeared = {}) {
  using namespace engine;
  const Vec2 rest = node->scale();
  node->visible(false);
  auto appear = [=] {
    node->scale(rest * (from * getSceneScale()));
    node->visible(true);
    fire(appeared);
  };
  node->run(sequence(delay(wait), call(appear), scaleTo(rest, .4f, ease::backOut)));
}

}  // namespace

void openSoon(Fn open) {
  engine::after(engine::page()->alive, .6f, [open = std::move(open)] {
    delegate()->pageSwitching ? openSoon(open) : open();  // a page may still fade in on a slow machine
  });
}

TextStyle priceLook(float size, Color color) { return look(size, color).plain(); }

void springIn(const std::vector<Node*>& tiles, float firstTile, const std::vector<Node*>& plusSigns, float firstPlus) {
  for (size_t i = 0; i < tiles.size(); ++i) spring(tiles[i], firstTile + .2f * float(i), 3.2f, [] { sound("gather.wav"); });
  for (size_t i = 0; i < plusSigns.size(); ++i) spring(plusSigns[i], firstPlus + .2f * float(i), 12);
}

void breathe(Node* node, float factor) {
  using namespace engine;
  const Vec2 rest = node->scale();
  node->run(forever(sequence(scaleTo(rest * factor, 1.1f, ease::sineOut), scaleTo(rest, 1.1f, ease::sineIn))));
}

void addCurrency(Label* amount, Art picture, float height) {
  auto* currency = amount->parent()->add<Sprite>({.z = amount->z(), .height = height}, std::move(picture));
  currency->pos(amount->pos() + Vec2{.55f * amount->box().w, 0});
  amount->pos(amount->pos() - Vec2{.55f * currency->box().w, 0});
}

Buttons addButtons(Node* in, const ButtonsLook& buttons, Fn later, Fn buy) {
  auto add = [&](float side, const char* picture, const std::string& words, Fn tap) {
    auto* button = addButton(in, {.at = buttons.buyAt * Vec2{side, 1}, .z = 20, .height = buttons.height}, picture, words, std::move(tap));
    button->labelFitH(buttons.fontSize);
    return button;
  };
  return {add(-1, "button/orange-150x50.png", tr("Later"), std::move(later)),
          add(1, "button/green-150x50.png", buttons.buy, std::move(buy))};
}

}  // namespace stage
