#include "WallNode.h"

#include <algorithm>

#include "core/Ask.h"
#include "core/AudioManager.h"
#include "engine/Clock.h"
#include "teams/cards/MessageNodeBase.h"
#include "teams/chat/ChatHandler.h"
#include "teams/service/Api.h"

using namespace engine;

namespace {

float messageGap() { return .015_h; }

// In heights of the view, beyond its edges. Nodes are dropped further out than they are built, so that none flickers.
constexpr float builtWithin = 1;
constexpr float droppedBeyond = 1.75f;
constexpr float followedWithin = 1.5f;

float leftOfCard(MessageAlignment alignment, float cardWidth, float wallWidth) {
  const float edge = wallWidth / 2 - .03_h;
  if (alignment == MessageAlignment::own) return edge - cardWidth;
  if (alignment == MessageAlignment::left) return -edge;
  return -cardWidth / 2;
}

bool isOwnInvitation(const MessageItemBase& item) {
  return item.detail.messageType == MessageKind::matchRequest && item.detail.playerInfo.isMe;
}

}  // namespace

WallNode* WallNode::init(Ref<Sprite> mask) {
  CustomScrollNode::init(std::move(mask));
  onTouch({.began = [this](const Touch&) { return held = true; }, .ended = [this](const Touch&) { held = false; }});
  arrowLayer = add<Node>();
  return this;
}

// ---- Messages come and go

void WallNode::addItems(std::vector<Item> items) {
  cleanAllItems();
  allItems_.clear();
  std::ranges::stable_sort(items, std::greater(), [](const Item& item) { return item->detail.sendTimestamp; });
  for (Item& item : items) allItems_.push_back({std::move(item)});
  layOut();
  for (size_t i = 0; i < stagedEnd_; ++i) popIn(*allItems_[i].item, .45f + .095f * float(i), i < 4);
}

void WallNode::insertMessageItem(Item item) {
  const MessageItemBase& added = *item;
  const bool follows = nearBottom() || content->busy();
  allItems_.push_front({std::move(item)});
  ++stagedEnd_;
  ++stagedBegin_;
  if (stagedBegin_ == 1) {  // otherwise it gets its node when the player scrolls down
    addItemToStage(true);
    popIn(added, 0, false);
  }
  if (added.detail.alignment == MessageAlignment::own || isOwnInvitation(added) || (follows && !nearBottom()))
    scrollToBottom();
  else if (follows)
    glideTo(maxY);
}

void WallNode::removeMessageItem(double messageId) {
  if (messageId == sentInvitation) sentInvitation = 0;
  const auto found = std::ranges::find(allItems_, messageId, [](const Entry& entry) { return entry.item->detail.messageId; });
  if (found == allItems_.end()) return;
  const size_t index = size_t(found - allItems_.begin());
  if (found->item->messageNode) {
    const float freed = found->top - found->bottom + messageGap();
    dropNode(*found);
    for (size_t i = index + 1; i < stagedEnd_; ++i) {
      Entry& above = allItems_[i];
      above.top -= freed;
      above.bottom -= freed;
      Node* node = above.item->messageNode;
      node->stopActions();
      node->run(moveTo({node->pos().x, above.top}, .3f));
    }
  }
  allItems_.erase(found);
  const bool wasLaidOut = anyStaged();
  if (index < stagedBegin_) --stagedBegin_;
  if (index < stagedEnd_) --stagedEnd_;
  if (anyStaged())
    fitLimits();
  else if (wasLaidOut)
    layOut();
}

bool WallNode::removeLastMatchRequest() {
  double id = std::exchange(sentInvitation, 0);
  if (id == 0) {
    const auto found = std::ranges::find_if(allItems_, [](const Entry& entry) { return isOwnInvitation(*entry.item); });
    if (found == allItems_.end()) return false;
    id = found->item->detail.messageId;
  }
  after(app, .1f, [id] { TeamManager::getInstance()->getChatHandler()->removeMessage(id); });
  return true;
}

void WallNode::cleanAllItems() {
  for (size_t i = stagedBegin_; i < stagedEnd_; ++i) dropNode(allItems_[i]);
  stagedBegin_ = stagedEnd_ = 0;
  content->stopActions();
  hideArrow();
  reset();
}

// ---- Their nodes

void WallNode::layOut() {
  cleanAllItems();
  fitLimits();
  while (stagedEnd_ < allItems_.size() && minY >= -2 * viewHeight) addItemToStage(false);
  content->pos({0, maxY});
}

void WallNode::addItemToStage(bool below) {
  Entry& entry = allItems_[below ? stagedBegin_ - 1 : stagedEnd_];
  MessageNodeBase* node = entry.item->createMessageItem(content, viewWidth);
  const float width = node->getMaxWidth();
  const float height = node->getMaxHeight();
  if (anyStaged() && below)
    entry.top = lowest().bottom - messageGap();
  else
    entry.top = (anyStaged() ? highest().top : 0) + messageGap() + height;
  entry.bottom = entry.top - height;
  if (below)
    --stagedBegin_;
  else
    ++stagedEnd_;

  node->pos({leftOfCard(entry.item->detail.alignment, width, viewWidth), entry.top});
  attachEventsToNodes(*entry.item);
  fitLimits();
}

void WallNode::dropNode(Entry& entry) { std::exchange(entry.item->messageNode, nullptr)->remove(); }

// Scrolling ends at the messages that have nodes. If more follow, their nodes are built before the view gets there.
void WallNode::fitLimits() {
  const float bottom = anyStaged() ? lowest().bottom - messageGap() : 0;
  const float top = anyStaged() ? highest().top : 0;
  maxY = -viewHeight / 2 + .16_h - bottom;
  minY = std::min(maxY, viewHeight / 2 - .1_h - top);
}

// One node a frame at each end.
void WallNode::stageNearView() {
  const float viewTop = viewHeight / 2 - content->pos().y;
  const float viewBottom = viewTop - viewHeight;
  auto several = [this] { return stagedEnd_ - stagedBegin_ > 1; };
  if (stagedEnd_ < allItems_.size() && highest().top < viewTop + builtWithin * viewHeight)
    addItemToStage(false);
  else if (several() && highest().bottom > viewTop + droppedBeyond * viewHeight)
    dropNode(allItems_[--stagedEnd_]);
  if (stagedBegin_ > 0 && lowest().bottom > viewBottom - builtWithin * viewHeight)
    addItemToStage(true);
  else if (several() && lowest().top < viewBottom - droppedBeyond * viewHeight)
    dropNode(allItems_[stagedBegin_++]);
  fitLimits();
}

void WallNode::popIn(const MessageItemBase& item, float wait, bool audible) {
  const MessageNodeBase& node = *item.messageNode;
  const bool centred = item.detail.alignment == MessageAlignment::centre;
  const bool fromRight = item.detail.alignment == MessageAlignment::own;
  Node* container = node.getContainer();
  container->scale({0, centred ? 0.f : 1.f});
  container->pos({(centred || fromRight ? 1 : -1) * node.getMaxWidth() / 2, -node.getMaxHeight() / 2});
  auto click = [this, audible] {
    if (audible && playAppearSound) sound("but3.wav");
  };
  container->run(sequence(delay(wait), call(click), together(scaleTo(1, .15f, ease::backOut), moveTo({}, .15f, ease::backOut))));
}

// ---- Scrolling

void WallNode::update(float dt) {
  if (!anyStaged()) return;
  CustomScrollNode::update(dt);
  stageNearView();
  const bool farUp = content->pos().y < maxY - viewHeight;
  if (farUp && velocity < 0) showArrow();
  if (!farUp) hideArrow();
}

bool WallNode::nearBottom() const { return stagedBegin_ == 0 && (!anyStaged() || maxY - content->pos().y < followedWithin * viewHeight); }

void WallNode::scrollToBottom() {
  hideArrow();
  if (nearBottom()) return glideTo(maxY + (scrollingEnabled ? .15_h : 0));  // only a list that scrolls springs back
  layOut();
  if (scrollingEnabled) content->pos({0, maxY + .15_h});
}

void WallNode::glideTo(float y) {
  velocity = 0;
  content->stopActions();
  content->run(moveTo({0, y}, .2f, ease::sineOut));
}

void WallNode::showArrow() {
  if (arrowButton_) return;
  const float s = getSceneScale();
  arrowButton_ = addButton(arrowLayer, {.at = {.42f * viewWidth, -.27f * viewHeight + .02_h}, .height = .08_h * s, .name = "toNewest"},
                           "popup/team/green-arrow.png", [this] { scrollToBottom(); });
  arrowButton_->extraHitNode = arrowButton_->add<Node>({.anchor = corner::center});
  arrowButton_->extraHitNode->size(Vec2{.1_h, .11_h} * s);
  arrowButton_->image->opacity(0);
  arrowButton_->image->run(fadeTo(255, .25f));
  arrowButton_->run(forever(sequence(moveBy({0, -.01_h}, .4f, ease::sineIn), moveBy({0, .01_h}, .4f, ease::sineOut))));
}

void WallNode::hideArrow() {
  ButtonImage* arrow = std::exchange(arrowButton_, nullptr);
  if (!arrow) return;
  arrow->disable();
  arrow->image->stopActions();
  arrow->image->run(fadeTo(0, .15f));
  arrow->run(sequence(delay(.15f), removeSelf()));
}
