// The wall's list, the newest message at the bottom. Only the messages near the view have nodes, however many there are.
#pragma once

#include <deque>
#include <map>
#include <memory>

#include "teams/chat/MessageItem.h"
#include "ui/lists/CustomScrollNode.h"

class ButtonImage;

class WallNode : public CustomScrollNode {
 public:
  using Item = std::unique_ptr<MessageItemBase>;
  WallNode* init(Ref<Sprite> mask);

  void addItems(std::vector<Item> items);  // replaces all messages; takes them in any order
  void insertMessageItem(Item item);
  void removeMessageItem(double messageId);
  bool removeLastMatchRequest();                                     // the player's own, from the chat; false if there is none
  std::map<BagTypeNew, std::vector<double>> offeredRewards() const;  // the `messageId` of each row
  void removeCollectedRewards();                                     // and those that have lapsed
  void cleanAllItems();                                              // removes their nodes, but keeps the messages
  void scrollToBottom();
  void onTeamMatchItemTap(Fn fn) { teamMatchItemTapCallback_ = std::move(fn); }

  Node* arrowLayer = nullptr;
  bool playAppearSound = true;
  bool held = false;          // by a finger, also while it doesn't scroll because somebody types
  double sentInvitation = 0;  // `messageId` of the player's open one, whose card comes later, or never

 protected:
  void update(float dt) override;

 private:
  struct Entry {
    Item item;
    float top = 0;  // where its node rests in `content`, while it has one
    float bottom = 0;
  };
  Entry& lowest() { return allItems_[stagedBegin_]; }
  Entry& highest() { return allItems_[stagedEnd_ - 1]; }
  bool anyStaged() const { return stagedBegin_ < stagedEnd_; }
  bool nearBottom() const;

  void layOut();
  void addItemToStage(bool below);
  void dropNode(Entry& entry);
  void fitLimits();
  void stageNearView();
  void glideTo(float y);
  void popIn(const MessageItemBase& item, float wait, bool audible);
  void showArrow();
  void hideArrow();

  // WallButtons
  void attachEventsToNodes(const MessageItemBase& item);
  void collectReward(BagTypeNew source, double messageId, ButtonImage* button);

  std::deque<Entry> allItems_;  // the newest first
  size_t stagedBegin_ = 0;      // those in between have nodes
  size_t stagedEnd_ = 0;
  ButtonImage* arrowButton_ = nullptr;
  Fn teamMatchItemTapCallback_;
};
