// The two tabs of the friends screen, each with its number. The number of requests blinks while there are any and another tab is open.
#pragma once

#include "core/Words.h"

class ButtonImage;

enum class FriendsTab { all, facebook, requests, search };

class FriendCounts : public Node {
 public:
  explicit FriendCounts(std::function<void(FriendsTab)> tapped);
  void select(FriendsTab tab);
  void updateCounts();

 private:
  struct Tab {
    ButtonImage* button = nullptr;
    Label* count = nullptr;
  };
  Tab initFriendTab(int place, const char* name, const char* icon, Fn tap);
  void updateBadge();

  Tab friends_;
  Tab requests_;
  Label* requestBadge;
  FriendsTab selected_ = FriendsTab::all;
  int requestCount = 0;
};

// While the button is pressed, it is larger and moved by `shift`.
void leanWhenPressed(ButtonImage* button, Vec2 shift);
