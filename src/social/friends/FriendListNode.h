// The scrolling middle of the friends screen: one list of entries under its heading, or a search bar with what it found.
#pragma once

#include "FriendNode.h"
#include "FriendPlaces.h"
#include "ui/lists/PagedList.h"

class FriendSearchBar;

class FriendListNode : public PagedList<FriendLine> {
 public:
  explicit FriendListNode(Vec2 view);
  void resetWall();
  void initFriendNodes(const std::vector<Friend>& friends, FriendHeading heading);
  void addRequests(const std::vector<Friend>& waiting);  // adds those not listed yet below the others, once nobody touches the list
  void befriended(const std::string& id);                // on another screen: the list no longer offers to add or accept that player
  void initSearchBar(std::function<void(const std::string&)> search);
  void showSearchResults(const std::vector<Friend>& found);  // the bar stays
  bool empty() const { return entries_.empty(); }

  Fn onInvite;

 private:
  Node* row(Node* in, const FriendLine& line, bool own) override;
  void show(const std::vector<Friend>& friends, std::vector<FriendLine> lines, FriendRole role);
  void addEntry(Node* in, size_t index, bool rightColumn);
  void initHeader(Node* in, FriendHeading heading);
  void showFacebookInvite(Node* in, float height);
  void placeNewRequests();
  void showTrash();
  void update(float dt) override;
  void moveSearchBar();

  std::vector<std::shared_ptr<FriendEntry>> entries_;
  std::vector<engine::Weak<FriendNode>> rows;
  FriendRole listMode = FriendRole::plain;
  bool appearing_ = false;
  bool grown_ = false;  // there are new requests that have no row yet
  bool popHeader = true;
  FriendSearchBar* searchBar_ = nullptr;
};

// The wide blue button.
ButtonImage* addFacebookButton(Node* in, Place place, std::string words, Fn tap);
