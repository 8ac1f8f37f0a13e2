#include "PopupRamadanBundle.h"

#include "core/ShaderManager.h"
#include "core/UserSettings.h"
#include "store/catalogue/PurchaseManager.h"
#include "ui/LightedSprite.h"
#include "ui/Make.h"

namespace {

constexpr const char* themedProduct = "cup2018bundle";

TextStyle themedCaption(const char* font) { return look(13_u, ink::white, font).shaded({0, 0, 0, 80}, {1_u, -1_u}); }

void addThemedAmount(ButtonImage* tile, int amount, const char* currency) {
  auto* label = addText(tile->holder, {.at = {0, -.35f * tile->size().y}}, intFormat(amount), themedCaption("forcetogrobold"));
  stage::addCurrency(label, currency, label->box().h);
}

}  // namespace

PopupRamadanBundle::PopupRamadanBundle()
    : FeastPopup({.product = themedProduct,
                  .congratulation = tr("You have purchased the Cup 2018 offer!"),
                  .folder = "game/ramadan-theme/bundle/",
                  .height = .82_h,
                  .oldPriceFrom = -.3f,
                  .oldPriceTo = -.27f,
                  .priceAt = -.33f,
                  .oldPriceSize = 12_u,
                  .priceSize = 16_u}) {}

bool PopupRamadanBundle::checkShowPopup() {
  const auto& owned = *PurchaseManager::getInstance();
  if (!owned.listHasCome() || owned.hasCombine(feastOutfit(themedProduct)) || !isDue()) return false;
  openPopup<PopupRamadanBundle>();
  UserSettings::getInstance()->setSpecialBundleNextShowTime();
  return true;
}

void PopupRamadanBundle::addBundle() {
  Node* in = content();
  title_ = in->add<Sprite>({.at = at(0, .43f), .scale = scale_}, picture("title.png"));
  const TextStyle descriptionLook = look(12_u, {251, 242, 199}).shaded({0, 0, 0, 80}).within(.5f * panel_.w);
  description_ = addText(in, {.at = at(0, .3f)}, tr("Special offer with unique products!"), descriptionLook);
  auto* mark = in->add<LightedSprite>({.at = at(.35f, .37f), .scale = .8f * scale_}, picture("discount.png"));
  addText(in, {.at = {mark->pos().x, mark->box().y - 4_u}}, tr("discount"), look(11_u).plain().outlined(1_u).within(.18f * panel_.w));
  TextStyle noteLook = look(10_u, {253, 207, 122}).plain().outlined(1_u).boxed({.16f * panel_.w, 28_u});
  noteLook.shrink = true;
  addText(in, {.at = at(-.345f, .33f)}, tr("Removes Ads"), noteLook);

  ButtonImage* character = addTile("character.png", 0);
  const Vec2 size = character->size();
  addText(character->holder, {.at = {0, -.36f * size.y}}, tr("Character"), themedCaption("grobold.ttf").within(.75f * size.x));
  addThemedAmount(addTile("diamond.png", -.28f), 500, "page/store/diamond.png");
  addThemedAmount(addTile("gold.png", .28f), 500'000, "page/purchase/goldParticle2.png");
  for (float x : {-.14f, .14f})
    plusSigns_.push_back(in->add<Sprite>({.at = at(x, .03f), .z = 1, .scale = scale_ / 2}, picture("plus.png")));
  in->pos({0, .04_h});
}

ButtonImage* PopupRamadanBundle::addTile(const char* name, float x) {
  auto* holder = content()->add<Node>({.at = at(x, .03f)});  // springs in, while the tile within it breathes
  auto* tile = addButton(holder, {.name = name}, picture(name), [this] { purchase(); });
  tile->fitH(tile->size().y * .9f * scale_);
  tile->pressScale = .95f;
  ShaderManager::addLightShader(tile->image);
  tiles_.push_back(holder);
  breathing_.push_back(tile);
  return tile;
}
