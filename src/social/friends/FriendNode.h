// One row of the friends list: head or photo, name, presence, and the buttons of its role.
#pragma once

#include <memory>

#include "Friend.h"
#include "core/Words.h"

class ButtonImage;

enum class FriendRole { plain, deletable, request, searchResult };

// An entry of the list. It outlives its row, because rows far out of view are removed.
struct FriendEntry {
  enum class Outcome { open, removed, accepted, rejected, added };
  Friend who;
  Outcome outcome = Outcome::open;
};

// Its origin is the middle of its left edge.
class FriendNode : public Node {
 public:
  static float height() { return .06_w; }
  FriendNode(std::shared_ptr<FriendEntry> entry, FriendRole role);
  void showDelete(bool show, bool animate);
  void fadeNode();  // if it has been answered

 private:
  using Outcome = FriendEntry::Outcome;
  Label* initNormalFriend();
  Label* initFacebookFriend(bool searchLayout);
  Label* addName(float y, float size, Color color);
  void setOnlineStatus(const Label& name);
  void addRowButton();
  void initRequestButtons();
  void initAddUser();
  bool faded() const { return entry_->outcome != Outcome::open || entry_->who.requestSent; }
  Fn action(Outcome outcome);

  std::shared_ptr<FriendEntry> entry_;
  Node* contentNode;
  Rect plate_;
  ButtonImage* deleteButton = nullptr;
  ButtonImage* acceptButton_ = nullptr;
  ButtonImage* rejectButton_ = nullptr;
  ButtonImage* addButton_ = nullptr;
};
