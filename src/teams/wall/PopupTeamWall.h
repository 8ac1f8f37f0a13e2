// A team's home: its header, the wall of messages, and the row to write on it.
#pragma once

#include <optional>

#include "WallChat.h"
#include "store/offers/Api.h"
#include "ui/popups/PopupBase.h"

class WallEntryRow;
class WallHeader;

class PopupTeamWall : public OnlyPopup<PopupTeamWall> {
 public:
  void setUp(bool openTeamMatchesOnBuild);
  void startInvitation();
  void removeInvitation() { wallNode_->removeLastMatchRequest(); }
  void showTeamMatchesPopup();

 private:
  void build() override;
  void step(float dt) override;
  void addHeader();
  void addWall();
  void leave();
  bool markRead();
  void showLoading(bool loading);
  void refresh();

  FreeCorners corners_;
  bool openTeamMatchesOnBuild_ = false;
  WallHeader* header_ = nullptr;
  Ref<WallNode> wallNode_;  // a `Ref`, because `leave` needs the player's invitation when the nodes have gone
  WallEntryRow* entryRow_ = nullptr;
  Sprite* loadingSprite_ = nullptr;
  std::optional<WallChat> chat_;
};
