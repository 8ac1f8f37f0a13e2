#include "PopupSpecialBundle.h"

#include <array>

#include "FeastStage.h"
#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/UserSettings.h"
#include "store/catalogue/PurchaseManager.h"
#include "store/offers/OfferStage.h"
#include "ui/Counters.h"
#include "ui/LightedSprite.h"
#include "ui/Make.h"

namespace {

constexpr const char* feastProduct = "special_bundle_4";
constexpr int feastOutfit = 232;
constexpr int feastDiamonds = 200;
constexpr int feastGold = 100'000;

// All pictures of the popup are drawn at the background's scale.
class FeastBuilder {
 public:
  explicit FeastBuilder(PopupBase* popup) : popup_(popup), in_(popup->popup->content) {}

  void build() {
    feast_.background = in_->add<Sprite>({.z = -5, .height = .8_h}, picture("bg.png"));
    panel_ = feast_.background->box();
    scale_ = feast_.background->scale().x;
    addHeading();
    addRemainingTime();
    addRibbon();
    createItems();
    addRemoveAdsNote();
    feast_.openingAnimation(popup_);
  }

 private:
  static std::string picture(const std::string& name) { return "specialBundle/popup/" + name; }
  static TextStyle outlined(float size, Color color = ink::white) { return look(size, color).plain().outlined(1_u); }
  Vec2 at(float x, float y) const { return {x * panel_.w, y * panel_.h}; }

  void addHeading() {
    const auto& language = *LocalizationManager::getInstance();
    const char* title = "titleEnglish.png";
    if (language.arabic) title = "titleArabic.png";
    if (language.turkish) title = "titleTurkish.png";
    feast_.title = in_->add<Sprite>({.at = at(0, .35f), .scale = scale_}, picture(title));
    const TextStyle style = outlined(12_u).within(.5f * panel_.w);
    feast_.description = addText(in_, {.at = at(0, .22f)}, tr("Use Infinite 4th Super Power With This Character."), style);
  }

  void addRemainingTime() {
    using namespace engine;
    auto* group = in_->add<Node>({.at = at(-.37f, .25f), .hidden = true});
    addText(group, {.at = {0, 6.5_u}}, tr("Remaining Time"), outlined(12_u, {255, 255, 255, 150}).within(.16f * panel_.w));
    auto* time = addText(group, {.at = {0, -6.5_u}}, "", outlined(12_u).within(.2f * panel_.w));
    countdown(time, Deadline::in(feastSecondsLeft()), timeIn::shortUnits);
    after(group->alive, 1, [group, time] {
      group->visible(true);
      setCascadeOpacity(group, 0);
      setCascadeOpacityWithAction(group, 255, .2f);
      time->run(sequence(delay(.2f), forever(sequence(fadeTo(100, .4f), fadeTo(255, .3f), delay(.3f)))));
    });
  }

  void addRibbon() {
    auto* ribbon = in_->add<Node>({.at = at(.435f, .265f)});
    ribbon->turn(47);
    auto* mark = ribbon->add<Sprite>({.at = {0, 6_u}, .z = 1, .scale = .6f * scale_}, picture("discount.png"));
    addText(ribbon, {.at = {0, -.5f * mark->box().h}}, tr("discount"), outlined(10_u).within(.25f * panel_.h));
  }

  void createItems() {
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
      auto* button = addButton(in_, {.z = 10, .name = tile.thing}, picture(tile.ground), feast_.purchase(popup_));
      button->fitH(button->size().y * scale_);
      button->pressScale = .95f;
      const Vec2 size = button->size();
      feast_.breathing.push_back(button->holder->add<LightedSprite>({.at = {0, .12f * size.y}, .scale = scale_}, picture(tile.thing)));
      const TextStyle style = look(tile.fontSize).shaded({0, 0, 0, 80}, {1_u, -1_u}).within(.9f * size.x);
      addText(button->holder, {.at = {0, -.4f * size.y}}, tile.caption, style);
      feast_.tiles.push_back(button);
    }
    spreadTiles();
  }

  void spreadTiles() {
    float gaps = .87f * panel_.w;
    for (const Node* tile : feast_.tiles) gaps -= tile->size().x;
    const float gap = gaps / float(feast_.tiles.size() - 1);
    Vec2 edge = at(-.435f, -.04f);
    for (Node* tile : feast_.tiles) {
      if (tile != feast_.tiles.front())
        feast_.plusSigns.push_back(in_->add<Sprite>({.at = edge - Vec2{gap / 2, 0}, .z = 11, .scale = scale_}, picture("plus.png")));
      tile->pos(edge + Vec2{tile->size().x / 2, 0});
      edge.x += tile->size().x + gap;
    }
  }

  void addRemoveAdsNote() {
    auto* note = in_->add<Node>({.at = at(.31f, -.33f)});
    addText(note, {.at = {0, 6_u}}, tr("You Can Remove Ads"), outlined(10_u));
    addText(note, {.at = {0, -6_u}}, tr("By Purchasing This Offer"), outlined(10_u, ink::gold));
    note->scale(std::min(1.f, .27f * panel_.w / note->familyBox().w));
  }

  PopupBase* popup_;
  Node* in_;
  Rect panel_{};
  float scale_ = 1;
  FeastStage feast_{.product = feastProduct,
                    .congratulation = tr("You have purchased the Sacrifice Feast Offer!"),
                    .oldPriceFrom = -.35f,
                    .oldPriceTo = -.31f,
                    .priceAt = -.38f,
                    .oldPriceSize = 13_u,
                    .priceSize = 18_u};
};

}  // namespace

bool PopupSpecialBundle::setPriceDataForUser() {
  if (delegate()->offline || !delegate()->specialBundleActive) return false;
  return stage::hasPrice(feastProduct) && !PurchaseManager::getInstance()->hasCombine(feastOutfit);
}

bool PopupSpecialBundle::checkShowPopup() {
  if (delegate()->pageState != pages::Modes || !feastPopupIsDue() || !setPriceDataForUser()) return false;
  openPopup<PopupSpecialBundle>();
  UserSettings::getInstance()->setSpecialBundleNextShowTime();
  return true;
}

void PopupSpecialBundle::build() { FeastBuilder(this).build(); }
