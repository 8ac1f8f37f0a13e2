#include "PopupPlayerSkills.h"

#include <algorithm>
#include <memory>

#include "PopupSkipWaiting.h"
#include "SkillNode.h"
#include "SkillStage.h"
#include "SkillWords.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/GameManager.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "store/money/Api.h"
#include "ui/CurrencyBar.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/Dialogs.h"

using namespace engine;

namespace {

constexpr float refreshSeconds = 10;
constexpr float longestWaitForBalances = 5;

PlayerSkillManager& skillRecords() { return *PlayerSkillManager::getInstance(); }

}  // namespace

void openSkillsPopup(Fn closed) { openPopup<PopupPlayerSkills>(std::move(closed)); }

void refreshSkillsPopup() {
  if (auto* page = PopupPlayerSkills::getActivePopup()) page->updateData();
}

void PopupPlayerSkills::setUp(Fn closed) {
  popup->fullScreen = true;
  popup->pageStyle = true;
  onClose([closed](PopupBase*) { fire(closed); });
}

void PopupPlayerSkills::build() {
  addBackdrop();
  addHeader();
  auto* cross =
      addButton(content(), {.at = {.5_w - 30_u, .5_h - 30_u}, .height = 41_u, .name = "close"}, "button/close.png", [this] { close(); });
  cross->onPressFilter([this](ButtonImage*) { return !busy_; });
  stage_ = content()->add<SkillStage>();
  const float s = getSceneScale();
  rowLayer_ = content()->add<Node>({.at = {-.5_w + (s < 1 ? .345_h : .45_h), 0}, .scale = s});
  showRecords();
  every(alive, refreshSeconds, [this] {
    if (!busy_) updateData();
  });
}

void PopupPlayerSkills::addBackdrop() {
  cover(content()->add<Sprite>({.at = {.5_w, 0}, .anchor = corner::right}, "popup/playerSkills/skillscreenbg.jpg"));
  auto* spot = content()->add<Sprite>({.at = {.5_w + (getSceneScale() < 1 ? .2_h : 0), .07_h}, .anchor = corner::right, .height = 1_h},
                                      "popup/playerSkills/spot.png");
  spot->opacity(200);
  spot->blend(Blend::Add);
}

void PopupPlayerSkills::addHeader() {
  Node* header = content()->add<Node>({.at = {-.5_w, .4_h}, .scale = getSceneScale()});
  const Rect banner = header->add<Sprite>({.anchor = {.2f, .5f}, .width = .95_w}, "popup/team/header.png")->box();
  const float left = .04f * banner.w;
  addText(header, {.at = {left, 0}, .anchor = corner::bottomLeft}, tr("Player Power"),
          look(.25f * banner.h, ink::gold).within(.25f * banner.w));
  addText(header, {.at = {left, 0}, .anchor = corner::topLeft}, tr("You can upgrade your player power here."),
          look(.18f * banner.h, {255, 255, 255, 200}).within(.5f * banner.w));

  auto* diamonds = header->add<CurrencyBar>({.at = {.65f * banner.w, 0}})->setup(28_u, CurrencyBar::Diamond);
  diamonds->button->disable();
  auto* gold =
      header->add<CurrencyBar>({.at = diamonds->pos() + Vec2{diamonds->button->size().x + .03_h, 0}})->setup(28_u, CurrencyBar::Gold);
  GameManager::goldOpensMarket(gold->button);
}

void PopupPlayerSkills::showRecords() {
  rowLayer_->removeChildren();
  for (SkillType skill : allSkills) addRow(skill);
  const auto running =
      std::find_if(allSkills.rbegin(), allSkills.rend(), [](SkillType s) { return skillRecords().isSkillBeingUpgraded(s); });
  if (running == allSkills.rend()) return stage_->rest();
  for (SkillType skill : allSkills) row(skill).startWaiting(skillRecords().isSkillBeingUpgraded(skill), false);
  stage_->train(*running, true);
}

void PopupPlayerSkills::addRow(SkillType skill) {
  auto* line = rowLayer_->add<SkillNode>({.at = {0, .18_h - float(skill) * .185_h}}, skill, .14_h);
  rows_[size_t(skill)] = line;
  line->upgradeButton->onPressFilter(
      [this, line](ButtonImage*) { return !busy_ && (line->canUpgrade() || line->canSkip() || line->canCollect()); });
  line->upgradeButton->onTap([this, skill](ButtonImage*) { upgradeTapped(skill); });
  line->middleArea->onPressFilter([this, line](ButtonImage*) { return !busy_ && line->canSkip(); });
  line->middleArea->onTap([this, skill](ButtonImage*) { offerSkip(skill); });
  line->rowArea->onPressFilter([this, line](ButtonImage*) { return !busy_ && line->canUpgrade(); });
  line->rowArea->onTap([this, skill](ButtonImage*) {
    openPopup<PopupSkipWaiting>(skill, PopupSkipWaiting::Variant::Start, guard(alive, [this, skill] { upgradeTapped(skill); }));
  });
}

void PopupPlayerSkills::updateData() {
  skillRecords().fetchData(guard(alive, [this] {
    if (busy_) return;
    if (std::ranges::any_of(rows_, &SkillNode::isOutOfDate)) return showRecords();
    for (SkillNode* line : rows_) line->updateConfig();
    updatePrices();
  }));
}

void PopupPlayerSkills::updatePrices() {
  for (SkillNode* line : rows_) line->updatePriceColor(true);
}

void PopupPlayerSkills::upgradeTapped(SkillType skill) {
  if (row(skill).canCollect())
    collect(skill);
  else if (row(skill).canSkip())
    offerSkip(skill);
  else
    offerUpgrade(skill);
}

void PopupPlayerSkills::offerUpgrade(SkillType skill) {
  const int reached = skillRecords().getSkillMaxLevel(skill);
  if (!skillRecords().isAllowedToUpgrade(skill)) {
    DialogSimpleAlert::show(tr("Cannot Be Upgraded"),
                            tr("In order to continue upgrading this power, you need to upgrade your other powers to at least level %d.",
                               reached - widestSkillLead));
    return;
  }
  const int price = skillRecords().getSkillUpgradeCostGold(skill);
  if (!payable({price}, "", true)) return;
  const SkillWords words = SkillWords::of(skill);
  confirm({.title = words.upgradeTitle, .message = sformat(words.question, reached + 1), .goldPrice = price},
          guard(alive, [this, skill] { startUpgrade(skill); }), guard(alive, [this] { updatePrices(); }));
}

void PopupPlayerSkills::startUpgrade(SkillType skill) {
  busy_ = true;
  overlay_.emplace();
  skillRecords().startUpgradingProcess(skill, withFreshBalances([this, skill] {
                                         if (skillRecords().isSkillBeingUpgraded(skill))
                                           showStarted(skill);
                                         else
                                           nothingChanged();
                                       }));
}

void PopupPlayerSkills::showStarted(SkillType skill) {
  auto beginWaiting = [this, skill] {
    sound("purchase.wav");
    for (SkillType each : allSkills) row(each).startWaiting(each == skill, true);
    stage_->train(skill, false);
  };
  auto goOn = [this, skill] {
    if (row(skill).canSkip()) offerSkip(skill);
    busy_ = false;
  };
  rowLayer_->run(sequence(delay(.2f), call([this] { overlay_.reset(); }), delay(.5f), call(beginWaiting), delay(1.5f), call(goOn)));
}

void PopupPlayerSkills::offerSkip(SkillType skill) {
  openPopup<PopupSkipWaiting>(skill, PopupSkipWaiting::Variant::Waiting, guard(alive, [this, skill] { skip(skill); }));
}

void PopupPlayerSkills::skip(SkillType skill) {
  if (skillRecords().isSkillReadyForUpgrade(skill)) return collect(skill);  // the wait has ended while the dialog was open
  if (!payable({skillRecords().getSkillSkipCostDiamond(skill), true})) return;
  skillRecords().skipSkillLevelWithDiamond(skill, withFreshBalances(beginFinishing(skill)));
}

void PopupPlayerSkills::collect(SkillType skill) { skillRecords().upgradeSkillLevel(skill, guard(alive, beginFinishing(skill))); }

// Blocks the page's buttons, and returns what to run once the server has answered.
Fn PopupPlayerSkills::beginFinishing(SkillType skill) {
  busy_ = true;
  row(skill).finish();
  return [this, skill, before = skillRecords().getSkillMaxLevel(skill)] {
    if (skillRecords().getSkillMaxLevel(skill) > before)
      showUpgradeAnim(skill);
    else
      nothingChanged();
  };
}

void PopupPlayerSkills::showUpgradeAnim(SkillType skill) {
  row(skill).prepareUpgrade();
  stage_->rest();
  auto goOn = [this, skill] {
    busy_ = false;
    for (SkillType other : allSkills)
      if (other != skill) row(other).stopWaiting();
    updatePrices();
  };
  rowLayer_->run(sequence(delay(.5f), call([this, skill] { row(skill).animateUpgrade(); }),  //
                          delay(2.25f), call([this] { showFireworks(content()); }),          //
                          delay(.75f), call(goOn)));
}

// Returns a function that fetches the balances, even if the page has closed, and then runs `next`, after a time limit at the latest.
Fn PopupPlayerSkills::withFreshBalances(Fn next) {
  return [page = Alive::Token(alive), next] {
    // The balances or the time limit: whichever comes first runs `next` and clears it for the other.
    const auto pending = std::make_shared<Fn>(next);
    const auto once = guard(page, [pending] { fire(std::exchange(*pending, nullptr)); });
    GameManager::fetchProfileData(app, once);
    after(page, longestWaitForBalances, once);
  };
}

void PopupPlayerSkills::nothingChanged() {
  overlay_.reset();
  busy_ = false;
  showRecords();
  DialogSimpleAlert::show(tr("Cannot Be Upgraded"), tr("Please try again later."));
}
