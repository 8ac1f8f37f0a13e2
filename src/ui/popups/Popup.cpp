#include "Popup.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "PopupBase.h"
#include "PopupManager.h"
#include "core/AudioManager.h"
#include "core/Page.h"

namespace {
// Later popups lie above earlier ones and hear touches before them.
constexpr int firstPopupZ = 1000;
int popupZCounter = 0;
constexpr int firstPriorityBase = -10;
int popupPriorityBase = firstPriorityBase;

struct NodeLevel {
  Node* node;
  int level;
};

// Parents first.
void collectLevels(const Node& parent, std::vector<NodeLevel>& levels) {
  for (Node* child : parent.children()) {
    levels.push_back({child, child->touchLevel()});
    collectLevels(*child, levels);
  }
}

// The newcomer and those that stay above it, from the lowest up, since the stack is always in that order.
std::vector<Popup*> rising(Popup& newcomer) {
  std::vector<Popup*> all{&newcomer};
  std::ranges::copy_if(PopupManager::getInstance()->openStack(), std::back_inserter(all),
                       [&](const Popup* other) { return other->rank() > newcomer.rank() && other->parent() == Page::current()->root(); });
  return all;
}
}  // namespace

Popup::Popup() : wholeLife(Alive::under(engine::page()->alive)) {
  visible(false);
  container = add<Node>({.z = 1});
  content = container->add<Node>();
  // Foremost among equals: the buttons of the popup beneath have the level of this one's shield.
  onTouch({.began = [](const Touch&) { return true; }, .swallow = true, .first = true});
}

Popup::~Popup() {
  PopupManager::getInstance()->popupClosed(this);  // for one that went without being told to
  if (owner_) PopupManager::getInstance()->removePopup(owner_);
  delete owner_;
}

void Popup::onPageChanged() {
  popupZCounter = 0;
  popupPriorityBase = firstPriorityBase;
}

void Popup::open() {
  auto* manager = PopupManager::getInstance();
  if (destroyed_ || (opened && manager->openStack().back() == this)) return;
  const bool raised = std::exchange(opened, true);
  const std::vector<Popup*> all = rising(*this);
  for (Popup* popup : all) manager->popupClosed(popup);
  for (Popup* popup : all) {
    popup->takeLevel();
    manager->popupOpened(popup);
  }
  // Only now that those above are before the newcomer, which would end the presses on them.
  for (Popup* popup : all) popup->comeUp();
  if (raised) return;

  showOverlay();
  content->removeChildren();
  building_ = true;
  if (build_)
    engine::fire(build_, this);
  else if (owner_)
    owner_->build();
  building_ = false;
  if (!opened) return;  // destroyed by its own content
  updates(true);
  springOpen();
  if (std::exchange(closeWhenBuilt_, false)) close();
}

// What lies on top also hears first, and no full-screen one hides it: a loading overlay that was up already must cover
// the dialogs that have come since.
void Popup::comeUp() {
  // Nobody types behind it: a second return key would send the same again. A phone's keyboard would lie over it.
  if (endsTyping || engine::keyboardOnScreen) engine::attachKeyboard(nullptr);
  ++popupZCounter;
  z(firstPopupZ + popupZCounter);
  // Anew even if it is there: a shield that enters ends the presses behind it.
  Page::current()->root()->add(Ref<Popup>(this));
  checkVisible();
}

void Popup::takeLevel() {
  // Always before the popup on top, and never far before it: each opening takes 4 levels and each closing gives 2 back,
  // so that a long match would in time sink to those of its own menus.
  const auto& stack = PopupManager::getInstance()->openStack();
  const int top = stack.empty() ? firstPriorityBase : stack.back()->priority;
  std::vector<NodeLevel> before;
  collectLevels(*content, before);
  const int former = priority;
  popupPriorityBase = std::clamp(popupPriorityBase, top - 2, top) - 4;
  priority = popupPriorityBase;
  touchLevel(priority);
  content->touchLevel(priorityForElements());
  // What has a level of its own does not follow by itself, and would lie behind the shield.
  for (const auto [node, level] : before)
    if (const int now = level + priority - former; node->touchLevel() != now) node->touchLevel(now);
}

void Popup::springOpen() {
  content->stopActions();
  container->stopActions();
  if (!animated) return openingDone();
  container->scale(pageStyle ? 1.35f : 0);
  if (!silent && !pageStyle) AudioManager::getInstance()->playPopupOpenSound();
  container->run(engine::sequence(engine::scaleTo(1, .1f, engine::ease::sineOut), engine::call([this] { openingDone(); })));
}

void Popup::openingDone() {
  openComplete = true;
  const Callback done = openComplete_;
  const PopupBase::Callback told = owner_ ? owner_->openCompleted_ : nullptr;
  if (animated) {  // told once: whoever wants it after a reopening, too, says so again
    openComplete_ = nullptr;
    if (owner_) owner_->openCompleted_ = nullptr;
  }
  engine::fire(told, owner_);
  engine::fire(done, this);
}

void Popup::showOverlay() {
  if (!hasOverlay || pageStyle) return;
  // Reaches below the frame, since the keyboard lifts the page.
  if (!overlay) overlay = add<Box>(Place{.at = {-.5_w, -1.5_h}}, Color{0, 0, 0, 200}, Vec2{1_w, 2_h});
  overlay->visible(true);
}

void Popup::hideOverlay() {
  if (overlay) overlay->visible(false);
}

void Popup::rank(Rank rank) {
  rank_ = rank;
  if (opened) open();
}

void Popup::setHiddenByOwner(bool hidden) {
  hiddenByOwner_ = hidden;
  checkVisible();
}

void Popup::checkVisible() { visible(opened && !hiddenByOwner_ && !PopupManager::getInstance()->hasActiveFullscreenPopup(this)); }

void Popup::update(float dt) {
  checkVisible();
  if (update_)
    engine::fire(update_, this, dt);
  else if (owner_)
    owner_->step(dt);
}

void Popup::leaveStack() {
  PopupManager::getInstance()->popupClosed(this);
  openComplete = opened = hiddenByOwner_ = false;
}

void Popup::shut() {
  leaveStack();
  hideOverlay();
  visible(false);
  updates(false);
  stopActions();
  container->stopActions();
  content->stopActions();
  content->removeChildren();
}

void Popup::close() {
  if (!opened) return;
  if (building_) {
    closeWhenBuilt_ = true;
    return;
  }
  Ref<Popup> stay(this);
  leaveStack();
  popupPriorityBase += 2;
  if (owner_) engine::fire(owner_->willClose_, owner_);
  shut();
  alive.renew();
  if (owner_ && owner_->forgotten) wholeLife.end();
  if (close_)
    engine::fire(close_, this);
  else if (owner_)
    owner_->closed();
  if (!owner_) return;
  engine::fire(owner_->close_, owner_);
  if (owner_->forgotten) destroy();
}

void Popup::destroy() {
  if (std::exchange(destroyed_, true)) return;
  Ref<Popup> stay(this);
  shut();
  engine::fire(destroy_, this);
  if (owner_) {
    PopupManager::getInstance()->removePopup(owner_);
    owner_->hold_ = nullptr;
  }
  wholeLife.end();
  if (parent()) remove();
}
