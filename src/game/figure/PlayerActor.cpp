#include "PlayerActor.h"

#include <algorithm>

#include "Api.h"
#include "FigureEffects.h"
#include "OutfitFit.h"
#include "PlayerFigure.h"
#include "SpeechBubble.h"
#include "core/Delegate.h"
#include "engine/Random.h"
#include "game/local/Pitch.h"
#include "game/skills/Api.h"
#include "store/catalogue/Api.h"

namespace {

// The plain parts that need no catalogue are numbered from 2 on.
constexpr int firstPlainPart = 2, plainHeads = 24, plainJerseys = 10, plainBoots = 10;

// One of the first ten of its kind in the store.
int randomPart(const std::string& kind, int plainCount) {
  const std::vector<int>& ids = QXAssetManager::getInstance()->randomLookItems[kind];
  if (delegate()->match.tutorialMatch || ids.empty()) return firstPlainPart + engine::roll(plainCount);
  return ids[engine::roll(std::min(10, int(ids.size())))];
}

}  // namespace

PlayerActor::PlayerActor() = default;
PlayerActor::~PlayerActor() = default;

PlayerActor* PlayerActor::init(int index, bool inMatch) {
  body.side = index == 1 ? 2 : 1;
  figure_ = std::make_unique<PlayerFigure>(this, index == 1);
  effects_ = std::make_unique<FigureEffects>(*this, *figure_, inMatch);
  updates(inMatch);
  return this;
}

void PlayerActor::update(float dt) { effects_->heal(dt); }

// ---- Outfit

void PlayerActor::setStyle(const FPlayerStyle& style) {
  if (style.kombin > 0) return setKombin(style.kombin);
  setHead(style.head);
  setYaka(style.yaka);
  setKrampon(style.krampon);
  setSapka(style.sapka);
  setGozluk(style.gozluk);
  setKuyruk(style.kuyruk);
}

FPlayerStyle PlayerActor::getStyle() const { return figure_->worn(); }

void PlayerActor::setHead(int id) {
  figure_->setHead(id);
  figure_->fit();
}

void PlayerActor::setYaka(int id) {
  if (!headOnly) figure_->setJersey(id);
}

void PlayerActor::setKrampon(int id) {
  if (!headOnly) figure_->setBoots(id);
}

void PlayerActor::setSapka(int id) {
  figure_->setHat(id);
  figure_->fit();
}

void PlayerActor::setGozluk(int id) {
  figure_->setGlasses(id);
  figure_->fit();
}

void PlayerActor::setKuyruk(int id) {
  if (!headOnly) figure_->setTail(id);
  onChanged();
}

// All parts of a complete outfit have its id.
void PlayerActor::setKombin(int id) {
  const auto brings = [id](const std::string& kind) { return QXAssetManager::getInstance()->hasEntry(kind, id); };
  setGozluk(id);
  figure_->head->visible(false);
  if (brings("forma")) setYaka(id);
  if (brings("krampon")) setKrampon(id);
  setSapka(brings("sapka") ? id : 0);
  setKuyruk(brings("kuyruk") ? id : 0);
}

void PlayerActor::onChanged() {
  if (std::exchange(QXAssetManager::getInstance()->textureMissing, false)) {
    stop(retry_);
    retry_ = run(engine::sequence(engine::delay(2), engine::call([this] { setStyle(getStyle()); })));
  }
  figure_->fit();
}

void PlayerActor::checkMaskAndHat(bool keepMask) {
  if (!maskTakesNoHat(figure_->worn().gozluk) || figure_->worn().sapka < 1) return;
  if (keepMask)
    setSapka(0);
  else
    setGozluk(noGlasses);
}

void PlayerActor::rand() {
  randHead();
  randYaka();
  randKrampon();
}

void PlayerActor::randHead() { setHead(randomPart("head", plainHeads)); }
void PlayerActor::randYaka() { setYaka(randomPart("forma", plainJerseys)); }
void PlayerActor::randKrampon() { setKrampon(randomPart("krampon", plainBoots)); }

void PlayerActor::enableDarkColor() {
  for (Sprite* part : figure_->parts()) part->tint({100, 100, 100});
}

void PlayerActor::disableDarkColor() {
  for (Sprite* part : figure_->parts()) part->tint({});
}

// ---- Size and place

void PlayerActor::setScale(float k) {
  lift_ = 60 * k;
  scale(k);
  setPosition(place_);
}

void PlayerActor::setPosition(Vec2 p) {
  const Vec2 moved = p - std::exchange(place_, p);
  pos({p.x, p.y + lift_});
  const bool jumped = std::exchange(body.nextPlacementJumps, false);
  if (hasSmiley()) bubble_->follow(moved, jumped);
}

float PlayerActor::playerScale() const {
  return PlayerSkillManager::getInstance()->getScaleFactor(body.side) + (isSizeUp() ? giantGrowth : 0);
}

void PlayerActor::updateScale() { setScale(.4_u * playerScale()); }

// ---- In a match

Node* PlayerActor::headNode() const { return figure_->headNode; }
Sprite* PlayerActor::headSprite() const { return figure_->head; }
Sprite* PlayerActor::bootsSprite() const { return figure_->boots; }

float PlayerActor::getGoalAreaY() const { return crossbarHeight(goalAreaScale_); }

void PlayerActor::resetWarnings() {
  body.areaTime = 0;
  body.warnedTime = 0;
  body.warned = false;
}

void PlayerActor::freeze(float seconds) { effects_->freeze(seconds); }
void PlayerActor::unfreeze() { effects_->unfreeze(); }
bool PlayerActor::isFrozen() const { return effects_->frozen.on; }
void PlayerActor::onKick() { effects_->hitIce(); }
void PlayerActor::playerDamage(bool attackerBig, bool legHit) { effects_->takeHit(attackerBig, legHit); }
void PlayerActor::comaIn() { effects_->comaIn(); }
void PlayerActor::comaOut() { effects_->comaOut(); }
void PlayerActor::resetComa() { effects_->resetComa(); }
bool PlayerActor::isComa() const { return effects_->coma.on; }
bool PlayerActor::headSways() const { return effects_->headSways(); }
void PlayerActor::sizeUp(float seconds) { effects_->sizeUp(seconds); }
void PlayerActor::sizeNormal() { effects_->sizeNormal(); }
bool PlayerActor::isSizeUp() const { return effects_->big.on; }
void PlayerActor::goInvisible(bool ownView, float seconds) { effects_->goInvisible(ownView, seconds); }
void PlayerActor::goVisible() { effects_->goVisible(); }
bool PlayerActor::isInvisible() const { return effects_->invisible.on; }
void PlayerActor::moveReverse(float seconds) { effects_->reversed = {true, seconds}; }
void PlayerActor::moveNormal() { effects_->moveNormal(); }
bool PlayerActor::isMoveReverse() const { return effects_->reversed.on; }
void PlayerActor::normal() { effects_->normal(); }
void PlayerActor::offlineNormalizeStep(float dt) { effects_->countDown(dt); }

// ---- The speech bubble

SpeechBubble& PlayerActor::bubble() {
  if (!bubble_) bubble_ = add<SpeechBubble>({.z = 1, .name = "bubble"}, body);
  return *bubble_;
}

void PlayerActor::setSmiley(int emote) {
  bubble().setEmote(emote);
  typingBubble = false;
}

void PlayerActor::setChatText(const std::string& text) {
  bubble().setText(text);
  typingBubble = false;
}

void PlayerActor::setChatTyping() {
  bubble().setDots();
  typingBubble = true;
}

void PlayerActor::setBubbleIcon(Ref<Node> icon) {
  bubble().setIcon(std::move(icon));
  typingBubble = false;
}

void PlayerActor::showSmiley(bool onLeft, float seconds, bool wobble, bool sound) { bubble().open(onLeft, seconds, wobble, sound); }

void PlayerActor::hideSmiley() {
  if (hasSmiley()) bubble_->shrink();
}

void PlayerActor::closeSmiley() {
  if (hasSmiley()) bubble_->close();
}

bool PlayerActor::hasSmiley() const { return bubble_ && bubble_->visible(); }

// ---- In list rows

Node* addHeadFigure(Node* in, const FPlayerStyle* style, float height, Vec2 at, bool facesLeft, std::string_view userId) {
  constexpr float headAboveOrigin = 6;
  Node* square = in->add<Node>({.at = at, .scale = .01f * height});
  PlayerActor* figure = square->add<PlayerActor>({.at = {0, -headAboveOrigin}})->init(facesLeft, false);
  figure->headOnly = true;
  uint32_t mixed = 0;
  for (unsigned char c : userId) mixed = mixed * 31 + c;
  figure->setStyle(style ? *style : FPlayerStyle{.head = firstPlainPart + int(mixed % plainHeads)});
  figure->animateForFriends();
  return square;
}
