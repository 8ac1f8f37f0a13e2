#pragma once

#include "core/Words.h"

class FriendManager {
 public:
  static FriendManager* getInstance();
  void clearData();
  void requestArrived();
};

class PopupFriendsNew {
 public:
  static PopupFriendsNew* getActivePopup();  // null: not open
  void updateCounts();
};
