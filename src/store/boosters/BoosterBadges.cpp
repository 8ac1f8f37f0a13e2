#include "BoosterBadges.h"

#include <algorithm>

#include "core/Delegate.h"
#include "game/items/Api.h"
#include "ui/Counters.h"
#include "ui/Effects.h"
#include "ui/Make.h"

void BoosterBadges::addBadge(Booster booster, engine::Deadline end) {
  const FGameItemInfo& item = boosterItems().at(size_t(booster));
  auto openStore = [booster] { delegate()->page("Store", {{"Nav", "X2"}, {"item", to_string(int(booster))}}, false); };
  auto* badge = add<Node>({.name = "booster " + item.key});
  auto* plate = addButton(badge, {.height = 20_u * getSceneScale()}, "page/store/2xSmallBg.png", openStore);
  auto* picture = addButton(badge, {.z = 2, .height = 23_u}, item.smallImage, openStore);
  plateWidth_ = plate->size().x;
  picture->pos({-.45f * plateWidth_, 0});
  plate->pos({.5f * picture->size().x - .05f * plateWidth_, 0});

  const TextStyle style = look(12_u * getSceneScale(), ink::white, "coolvetica.ttf").within(.7f * plateWidth_);
  auto* time = addText(badge, {.at = plate->pos() + Vec2{0, .001_h}, .z = 1}, "", style);
  fx::glow(time, 100, .4f);
  countdown(time, end, timeIn::shortUnits, [this, badge] { retire(badge); });

  x2Badges_.push_back(badge);
  setX2ItemPositions(false);
}

void BoosterBadges::retire(Node* badge) {
  std::erase(x2Badges_, badge);
  badge->run(engine::sequence(engine::scaleTo(0, .2f), engine::removeSelf()));
  setX2ItemPositions(true);
}

void BoosterBadges::setX2ItemPositions(bool slide) {
  const float stride = 1.5f * plateWidth_;
  const float betweenCorners = 1_w - .32_h;  // both may show an offer
  scale(betweenCorners / std::max(betweenCorners, stride * float(x2Badges_.size())));
  float place = .5f - float(x2Badges_.size()) / 2;
  for (Node* badge : x2Badges_) {
    const Vec2 at{place++ * stride, 0};
    if (slide)
      badge->run(engine::moveTo(at, .2f));
    else
      badge->pos(at);
  }
}
