#include "FriendListNode.h"

#include <algorithm>

#include "FriendSearchBar.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"

using namespace engine;

namespace {
float barRoom() { return 1.15f * FriendSearchBar::height(); }
}  // namespace

FriendListNode::FriendListNode(Vec2 view) {
  init(clipShape(view.x, view.y), 0, .03_h);
  rowStep = 1.2f * FriendNode::height();
  unfolds = false;
}

void FriendListNode::resetWall() {
  if (searchBar_) std::exchange(searchBar_, nullptr)->remove();
  show({}, {}, FriendRole::plain);
}

void FriendListNode::initFriendNodes(const std::vector<Friend>& friends, FriendHeading heading) {
  show(friends, placeFriends(friends.size(), heading), heading == FriendHeading::requests ? FriendRole::request : FriendRole::plain);
}

void FriendListNode::addRequests(const std::vector<Friend>& waiting) {
  for (const Friend& who : waiting) {
    const auto isListed = [&](const auto& entry) { return entry->who.id == who.id && entry->outcome == FriendEntry::Outcome::open; };
    if (std::ranges::none_of(entries_, isListed)) entries_.push_back(std::make_shared<FriendEntry>(FriendEntry{who}));
  }
  grown_ = true;
}

// Adds the new requests at the end. The others stay where they are, answered or not.
void FriendListNode::placeNewRequests() {
  grown_ = false;
  const float scrolled = content->pos().y;
  open({.rows = placeFriends(entries_.size(), FriendHeading::requests)});
  content->pos({content->pos().x, std::clamp(scrolled, minY, maxY)});
}

void FriendListNode::befriended(const std::string& id) {
  using enum FriendEntry::Outcome;
  for (const auto& entry : entries_)
    if (entry->who.id == id && entry->outcome == open) entry->outcome = listMode == FriendRole::request ? accepted : added;
  for (const auto& node : rows)
    if (node) node->fadeNode();
}

void FriendListNode::initSearchBar(std::function<void(const std::string&)> search) {
  searchBar_ = content->parent()->add<FriendSearchBar>(std::move(search));
  showSearchResults({});
}

void FriendListNode::showSearchResults(const std::vector<Friend>& found) {
  show(found, placeSearchResults(found), FriendRole::searchResult);
}

void FriendListNode::show(const std::vector<Friend>& friends, std::vector<FriendLine> lines, FriendRole role) {
  entries_.clear();
  grown_ = false;
  for (const Friend& who : friends) entries_.push_back(std::make_shared<FriendEntry>(FriendEntry{who}));
  listMode = role;
  scrollingEnabled = !friends.empty();
  topOffset = -.03_h - (searchBar_ ? barRoom() : 0);
  appearing_ = true;
  open({.rows = std::move(lines)});
  appearing_ = false;
  moveSearchBar();
}

void FriendListNode::update(float dt) {
  PagedList::update(dt);
  if (grown_ && !touching) placeNewRequests();
  moveSearchBar();
}

// Scrolls the bar along by hand. It can't be a child of `content`, which is emptied while the player may be typing.
void FriendListNode::moveSearchBar() {
  if (searchBar_) searchBar_->pos(content->pos() + Vec2{0, barRoom() / 2});
}

Node* FriendListNode::row(Node* in, const FriendLine& line, bool) {
  if (line.heading != FriendHeading::none) initHeader(in, line.heading);
  for (size_t column = 0; column < line.count; ++column) addEntry(in, line.first + column, column == 1);
  return in;
}

void FriendListNode::addEntry(Node* in, size_t index, bool rightColumn) {
  auto* node = in->add<FriendNode>({.at = {rightColumn ? .012_w : -.452_w, 0}}, entries_[index], listMode);
  std::erase_if(rows, [](const auto& known) { return !known; });
  rows.emplace_back(node);
  if (!appearing_) return;
  node->scale(Vec2{0, 1});
  node->run(sequence(delay(.032f * float(index)), scaleTo(1, .15f, ease::backOut)));
}

void FriendListNode::initHeader(Node* in, FriendHeading heading) {
  auto* header = in->add<Node>();
  const Rect splatter = header->add<Sprite>({.height = .9f * rowStep}, "popup/friendsNew/splatter.png")->box();
  addText(header, {}, titleOf(heading), look(.5f * splatter.h, {0, 161, 193}).plain().within(.8f * splatter.w));
  if (std::exchange(popHeader, false)) {
    header->scale(Vec2{1, 0});
    header->run(scaleTo(1, .2f));
  }
  if (heading == FriendHeading::facebookFriends) showFacebookInvite(in, .8f * splatter.h);
  if (heading == FriendHeading::allFriends || heading == FriendHeading::facebookFriends)
    addButton(in, {.at = {.408_w, 0}, .height = .67f * splatter.h, .name = "trash"}, "popup/friendsNew/delete.png",
              [this] { showTrash(); });
}

void FriendListNode::showFacebookInvite(Node* in, float height) {
  addFacebookButton(in, {.at = {-.452_w, 0}, .anchor = corner::left, .height = height}, tr("Invite"), [this] {
    fire(onInvite);
  })->pressScale = .92f;
}

void FriendListNode::showTrash() {
  const bool deleting = listMode != FriendRole::deletable;
  listMode = deleting ? FriendRole::deletable : FriendRole::plain;
  for (const auto& node : rows)
    if (node) node->showDelete(deleting, true);
}

ButtonImage* addFacebookButton(Node* in, Place place, std::string words, Fn tap) {
  auto* button = addButton(in, std::move(place), "popup/friendsNew/facebook-button.png", std::move(tap));
  const Rect face = button->image->box();
  addText(button->holder, {.at = face.center() + Vec2{.1f * face.w, .06f * face.h}}, std::move(words),
          look(.42f * face.h).within(.65f * face.w));
  return button;
}
