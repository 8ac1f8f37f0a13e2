#include "PopupSpecialBundle.h"

#include <array>

#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/UserSettings.h"
#include "store/catalogue/PurchaseManager.h"
#include "store/money/IAPManager.h"
#include "ui/Counters.h"
#include "ui/LightedSprite.h"
#include "ui/Make.h"

namespace {

constexpr const char* feastProduct = "special_bundle_4";
constexpr int feastDiamonds = 200;
constexpr int feastGold = 100'000;

TextStyle outlined(float size, Color color = ink::white) { return look(size, color).plain().outlined(1_u); }

}  // namespace

PopupSpecialBundle::PopupSpecialBundle()
    : FeastPopup({.product = feastProduct,
                  .congratulation = tr("You have purchased the Sacrifice Feast Offer!"),
                  .folder = "specialBundle/popup/",
                  .height = .8_h,
                  .oldPriceFrom = -.35f,
                  .oldPriceTo = -.31f,
                  .priceAt = -.38f,
                  .oldPriceSize = 13_u,
                  .priceSize = 18_u}) {}

bool PopupSpecialBundle::setPriceDataForUser() {
  if (delegate()->offline || !delegate()->specialBundleActive) return false;
  const auto& owned = *PurchaseManager::getInstance();
  return IAPManager::hasPrice(feastProduct) && owned.listHasCome() && !owned.hasCombine(feastOutfit(feastProduct));
}

bool PopupSpecialBundle::checkShowPopup() {
  if (delegate()->pageState != pages::Modes || !isDue() || !setPriceDataForUser()) return false;
  openPopup<PopupSpecialBundle>();
  UserSettings::getInstance()->setSpecialBundleNextShowTime();
  return true;
}

void PopupSpecialBundle::addBundle() {
  addHeading();
  addRemainingTime();
  addRibbon();
  createItems();
  addRemoveAdsNote();
}

void PopupSpecialBundle::addHeading() {
  const auto& language = *LocalizationManager::getInstance();
  const char* title = "titleEnglish.png";
  if (language.arabic) title = "titleArabic.png";
  if (language.turkish) title = "titleTurkish.png";
  title_ = content()->add<Sprite>({.at = at(0, .35f), .scale = scale_}, picture(title));
  const TextStyle style = outlined(12_u).within(.5f * panel_.w);
  description_ = addText(content(), {.at = at(0, .22f)}, tr("Use Infinite 4th Super Power With This Character."), style);
}

void PopupSpecialBundle::addRemainingTime() {
  using namespace engine;
  auto* group = content()->add<Node>({.at = at(-.37f, .25f), .hidden = true});
  addText(group, {.at = {0, 6.5_u}}, tr("Remaining Time"), outlined(12_u, {255, 255, 255, 150}).within(.16f * panel_.w));
  auto* time = addText(group, {.at = {0, -6.5_u}}, "", outlined(12_u).within(.2f * panel_.w));
  countdown(time, Deadline::in(secondsLeft()), timeIn::shortUnits);
  after(group->alive, 1, [group, time] {
    group->visible(true);
    setCascadeOpacity(group, 0);
    setCascadeOpacityWithAction(group, 255, .2f);
    time->run(sequence(delay(.2f), forever(sequence(fadeTo(100, .4f), fadeTo(255, .3f), delay(.3f)))));
  });
}

void PopupSpecialBundle::addRibbon() {
  auto* ribbon = content()->add<Node>({.at = at(.435f, .265f)});
  ribbon->turn(47);
  auto* mark = ribbon->add<Sprite>({.at = {0, 6_u}, .z = 1, .scale = .6f * scale_}, picture("discount.png"));
  addText(ribbon, {.at = {0, -.5f * mark->box().h}}, tr("discount"), outlined(10_u).within(.25f * panel_.h));
}

void PopupSpecialBundle::createItems() {
  struct Tile {
    const char* ground;
    const char* thing;
    std::string caption;
    float fontSize;
  };
  const std::array<Tile, 4> tiles{{{"itemBgSmall.png", "diamond.png", sformat("%s %s", intFormat(feastDiamonds), tr("Diamonds")), 9_u},
                                   {"itemBgBig.png", "character.png", tr("Character"), 11_u},
                                   {"itemBgBig.png", "extrapower.png", tr("Infinite Extra Power"), 11_u},
                                   {"itemBgSmall.png", "gold.png", sformat("%s %s", intFormat(feastGold), tr("Golds")), 9_u}}};
  for (const Tile& tile : tiles) {
    auto* button = addButton(content(), {.z = 10, .name = tile.thing}, picture(tile.ground), [this] { purchase(); });
    button->fitH(button->size().y * scale_);
    button->pressScale = .95f;
    const Vec2 size = button->size();
    breathing_.push_back(button->holder->add<LightedSprite>({.at = {0, .12f * size.y}, .scale = scale_}, picture(tile.thing)));
    const TextStyle style = look(tile.fontSize).shaded({0, 0, 0, 80}, {1_u, -1_u}).within(.9f * size.x);
    addText(button->holder, {.at = {0, -.4f * size.y}}, tile.caption, style);
    tiles_.push_back(button);
  }
  spreadTiles();
}

void PopupSpecialBundle::spreadTiles() {
  float gaps = .87f * panel_.w;
  for (const Node* tile : tiles_) gaps -= tile->size().x;
  const float gap = gaps / float(tiles_.size() - 1);
  Vec2 edge = at(-.435f, -.04f);
  for (Node* tile : tiles_) {
    if (tile != tiles_.front())
      plusSigns_.push_back(content()->add<Sprite>({.at = edge - Vec2{gap / 2, 0}, .z = 11, .scale = scale_}, picture("plus.png")));
    tile->pos(edge + Vec2{tile->size().x / 2, 0});
    edge.x += tile->size().x + gap;
  }
}

void PopupSpecialBundle::addRemoveAdsNote() {
  auto* note = content()->add<Node>({.at = at(.31f, -.33f)});
  addText(note, {.at = {0, 6_u}}, tr("You Can Remove Ads"), outlined(10_u));
  addText(note, {.at = {0, -6_u}}, tr("By Purchasing This Offer"), outlined(10_u, ink::gold));
  note->scale(std::min(1.f, .27f * panel_.w / note->familyBox().w));
}
