#include "StoreScrollPanel.h"

#include <algorithm>

#include "core/Delegate.h"
#include "store/catalogue/QXAssetManager.h"
#include "ui/Counters.h"
#include "ui/Make.h"
#include "ui/lists/SlideAxis.h"

namespace {
float tabPitch() { return 45_u; }
}  // namespace

StoreScrollPanel::StoreScrollPanel(std::function<void(const TabInfo&)> choose) {
  add<Sprite>({.anchor = engine::corner::left, .height = 1_h}, "page/store/storeNav.png");
  content_ = add<SlideStrip>(SlideFeel{.over = .1_h, .keep = .9f, .travel = 9, .spring = .75f, .slack = .01_h, .mayTremble = true}, true);
  content_->takes = covers;

  for (const TabInfo& info : storeTabs) {
    if (info.tab == StoreTab::X2 && !delegate()->featureOn("boosts")) continue;
    const Place place{.at = {44_u, -float(entries_.size()) * tabPitch()}, .height = 41_u, .name = sformat("tab %s", info.analytics)};
    auto* button = addButton(content_, place, sformat("page/store/btn-nav-%s.png", info.picture), [choose, &info] { choose(info); });
    entries_.push_back({&info, button, button->holder->add<Badge>({.at = {-21_u, 13_u}}, 17.5_u, "page/store/newItemBadge.png")});
    entries_.back().badge->label->fontSize(10_u);
  }
  dimButtons();

  SlideAxis& axis = content_->axis;
  axis.lo = .4_h;
  axis.hi = axis.lo - 1_h - entries_.back().button->pos().y + 60_u;
  axis.at = axis.hi;

  scrollBar_ = add<Sprite>({.anchor = engine::corner::topLeft, .width = .008_h, .height = .2_h}, "page/store/scroll.png");
  scrollBar_->opacity(100);
  updates(true);
}

void StoreScrollPanel::update(float) {
  const SlideAxis& axis = content_->axis;
  const float share = std::clamp((axis.at - axis.lo) / (axis.hi - axis.lo), 0.f, 1.f);
  scrollBar_->pos({0, .5_h - share * .8_h});
}

void StoreScrollPanel::wheel(float amount) {
  SlideAxis& axis = content_->axis;
  if (!axis.held) axis.pending += amount * tabPitch() / axis.feel.travel;
}

void StoreScrollPanel::dimButtons() {
  for (const Entry& entry : entries_) entry.button->setOpacity(100);
}

void StoreScrollPanel::showCurrent(StoreTab tab) {
  for (const Entry& entry : entries_) {
    if (entry.info->tab != tab) continue;
    entry.button->setOpacity(255);
    if (firstMoveDone_) makeSureButtonIsVisible(*entry.button);
  }
  SlideAxis& axis = content_->axis;
  if (!std::exchange(firstMoveDone_, true)) axis.pending = (axis.lo - axis.hi) * .115f;
}

void StoreScrollPanel::makeSureButtonIsVisible(const ButtonImage& button) {
  SlideAxis& axis = content_->axis;
  const float limit = .5_h - 20.5_u, y = button.pos().y;
  axis.pending = 0;
  axis.at = std::clamp(axis.at, -limit - y, limit - y);
}

void StoreScrollPanel::updateNewItemBadges() {
  for (const Entry& entry : entries_)
    entry.badge->show(entry.info->kind ? int(QXAssetManager::getInstance()->newItems[entry.info->kind].size()) : 0);
}
