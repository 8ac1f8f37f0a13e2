#include "PlayerFigure.h"

#include <algorithm>

#include "OutfitFit.h"
#include "core/Delegate.h"
#include "store/catalogue/Api.h"

namespace {

constexpr float layerSize = 150;

// A picture that can't be loaded leaves the old one in place.
void loadPart(Sprite* layer, const char* folder, int id, bool packaged = false) {
  const std::string path = sformat("player/%s/%i.png", folder, id);
  const engine::TextureRef picture = engine::texture(packaged ? path : QXAssetManager::getInstance()->getActorTextureFileFromCache(path));
  if (!picture) return;
  layer->picture(picture);
  layer->fitHeight(layerSize);
}

// The tutorial runs before there is a catalogue.
bool basePartsOnly() { return delegate()->match.tutorialMatch; }

}  // namespace

PlayerFigure::PlayerFigure(Node* actor, bool facesLeft) : facing(facesLeft ? -1 : 1) {
  root = actor->add<Node>();
  const Vec2 tailRoot{-30 * facing, -37.5f};  // it wags about this point
  tail = root->add<Sprite>({.at = tailRoot, .anchor = engine::corner::center + tailRoot / layerSize, .name = "tail"});
  boots = root->add<Sprite>({.name = "boots"});
  bodyNode = root->add<Node>();
  jersey = root->add<Sprite>({.name = "jersey"});
  headNode = bodyNode->add<Node>();
  head = headNode->add<Sprite>({.name = "head"});
  mask = headNode->add<Sprite>({.name = "mask"});
  glasses = headNode->add<Sprite>({.name = "glasses"});
  hat = headNode->add<Sprite>({.name = "hat"});
  for (Sprite* part : parts()) part->flip(facesLeft);
}

void PlayerFigure::setHead(int id) {
  worn_.head = id;
  loadPart(head, "head", id, basePartsOnly());
}

void PlayerFigure::setJersey(int id) {
  worn_.yaka = id;
  loadPart(jersey, "yaka", id, basePartsOnly());
}

void PlayerFigure::setBoots(int id) {
  worn_.krampon = id;
  loadPart(boots, "krampon", id, basePartsOnly());
}

void PlayerFigure::setHat(int id) {
  worn_.sapka = id;
  hat->visible(id > 0);
  if (id < 1) return;
  loadPart(hat, "sapka", id);
  hat->fitWidth(layerSize);  // a hat may be higher than the canvas
}

void PlayerFigure::setGlasses(int id) {
  worn_.gozluk = id;
  head->visible(headShowsUnder(id));
  glasses->visible(id > 0 && id < noGlasses);
  mask->visible(id >= firstMask);
  if (glasses->visible()) loadPart(glasses, "gozluk", id);
  if (mask->visible()) loadPart(mask, "mask", id - firstMask);
}

void PlayerFigure::setTail(int id) {
  worn_.kuyruk = std::max(id, 0);
  tail->visible(id > 0);
  if (id > 0) loadPart(tail, "kuyruk", id);
}

void PlayerFigure::fit() {
  const OutfitFit fit = fitOutfit(worn_.head, worn_.sapka, worn_.gozluk, head->visible());
  const Vec2 mirror{facing, 1};
  crop(head, fit.head);
  crop(mask, fit.mask);
  glasses->pos(fit.glasses * mirror);
  hat->pos(fit.hat * mirror);
  hat->turn(fit.hatTurn * facing);
}

// The part that is still shown stays where it was on the canvas.
void PlayerFigure::crop(Sprite* layer, Rect shares) const {
  if (!layer->picture()) return;
  const Vec2 all = layer->picture()->size();
  layer->region({shares.x * all.x, shares.y * all.y, shares.w * all.x, shares.h * all.y});
  layer->pos(Vec2{shares.x * facing, -shares.y} * (layerSize / 2));
}
