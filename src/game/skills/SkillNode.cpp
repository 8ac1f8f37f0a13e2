#include "SkillNode.h"

#include <algorithm>

#include "SkillWords.h"
#include "core/AudioManager.h"
#include "core/LocalizationManager.h"
#include "core/UserSettings.h"
#include "engine/Particles.h"
#include "ui/Counters.h"
#include "ui/Effects.h"
#include "ui/LightedSprite.h"
#include "ui/Make.h"
#include "ui/lists/Rows.h"

using namespace engine;

namespace {

constexpr Color priceInk{0, 0, 0};
constexpr Color tooDearInk{206, 37, 30};
constexpr const char* goldCoinPicture = "page/purchase/goldParticle.png";

PlayerSkillManager& skillModel() { return *PlayerSkillManager::getInstance(); }

std::string pipPicture(int pip, bool lit) {
  const bool atEnd = pip == 0 || pip == topSkillLevel - 1;
  return sformat("popup/playerSkills/power-%s%s.png", lit ? "yellow" : "default", atEnd ? "-2" : "");
}

void changeIcon(Sprite* icon, Art picture) {
  icon->picture(std::move(picture));
  icon->fitHeight(.04_h);
  icon->visible(true);
}

}  // namespace

SkillNode::SkillNode(SkillType skill, float rowHeight) : skill_(skill), rowHeight_(rowHeight) {
  const float r = rowHeight;
  const Rect splatter = add<Sprite>({.height = r}, "popup/playerSkills/skillbarsplatter.png")->box();
  auto* icon = add<Sprite>({.at = {-.4f * splatter.w, 0}, .height = r}, SkillWords::of(skill).picture);
  upgradeIcon_ =
      add<LightedSprite>({.at = icon->pos() + Vec2{.4f * r, -.5f * r}, .z = 1, .anchor = corner::bottom, .height = .5f * r, .hidden = true},
                         "popup/playerSkills/upgradeIcon.png");
  addBar(icon->pos().x + .7f * icon->box().w);
  addUpgradeButton(.67f * splatter.w);
  addName({splatter.w, splatter.h});  // before the areas, which overlap its arrows, because the button added first gets the tap
  middleArea = addArea({.05f * splatter.w, 0}, {.65f * splatter.w, .7f * r});
  rowArea = addArea({-.1f * splatter.w, .1f * r}, {.8f * splatter.w, 1.1f * r});
  timeHolder_ = add<Node>({.at = {0, .03f * r}});

  updateLevel();
  showGoldPrice();
  if (complete()) reachedMax();
  updatePriceColor(true);
}

void SkillNode::addName(Vec2 splatter) {
  Node* line = add<Node>({.at = {0, .57f * splatter.y}});
  nameLabel_ = addText(line, {}, SkillWords::of(skill_).name + ":", look(.28f * rowHeight_, ink::gold));
  levelLabel_ = addText(line, {}, "", look(.28f * rowHeight_, ink::white, "forcetogrobold"));
  auto arrow = [&](std::string name, int by) {
    return addButton(line, {.height = .34f * rowHeight_, .name = std::move(name)}, "popup/creategame/arrow.png",
                     [this, by] { changeLevel(by); });
  };
  levelDownButton_ = arrow("levelDown", -1);
  levelDownButton_->image->flip(true);
  levelUpButton_ = arrow("levelUp", 1);
}

void SkillNode::layOutName() {
  const float gap = .08f * rowHeight_;
  const float nameWidth = nameLabel_->size().x;
  const float levelWidth = levelLabel_->size().x;
  const float reading = LocalizationManager::getInstance()->arabic ? -1 : 1;
  nameLabel_->pos({-reading * (levelWidth + gap) / 2, 0});
  levelLabel_->pos({reading * (nameWidth + gap) / 2, 0});
  const float beside = (nameWidth + gap + levelWidth) / 2 + .25f * rowHeight_;
  levelDownButton_->pos({-beside, 0});
  levelUpButton_->pos({beside, 0});
}

void SkillNode::addBar(float left) {
  Node* bar = add<Node>({.at = {left, .03f * rowHeight_}});
  for (int i = 0; i < topSkillLevel; ++i) {
    Sprite* pip = bar->add<Sprite>({.anchor = corner::left, .height = .41f * rowHeight_}, pipPicture(i, false));
    pips_[size_t(i)] = pip;
    pip->pos({float(i) * pip->box().w * 1.15f, 0});
  }
  pips_.back()->flip(true);
  const float width = pips_.back()->box().right();
  bar->add<Sprite>({.at = {width / 2, 0}, .z = -1, .width = 1.04f * width, .height = .52f * rowHeight_},
                   "popup/playerSkills/skillbarbg.png");

  upgradeParticles_ = bar->add<Particles>({.scale = .0025f * rowHeight_}, "upgradePower.plist");
  upgradeParticles_->stayPut(true);
  Emitter& sparks = upgradeParticles_->emitter();
  sparks.startColor = sparks.endColor = {255, 153, 0};
  sparks.startColorVar = {13, 26, 26, 255};
  sparks.endColorVar = {26, 26, 26, 255};
}

void SkillNode::addUpgradeButton(float x) {
  upgradeButton = addButton(this, {.at = {x, 0}, .height = .7f * rowHeight_, .name = "upgrade"}, "button/green-long.png", nullptr);
  upgradeButton->pressScale = .93f;
  Node* face = upgradeButton->holder;
  const Vec2 size = upgradeButton->size();
  arrowIcon_ =
      face->add<Sprite>({.at = {-.4f * size.x, size.y / 20}, .anchor = corner::left, .height = .035_h}, "popup/playerSkills/arrow.png");
  priceLabel_ = addText(face, {}, "", look(.4f * size.y, priceInk).shaded({247, 247, 60, 112}, {.0025_h, -.0025_h}));
  currencyIcon_ = face->add<Sprite>({.at = {.4f * size.x, size.y / 20}, .anchor = corner::right});
  lockLayer_ = face->add<Sprite>({.height = size.y, .hidden = true}, "popup/playerSkills/button-layer.png");
  lockLayer_->opacity(120);
  auto* badge = face->add<Badge>({.at = {.48f * size.x, .4f * size.y}}, .35f * rowHeight_);
  badge->show(1);
  badgeHolder_ = badge;
  badgeHolder_->visible(false);
}

ButtonImage* SkillNode::addArea(Vec2 at, Vec2 size) {
  auto* area = addButton(this, {.at = at, .width = size.x, .height = size.y}, "nothing.png", nullptr);
  area->noTapSound = true;
  return area;
}

void SkillNode::updateLevel() {
  const int level = skillModel().getSkillLevel(skill_);
  shownMaxLevel_ = skillModel().getSkillMaxLevel(skill_);
  levelLabel_->text(to_string(level));
  layOutName();
  for (int i = 0; i < topSkillLevel; ++i) {
    pips_[size_t(i)]->picture(pipPicture(i, i < shownMaxLevel_));
    pips_[size_t(i)]->opacity(i >= level && i < shownMaxLevel_ ? 90 : 255);
  }
  levelDownButton_->visible(level > 1);
  levelUpButton_->visible(level < shownMaxLevel_);
}

bool SkillNode::isOutOfDate() const {
  return ownUpgrade() != skillModel().isSkillBeingUpgraded(skill_) || canCollect() != skillModel().isSkillReadyForUpgrade(skill_) ||
         shownMaxLevel_ != skillModel().getSkillMaxLevel(skill_);
}

void SkillNode::changeLevel(int by) {
  const int level = skillModel().getSkillLevel(skill_) + by;
  if (levelRequestPending_ || level < 1 || level > skillModel().getSkillMaxLevel(skill_)) return;
  levelRequestPending_ = true;
  skillModel().setSkillPlayLevel(skill_, level, guard(alive, [this] {
                                   levelRequestPending_ = false;
                                   updateLevel();
                                 }));
}

void SkillNode::tintPips(Color tint) {
  for (Sprite* pip : pips_) pip->tint(tint);
}

void SkillNode::showCaption(std::string words, float x, float widthShare) {
  const Vec2 size = upgradeButton->size();
  priceLabel_->text(std::move(words));
  priceLabel_->maxWidth(widthShare * size.x);
  priceLabel_->pos({x * size.x, size.y / 20});
}

void SkillNode::showGoldPrice() {
  arrowIcon_->visible(true);
  changeIcon(currencyIcon_, goldCoinPicture);
  showCaption(intFormat(skillModel().getSkillUpgradeCostGold(skill_)), 0, .5f);
}

void SkillNode::showSkipPrice() { showCaption(SkillWords::upgradeNow(skill_), -.08f, .68f); }

void SkillNode::updatePriceColor(bool pulse) {
  if (complete()) return;
  upgradeButton->image->stopActions();
  upgradeButton->image->tint({});
  const bool affordable = ownUpgrade() || UserSettings::getInstance()->getGold() >= skillModel().getSkillUpgradeCostGold(skill_);
  const bool allowed = skillModel().isAllowedToUpgrade(skill_);
  recolor(priceLabel_, affordable ? priceInk : tooDearInk);
  const bool waits = state_ == State::greyed || state_ == State::counting;
  if (affordable && allowed && pulse && !waits) fx::glow(upgradeButton->image, 200, .5f);
  if (!ownUpgrade() && !allowed) lockLayer_->visible(true);
}

void SkillNode::updateConfig() {
  if (canSkip()) showSkipPrice();
}

void SkillNode::updateTime() {
  after(alive, .5f, [this] {
    if (!ownUpgrade()) return;
    addTimeLabel();
    sound("bonusRise1.wav");
    fx::jump(timeHolder_);
    updateConfig();
  });
}

void SkillNode::startWaiting(bool upgradingThis, bool justStarted) {
  tintPips({100, 100, 100});
  state_ = upgradingThis ? State::counting : State::greyed;
  lockLayer_->visible(!upgradingThis);
  if (!upgradingThis) return updatePriceColor(true);
  if (justStarted) {
    scale(1.08f);
    run(scaleTo(1, .25f, ease::sineInOut));
    sound("correct.wav");
  }
  upgradeButton->changeTexture("button/yellow-long.png");
  arrowIcon_->visible(false);
  changeIcon(currencyIcon_, "page/purchase/diamond.png");
  upgradeIcon_->opacity(255);
  fx::throb(upgradeIcon_, .9f, 1, 1);
  showSkipPrice();
  updatePriceColor(true);
  if (skillModel().isSkillReadyForUpgrade(skill_)) readyForUpgrade();
  addTimeLabel();
}

void SkillNode::stopWaiting() {
  state_ = State::idle;
  tintPips({});
  lockLayer_->visible(complete());
}

void SkillNode::addTimeLabel() {
  timeHolder_->removeChildren();
  auto* time = addText(timeHolder_, {}, "", look(.4f * upgradeButton->size().y).outlined(1_u, {20, 33, 61}));
  const Deadline end = Deadline::in(skillModel().getRemainingTimeSecondsForSkill(skill_));
  const auto atZero = [this] { askIfReady(); };
  countdown(time, end, 0, atZero, true);
  timeHolder_->add<Sprite>({.at = {.6f * time->size().x, 0}, .anchor = corner::left, .height = .3f * rowHeight_},
                           "popup/playerSkills/time.png");
}

// Asks until the server says that the wait is over, because its clock may be a little behind.
void SkillNode::askIfReady() {
  if (!canSkip()) return;
  skillModel().fetchData(guard(alive, [this] {
    if (!canSkip()) return;
    if (skillModel().isSkillReadyForUpgrade(skill_)) return readyForUpgrade();
    if (skillModel().getRemainingTimeSecondsForSkill(skill_) > 0) return addTimeLabel();
    after(alive, float(pauses_.next()), [this] { askIfReady(); });
  }));
}

void SkillNode::readyForUpgrade() {
  state_ = State::ready;
  currencyIcon_->visible(false);
  arrowIcon_->visible(false);
  showCaption(tr("Ready!"), 0, .8f);
  updatePriceColor(true);
  badgeHolder_->visible(true);
}

void SkillNode::reachedMax() {
  upgradeButton->image->stopActions();
  upgradeButton->disable();
  currencyIcon_->visible(false);
  arrowIcon_->visible(false);
  recolor(priceLabel_, priceInk);
  showCaption(tr("Max."), 0, .6f);
  lockLayer_->visible(true);
}

void SkillNode::animateUpgrade() {
  timeHolder_->removeChildren();
  badgeHolder_->visible(false);
  upgradeButton->image->stopActions();
  upgradeButton->image->tint({});
  run(scaleTo(1.1f, .2f, ease::inOut(2)));
  sound("bonusRise1.wav");
  tintPips({});

  // Not the level in play: the player may have chosen a lower one.
  shownMaxLevel_ = std::clamp(skillModel().getSkillMaxLevel(skill_), 1, topSkillLevel);
  const int newPip = shownMaxLevel_ - 1;  // a copy, because `shownMaxLevel_` may change before it lights up
  auto showLevel = [this] {
    levelLabel_->text(to_string(skillModel().getSkillLevel(skill_)));
    layOutName();
    fx::jump(levelLabel_, 1.5f);
    sound("bonusRise3.wav");
  };
  run(sequence(delay(.75f), call([this, newPip] { lightPip(newPip); }),                       //
               delay(.4f), call(showLevel),                                                   //
               delay(.5f), call([pip = pips_[size_t(newPip)]] { pip->run(blink(2, .5f)); }),  //
               delay(.6f), scaleTo(1, .25f, ease::sineInOut), call([this] { endCelebration(); })));
}

void SkillNode::lightPip(int index) {
  Sprite* pip = pips_[size_t(index)];
  pip->picture(pipPicture(index, true));
  upgradeParticles_->pos(pip->box().center());
  upgradeParticles_->restart();
  sound("chime.wav");
}

void SkillNode::endCelebration() {
  upgradeButton->changeTexture("button/green-long.png");
  sound("sparkle.wav");
  upgradeIcon_->run(sequence(fadeTo(0, .25f), call([this] { upgradeIcon_->visible(false); })));
  state_ = State::idle;
  showGoldPrice();
  if (complete()) reachedMax();
  updatePriceColor(false);
  updateLevel();
}
