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
int justHidden = 0;  // opacity of an overlay, until the next frame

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

// The new popup, then those that stay above it because of their rank, the lowest first, as in the stack.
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
  // `first`, because the buttons of the popup beneath have the same touch level as this shield.
  onTouch({.began = [](const Touch&) { return true; }, .swallow = true, .first = true});
}

Popup::~Popup() {
  PopupManager::getInstance()->popupClosed(this);  // in case neither `close` nor `destroy` was called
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
  // Only now that all have their new levels, because a popup that comes up ends the presses on everything behind it.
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

// Puts the popup on top, even if it is open already, because a loading overlay must also cover the dialogs that have opened since.
void Popup::comeUp() {
  // Ends typing behind it, because a second return key would send the same text again, and a phone's keyboard would cover the popup.
  if (endsTyping || engine::keyboardOnScreen) engine::attachKeyboard(nullptr);
  ++popupZCounter;
  z(firstPopupZ + popupZCounter);
  // Adds it again even if it is there already, because its shield ends the presses behind it only when it is added.
  Page::current()->root()->add(Ref<Popup>(this));
  checkVisible();
}

void Popup::takeLevel() {
  // Takes a level before that of the popup on top, but close to it. Each opening takes 4 levels and each closing gives back only 2, so in
  // a long match popups would otherwise reach the level of the match's own menus.
  const auto& stack = PopupManager::getInstance()->openStack();
  const int top = stack.empty() ? firstPriorityBase : stack.back()->priority;
  std::vector<NodeLevel> before;
  collectLevels(*content, before);
  const int former = priority;
  popupPriorityBase = std::clamp(popupPriorityBase, top - 2, top) - 4;
  priority = popupPriorityBase;
  touchLevel(priority);
  content->touchLevel(priorityForElements());
  // Also moves nodes with a level of their own, because they don't follow `content`, and would end up behind the shield.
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
  if (animated) {  // these run only once; set them again for the next opening
    openComplete_ = nullptr;
    if (owner_) owner_->openCompleted_ = nullptr;
  }
  engine::fire(told, owner_);
  engine::fire(done, this);
}

void Popup::showOverlay() {
  if (!hasOverlay || pageStyle) return;
  // Reaches below the frame, since the keyboard lifts the page.
  if (!overlay) overlay = add<Box>(Place{.at = {-.5_w, -1.5_h}}, Color{0, 0, 0, darkness}, Vec2{1_w, 2_h});
  overlay->visible(true);
}

void Popup::hideOverlay() {
  if (!overlay) return;
  if (overlay->shown()) {
    justHidden = std::max(justHidden, overlay->opacity());
    engine::post([] { justHidden = 0; });
  }
  overlay->visible(false);
}

int Popup::darkUntilNow() { return justHidden; }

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
