// The friends screen: all friends, the requests, and a search for players.
#pragma once

#include "FriendCounts.h"
#include "FriendListNode.h"
#include "FriendManager.h"
#include "ui/popups/PopupBase.h"

class PopupFriendsNew : public OnlyPopup<PopupFriendsNew> {
 public:
  void setUp(bool onRequests);
  void showTab(FriendsTab tab);  // the only way to the Facebook tab, which has no button
  void updateCounts() { counts_->updateCounts(); }
  void befriended(const std::string& id) {  // by the button on that player's profile
    list_->befriended(id);
    updateCounts();
  }

 private:
  void build() override;
  void closed() override;
  void initUpperBar(const ButtonImage& closeButton);
  void load(FriendHeading heading, void (FriendManager::*fetch)(FriendManager::Listed), std::string ifEmpty);
  void search(const std::string& text);
  void showFacebookLogin();
  void connectFacebook();
  void checkWarningLabel(size_t count, std::string text);

  FriendsTab currentTab = FriendsTab::all;
  Alive tabLife_ = Alive::under(alive);  // answers for a tab that was left are dropped
  std::string lastSearch;
  FriendCounts* counts_ = nullptr;
  FriendListNode* list_ = nullptr;
  Sprite* spinner_ = nullptr;
  Node* notice_ = nullptr;  // over the list: why it is empty
  std::vector<engine::TextureRef> rowPictures_;
};
