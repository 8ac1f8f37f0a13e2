#include "FriendManager.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <optional>

#include "Api.h"
#include "Commands.h"
#include "account/links/Api.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "engine/App.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

constexpr size_t presenceBatch = 100;
constexpr size_t mostRequests = 100;

Stored<std::string> friendCache() { return Stored<std::string>(Of::Account, "FriendManagerCache"); }

Friend createFriendFromJSON(const Json& entry) {
  Friend made{.id = entry.text("id"),
              .username = entry.text("username"),
              .country = entry.text("country"),
              .isFriend = entry.flag("is_friend"),
              .requestSent = entry.flag("req_send"),
              .style = GameManager::createStyleFromJSON(entry.object("type"))};
  if (entry.flag("is_fb_friend")) {
    made.facebookId = entry.text("facebookid");
    made.facebookName = entry.text("facebookname");
    made.isFacebookFriend = !made.facebookId.empty() && !made.facebookName.empty();
  }
  return made;
}

// Nothing unless the reply is ok and has a list, be it an empty one.
std::optional<std::vector<Friend>> friendsIn(const Json& reply) {
  if (reply.text("status") != "ok" || !reply.isArray("result.friends")) return {};
  std::vector<Friend> found;
  std::ranges::transform(reply.array("result.friends"), std::back_inserter(found), createFriendFromJSON);
  std::erase_if(found, [](const Friend& entry) { return entry.id.empty(); });
  return found;
}

void setPresence(Friend& of, int status) {
  enum { idle = 1, busy = 2 };
  of.online = status > 0;
  of.busy = status == busy;
  // Swaps the two numbers, because the list shows idle friends first.
  of.onlineStatus = status;
  if (status == idle) of.onlineStatus = busy;
  if (status == busy) of.onlineStatus = idle;
}

Body friendBody(const std::string& id) { return {{"fid", std::strtoll(id.c_str(), nullptr, 10)}}; }

void sendFriendAction(Changes& changes, int command, const Body& body, const char* event, Fn overLimit = {}) {
  changes.send(command, body, [overLimit, page = Alive::Token(engine::page()->alive)](const Reply& reply) {
    if (reply.error != "limit") return;
    engine::fire(overLimit);
    if (!page || delegate()->pageSwitching) return;
    DialogSimpleAlert::show(tr("Failed"), tr("You reached friend limit, you cannot add any more friends."));
  });
  Bridge::getInstance()->reportGAIEvent("Friends", event, "");
}

}  // namespace

FriendManager* FriendManager::getInstance() {
  static auto* instance = new FriendManager;
  return instance;
}

void FriendManager::init() {
  search_.renew();
  friends.clear();
  friendRequests.clear();
  friendsKnown = false;
  friendCountAdjustment = 0;
  listedRequestCount = 0;
  pendingRequestCount = 0;
  requestCountKnown = false;
  processFriendsJSON(Json::parse(friendCache().get()));
}

// ---- Friends

void FriendManager::getAllFriends(Listed done) {
  fetchFriends([this, done](bool silent) { engine::fire(done, friends, silent); });
}

void FriendManager::getFacebookFriends(Listed done) {
  fetchFriends([this, done](bool silent) {
    std::vector<Friend> facebookFriends;
    std::ranges::copy_if(friends, std::back_inserter(facebookFriends), &Friend::isFacebookFriend);
    engine::fire(done, facebookFriends, silent);
  });
}

void FriendManager::fetchFriends(std::function<void(bool silent)> done) {
  changes_.fetch(account, command::friendList, Body::literal("{}"), [this, done](const Reply& reply) {
    if (reply.silent) return done(true);
    if (processFriendsJSON(reply.whole)) friendCache() = reply.whole.dump();
    updateOnlineFriends(0, [done] { done(false); });
  });
}

bool FriendManager::processFriendsJSON(const Json& reply) {
  constexpr const char* connected = "result.fb_connect";
  if (reply.isBool(connected)) FacebookManager::getInstance()->setFacebookConnected(reply.flag(connected));
  auto listed = friendsIn(reply);
  if (!listed) return false;
  friends = std::move(*listed);
  friendsKnown = true;
  friendCountAdjustment = 0;
  return true;
}

// One batch after the other, because requests with the same command wait for each other anyway.
void FriendManager::updateOnlineFriends(size_t first, Fn done) {
  std::vector<std::string> ids;
  for (size_t i = first; i < std::min(friends.size(), first + presenceBatch); ++i) ids.push_back(friends[i].id);
  const bool last = ids.size() < presenceBatch;
  auto answered = [this, first, last, done](const Reply& reply) {
    for (Friend& entry : friends)
      if (reply.whole.has(entry.id)) setPresence(entry, reply.whole.object(entry.id).number("status"));
    if (!last && !reply.silent) return updateOnlineFriends(first + presenceBatch, done);
    std::ranges::stable_sort(friends, std::greater{}, &Friend::onlineStatus);
    done();
  };
  ask(account, command::presence, {{"uids", ids}}, answered, {.anyStatus = true});
}

int FriendManager::getTotalFriendCount() const { return int(friends.size()) + friendCountAdjustment; }

int FriendManager::getFacebookFriendCount() const { return int(std::ranges::count_if(friends, &Friend::isFacebookFriend)); }

void FriendManager::searchFriend(const std::string& text, Listed done) {
  search_.renew();
  changes_.fetch(search_, command::friendList, {{"username", text}},
                 [done](const Reply& reply) { done(friendsIn(reply.whole).value_or(std::vector<Friend>()), reply.silent); });
}

void FriendManager::addFriend(const std::string& id) {
  sendFriendAction(changes_, command::addFriend, friendBody(id), "Add as Friend");
  requestCountKnown = false;  // this also accepts a request from that player
  std::erase_if(friendRequests, [&](const Friend& entry) { return entry.id == id; });
}

void FriendManager::removeFriend(const std::string& id) {
  sendFriendAction(changes_, command::removeFriend, friendBody(id), "Remove Friend");
  if (auto found = std::ranges::find(friends, id, &Friend::id); found != friends.end()) friends.erase(found);
}

// ---- Requests

void FriendManager::getFriendRequests(Listed done) {
  if (!requestsFetch_.join(account, [this, done](bool silent) { engine::fire(done, friendRequests, silent); })) return;
  changes_.fetch(account, command::friendRequests, Body::literal("{}"), [this](const Reply& reply) {
    if (auto listed = friendsIn(reply.whole)) {
      pendingRequestCount = std::max(0, reply.result.number("count"));
      requestCountKnown = true;
      listedRequestCount = int(listed->size());
      listed->resize(std::min(listed->size(), mostRequests));
      friendRequests = std::move(*listed);
    }
    requestsFetch_.end(reply.silent);
  });
}

void FriendManager::getFriendRequestCount(std::function<void(int)> done) {
  if (requestCountKnown) return done(pendingRequestCount);
  fetchPendingCounts([done](int requests, std::optional<int>) { done(requests); });
}

void FriendManager::fetchPendingCounts(std::function<void(int requests, std::optional<int> announcement)> done) {
  changes_.fetch(account, command::friendRequestCount, {}, [this, done](const Reply& reply) {
    if (!reply.ok || !reply.result.has("count")) return;
    pendingRequestCount = std::max(0, reply.result.number("count"));
    requestCountKnown = pendingRequestCount > 0;  // if there are none, the next call asks again
    constexpr const char* newest = "lastAnnouncementId";
    done(pendingRequestCount, reply.result.has(newest) ? std::optional(reply.result.number(newest)) : std::nullopt);
  });
}

void FriendManager::requestArrived() {
  changes_.madeElsewhere();
  requestCountKnown = false;
}

// Forgets the request at once. Otherwise, after a failed fetch, the list would offer it again.
void FriendManager::requestAnswered(const std::string& id) {
  if (pendingRequestCount > 0) --pendingRequestCount;
  std::erase_if(friendRequests, [&](const Friend& entry) { return entry.id == id; });
}

void FriendManager::approveFriendRequest(const std::string& id) {
  const auto overLimit = [this] {  // the request is still open
    friendCountAdjustment = std::max(0, friendCountAdjustment - 1);
    requestCountKnown = false;
    updateFriendCounts();
  };
  sendFriendAction(changes_, command::approveFriend, friendBody(id), "Approve a Request", overLimit);
  ++friendCountAdjustment;
  requestAnswered(id);
}

void FriendManager::approveAllFriendRequests() {
  sendFriendAction(changes_, command::approveFriend, {{"allfriend", true}}, "Approve All Requests");
  friendCountAdjustment += std::exchange(listedRequestCount, 0);
  pendingRequestCount = 0;
  friendRequests.clear();
}

void FriendManager::disapproveFriendRequest(const std::string& id) {
  sendFriendAction(changes_, command::rejectFriend, friendBody(id), "Disapprove a Request");
  requestAnswered(id);
}
