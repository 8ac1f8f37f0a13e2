#include "PopupRamadanBundle.h"

#include "FeastStage.h"
#include "core/ShaderManager.h"
#include "core/UserSettings.h"
#include "store/catalogue/PurchaseManager.h"
#include "store/offers/OfferStage.h"
#include "ui/LightedSprite.h"
#include "ui/Make.h"

namespace {

constexpr int themedOutfit = 231;

std::string themedPicture(const std::string& name) { return "game/ramadan-theme/bundle/" + name; }

TextStyle themedCaption(const char* font) { return look(13_u, ink::white, font).shaded({0, 0, 0, 80}, {1_u, -1_u}); }

void addThemedAmount(ButtonImage* tile, int amount, const char* currency) {
  auto* label = addText(tile->holder, {.at = {0, -.35f * tile->size().y}}, intFormat(amount), themedCaption("forcetogrobold"));
  stage::addCurrency(label, currency, label->box().h);
}

}  // namespace

bool PopupRamadanBundle::checkShowPopup() {
  if (PurchaseManager::getInstance()->hasCombine(themedOutfit) || !feastPopupIsDue()) return false;
  openPopup<PopupRamadanBundle>();
  UserSettings::getInstance()->setSpecialBundleNextShowTime();
  return true;
}

void PopupRamadanBundle::build() {
  Node* in = content();
  FeastStage feast{.product = "cup2018bundle",
                   .congratulation = tr("You have purchased the Cup 2018 offer!"),
                   .oldPriceFrom = -.3f,
                   .oldPriceTo = -.27f,
                   .priceAt = -.33f,
                   .oldPriceSize = 12_u,
                   .priceSize = 16_u};
  feast.background = in->add<Sprite>({.z = -5, .height = .82_h}, themedPicture("bg.png"));
  const float scale = feast.background->scale().x;
  const Rect panel = feast.background->box();
  auto at = [&](float x, float y) { return Vec2{x * panel.w, y * panel.h}; };

  feast.title = in->add<Sprite>({.at = at(0, .43f), .scale = scale}, themedPicture("title.png"));
  const TextStyle descriptionLook = look(12_u, {251, 242, 199}).shaded({0, 0, 0, 80}).within(.5f * panel.w);
  feast.description = addText(in, {.at = at(0, .3f)}, tr("Special offer with unique products!"), descriptionLook);
  auto* mark = in->add<LightedSprite>({.at = at(.35f, .37f), .scale = .8f * scale}, themedPicture("discount.png"));
  addText(in, {.at = {mark->pos().x, mark->box().y - 4_u}}, tr("discount"), look(11_u).plain().outlined(1_u).within(.18f * panel.w));
  TextStyle noteLook = look(10_u, {253, 207, 122}).plain().outlined(1_u).boxed({.16f * panel.w, 28_u});
  noteLook.shrink = true;
  addText(in, {.at = at(-.345f, .33f)}, tr("Removes Ads"), noteLook);

  auto addTile = [&](const char* picture, float x) {
    auto* holder = in->add<Node>({.at = at(x, .03f)});  // springs in, while the tile within it breathes
    auto* tile = addButton(holder, {.name = picture}, themedPicture(picture), feast.purchase(this));
    tile->fitH(tile->size().y * .9f * scale);
    tile->pressScale = .95f;
    ShaderManager::addLightShader(tile->image);
    feast.tiles.push_back(holder);
    feast.breathing.push_back(tile);
    return tile;
  };
  ButtonImage* character = addTile("character.png", 0);
  const Vec2 size = character->size();
  addText(character->holder, {.at = {0, -.36f * size.y}}, tr("Character"), themedCaption("grobold.ttf").within(.75f * size.x));
  addThemedAmount(addTile("diamond.png", -.28f), 500, "page/store/diamond.png");
  addThemedAmount(addTile("gold.png", .28f), 500'000, "page/purchase/goldParticle2.png");
  for (float x : {-.14f, .14f})
    feast.plusSigns.push_back(in->add<Sprite>({.at = at(x, .03f), .z = 1, .scale = scale / 2}, themedPicture("plus.png")));

  in->pos({0, .04_h});
  feast.openingAnimation(this);
}
