#include "CornerOffer.h"

#include <algorithm>

#include "Api.h"
#include "OfferStage.h"
#include "core/Page.h"
#include "store/money/IAPManager.h"
#include "ui/Counters.h"
#include "ui/Make.h"
#include "ui/popups/Popup.h"
#include "ui/popups/PopupManager.h"

namespace {

int popupsInCorners = 0;

void showOffers(bool on) {
  for (const auto& offer : {OfferManager::getInstance()->cornerBadge, BundleOfferManager::getInstance()->minimizedOfferButton})
    if (offer) offer->visible(on);
}

// Whether the loading overlay is up, or a popup that must be answered first.
bool screenIsHeld() { return !std::ranges::all_of(PopupManager::getInstance()->openStack(), &Popup::closableByBackKey); }

// Adds a glint that slides along the long side of the triangular button. `inwards` is 1 in the left corner, -1 in the right.
void addGlint(Node* in, float inwards) {
  using namespace engine;
  const Vec2 from{inwards * .2_h, -.05_h};
  const Vec2 to{inwards * -.05_h, .2_h};
  auto* glint = in->add<Sprite>({.at = from, .anchor = {.5f + inwards / 2, .5f}, .width = .15_h, .height = .025_h}, "empty.png");
  glint->opacity(80);
  glint->turn(inwards * -45);
  glint->blend(Blend::Add);
  glint->run(forever(sequence(moveTo(to, 1.5f), moveTo(from, 0), delay(1.5f))));
}

}  // namespace

FreeCorners::FreeCorners() {
  if (popupsInCorners++ == 0) showOffers(false);
}

FreeCorners::~FreeCorners() {
  if (--popupsInCorners == 0) showOffers(true);
}

std::string cornerClock(int seconds) {
  const std::string rest = sformat("%02i:%02i", seconds / 60 % 60, seconds % 60);
  return seconds < 3600 ? rest : sformat("%i:%s", seconds / 3600, rest);
}

ButtonImage* addCornerOffer(Corner corner, Art picture, double secondsLeft, Fn tap) {
  const float inwards = corner == Corner::left ? 1 : -1;
  const Place place{.at = {inwards * -.5_w, -.5_h}, .z = 9999, .anchor = {.5f - inwards / 2, 0}, .height = .15_h};
  auto* offer = addButton(Page::current()->root(), place, std::move(picture), [tap = std::move(tap)] {
    if (IAPManager::pricesKnown()) tap();
  });
  offer->setPriority(-99999);
  offer->onPressFilter([](ButtonImage*) { return !screenIsHeld(); });
  offer->onTouch({.began = [offer](const Touch&) { return offer->pressed; }, .swallow = true});  // or a tap would grab the news strip
  addGlint(offer->holder, inwards);

  const TextStyle style = look(.0325_h, ink::white, "sourcesans.ttf").shaded({0, 0, 0, 100}, {.0015_h, -.0015_h}).within(.135_h);
  auto* clock = addText(offer->holder, {.at = {inwards * .061_h, .061_h}}, "", style);
  clock->turn(inwards * 45);
  auto over = [offer] { offer->run(engine::sequence(engine::delay(1), engine::removeSelf())); };
  countdown(clock, engine::Deadline::in(secondsLeft), cornerClock, over);
  offer->visible(popupsInCorners == 0);
  return offer;
}

void shrinkIntoCorner(const engine::Weak<ButtonImage>& offer, float from) {
  if (!offer) return;
  offer->visible(popupsInCorners == 0);
  offer->scale(from);
  offer->run(engine::scaleTo(1, .3f, engine::ease::sineOut));
}

void removeCorner(const engine::Weak<ButtonImage>& offer) {
  if (offer) offer->remove();
}
