// The player's friends and friend requests as the server last sent them, and every request about them.
#pragma once

#include <optional>
#include <vector>

#include "Friend.h"
#include "core/Ask.h"
#include "core/Changes.h"
#include "core/Words.h"

class PopupBase;

// Guard your callbacks, because the manager outlives every page. Of several searches only the latest calls back. After a failure the
// callback gets the old list, or an empty one after a search; `silent` says that the server didn't answer.
class FriendManager {
 public:
  using Listed = std::function<void(const std::vector<Friend>&, bool silent)>;

  static FriendManager* getInstance();
  static PopupBase* openFriendPopup(bool onRequests = false);  // null: switched off, or it asks for consent first

  void getAllFriends(Listed done);  // sorted: those who can play come first
  void getFacebookFriends(Listed done);
  void getFriendRequests(Listed done);
  void searchFriend(const std::string& text, Listed done);
  void getFriendRequestCount(std::function<void(int)> done);  // calls back at once if the number is known, and never after a failure
  // Always asks the server, and never calls back after a failure. The reply also has the newest announcement's id, if there is one.
  void fetchPendingCounts(std::function<void(int requests, std::optional<int> announcement)> done);
  int pendingRequests() const { return pendingRequestCount; }
  bool knowsFriends() const { return friendsKnown; }  // if not, `getTotalFriendCount` is of no use yet
  int getTotalFriendCount() const;
  int getFacebookFriendCount() const;

  void addFriend(const std::string& id);
  void removeFriend(const std::string& id);
  void approveFriendRequest(const std::string& id);
  void approveAllFriendRequests();
  void disapproveFriendRequest(const std::string& id);

  void requestArrived();
  void init();  // forgets all but the stored list

 private:
  FriendManager() { init(); }
  void fetchFriends(std::function<void(bool silent)> done);
  bool processFriendsJSON(const Json& reply);
  void updateOnlineFriends(size_t first, Fn done);
  void requestAnswered(const std::string& id);

  std::vector<Friend> friends;
  std::vector<Friend> friendRequests;
  Changes changes_;
  bool friendsKnown = false;
  int friendCountAdjustment = 0;  // approved since the list was fetched
  int listedRequestCount = 0;
  int pendingRequestCount = 0;
  bool requestCountKnown = false;
  JoinedFetch<bool> requestsFetch_;
  Alive search_;
};
