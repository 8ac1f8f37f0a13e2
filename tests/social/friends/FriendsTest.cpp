#include "Monkey.h"
#include "Sounds.h"
#include "account/consent/Api.h"
#include "core/Signals.h"
#include "core/Stored.h"
#include "engine/Files.h"
#include "social/SocialWorld.h"
#include "social/friends/Commands.h"
#include "social/friends/PopupFriendsNew.h"

namespace {

std::vector<Friend> fetchFriends(SocialWorld& t) {
  std::optional<std::vector<Friend>> got;
  FriendManager::getInstance()->getAllFriends([&](const auto& friends, bool) { got = friends; });
  EXPECT_TRUE(t.comes([&] { return got.has_value(); }));
  return got.value_or(std::vector<Friend>());
}

TEST(FriendPlaces, EachSectionOfASearchBeginsOnALineOfItsOwn) {
  using enum FriendHeading;
  const Friend known{.isFriend = true}, stranger{};
  const struct {
    std::vector<Friend> found;
    std::vector<FriendLine> lines;
  } cases[] = {{{}, {}},
               {{known}, {{friends}, {none, 0, 1}}},
               {{stranger, known, stranger}, {{searchResult}, {none, 0, 2}, {none, 2, 1}}},
               {{known, stranger, stranger}, {{friends}, {none, 0, 1}, {otherPlayers}, {none, 1, 2}}}};
  for (const auto& [found, lines] : cases) EXPECT_TRUE(placeSearchResults(found) == lines) << found.size();
}

TEST(Friends, ThoseWhoCanPlayComeFirstHoweverManyBatchesItTakes) {
  SocialWorld t("bob");
  for (int i = 0; i < 250; ++i) {
    auto& other = t.server.player("p" + to_string(i));
    other.resident = true;
    other.presence = i == 240 ? standin::Presence::Online : i == 120 ? standin::Presence::Busy : standin::Presence::Away;
    t.server.player("bob").friends.insert(other.id);
  }
  const int before = t.server.times(command::presence);
  const auto friends = fetchFriends(t);
  ASSERT_EQ(friends.size(), 250u);
  EXPECT_EQ(t.server.times(command::presence) - before, 3);
  EXPECT_TRUE(friends[0].username == "p240" && friends[0].online && !friends[0].busy);
  EXPECT_TRUE(friends[1].username == "p120" && friends[1].busy);
  EXPECT_TRUE(friends[2].username == "p0" && !friends[2].online);
}

TEST(Friends, TheStoredListOutlastsBadRepliesButNotTheAccount) {
  SocialWorld t;
  auto* manager = FriendManager::getInstance();
  const size_t count = fetchFriends(t).size();
  ASSERT_GT(count, 0u);
  for (const char* bad : {R"({"status":"error"})", R"({"status":"ok","result":{"friends":7}})", "{"}) {
    t.server.answer(command::friendList, [bad](const Json&) { return bad; });
    EXPECT_EQ(fetchFriends(t).size(), count) << bad;
    manager->init();
    EXPECT_EQ(manager->getTotalFriendCount(), int(count)) << bad;
  }
  endAccount();
  manager->init();
  EXPECT_EQ(manager->getTotalFriendCount(), 0);
}

TEST(Friends, TwoPeopleFindEachOtherAndPartAgain) {
  SocialWorld t("bob");
  auto& ada = t.server.as("ada");
  FriendManager::openFriendPopup();
  ASSERT_TRUE(t.sees("You don't have any friends"));
  t.tap("searchTab");
  t.step(20);
  t.type("ad");
  t.tap("search");
  EXPECT_EQ(timesPlayed(t, "wrong.wav"), 1);
  t.tap(t.find("search")->parent()->toScreen({}));
  t.step(20);
  t.type("a");
  t.tap("search");
  t.tap("add");
  t.tap("Yes");
  ASSERT_TRUE(t.comes([&] { return ada.times(command::friendRequested) == 1; }));
  EXPECT_FALSE(t.find("add"));

  t.tap("searchTab");  // found again, she isn't offered a second time, nor on her profile
  t.step(20);
  t.type("ada");
  t.tap("search");
  t.tap("add");
  EXPECT_EQ(t.popups(), 1u);
  t.tap("friend ada");
  t.tap("addFriend");
  EXPECT_EQ(t.popups(), 2u);
  t.tap("close");
  EXPECT_EQ(t.server.times(command::addFriend), 1);

  ASSERT_TRUE(ada.ask(command::approveFriend, {{"fid", t.server.player("bob").id}}).ok);
  t.tap("friendsTab");
  ASSERT_TRUE(t.comes([&] { return t.find("friend ada") && t.find("online"); }));
  t.tap("trash");
  t.tap("trash");
  EXPECT_FALSE(t.find("delete"));
  t.tap("trash");
  t.tap("delete");
  t.tap("Yes");
  EXPECT_TRUE(t.comes([&] { return t.server.player("bob").friends.empty(); }));
  EXPECT_EQ(FriendManager::getInstance()->getTotalFriendCount(), 0);
}

TEST(Friends, AMatchStartsFromAFriendsProfileAndNobodyDisturbsIt) {
  SocialWorld t;
  auto& bob = t.server.as("bob");
  t.server.player("ada").friends = {t.server.player("bob").id, t.server.player("eve").id};
  for (const char* name : {"bob", "eve"}) t.server.player(name).friends = {t.server.player("ada").id};
  FriendManager::openFriendPopup();
  t.tap("bob");
  t.tap("Play Match");
  t.tap("Request Match");
  ASSERT_TRUE(t.comes([&] { return bob.times(command::matchRequested) == 1; }));
  ASSERT_TRUE(bob.ask(command::acceptMatchRequest, {{"userid", t.idOf("ada")}}).ok);
  ASSERT_TRUE(t.comes([] { return delegate()->pageState == pages::Game && !delegate()->pageSwitching; }));

  const Body fromEve{{"userid", t.idOf("eve")}, {"username", "eve"}};
  t.server.world.push(t.server.player("ada"), command::matchRequested, standin::plain(fromEve));
  EXPECT_TRUE(t.hears(command::declineMatchRequest));
  const Body notice{{"action", command::matchRequested}, {"data", fromEve}};
  platform::activity().raise("pushNotificationReceived", Body{{"aps", Body{{"data", notice.text()}}}}.text(), false);
  t.step(30);
  EXPECT_FALSE(t.findText("eve wants to play"));
  t.open("Modes");
  EXPECT_TRUE(t.sees("eve wants to play"));
}

TEST(Friends, AnAnsweredRequestStaysAnsweredWhenItsRowIsMadeAgain) {
  SocialWorld t("bob");
  const int bob = t.server.player("bob").id;
  for (const auto* resident : t.server.world.residents()) t.server.as(resident->name).ask(command::addFriend, {{"fid", bob}});
  t.pass(.5f);
  t.closeAll();
  FriendManager::openFriendPopup();
  ASSERT_TRUE(t.comes([&] { return t.find("requestBadge"); }));
  t.tap("requestsTab");
  EXPECT_FALSE(t.find("requestBadge"));
  ASSERT_TRUE(t.sees("Emre07"));
  t.step(60);
  auto button = [&](const char* name) { return t.find("friend Emre07")->children().front()->child(name); };
  t.tap(button("accept"));
  ASSERT_TRUE(t.comes([&] { return t.server.player("bob").friends.size() == 1; }));
  EXPECT_EQ(FriendManager::getInstance()->pendingRequests(), 59);
  EXPECT_EQ(FriendManager::getInstance()->getTotalFriendCount(), 1);

  const engine::Weak<Node> firstRow(t.find("friend Emre07"));
  ASSERT_TRUE(t.scrollTo("TheLongestName16", .4_h));
  EXPECT_FALSE(firstRow);
  t.step(120);
  const Vec2 place = t.findText("TheLongestName16")->toScreen({});
  t.server.as("ada").ask(command::addFriend, {{"fid", bob}});
  t.dismiss("ada wants to be your friend");
  t.pass(.5f);
  const Node* sameRow = t.findText("TheLongestName16");
  EXPECT_TRUE(sameRow && sameRow->toScreen({}) == place) << "the list stays where it was";
  ASSERT_TRUE(t.scrollTo("Friend Requests", -.3_h));
  t.step(120);
  EXPECT_FALSE(button("reject")->visible());
  t.tap(button("accept"));
  t.pass(.5f);
  EXPECT_EQ(t.server.times(command::approveFriend), 1);

  t.server.refuse(command::friendRequests);
  t.tap("friendsTab");
  t.tap("requestsTab");
  ASSERT_TRUE(t.sees("Friend Requests"));
  EXPECT_FALSE(t.find("friend Emre07"));
}

TEST(Friends, ARequestThatArrivesIsCountedAtOnce) {
  SocialWorld t("bob");
  const Body toBob{{"fid", t.server.player("bob").id}};
  FriendManager::openFriendPopup();
  ASSERT_TRUE(t.comes([&] { return t.label("requestBadge") == "1"; }));
  for (const auto& [name, count] : {std::pair{"ada", "2"}, {"eve", "3"}}) {
    t.server.as(name).ask(command::addFriend, toBob);
    t.dismiss("wants to be your friend");
    EXPECT_TRUE(t.comes([&, shown = count] { return t.label("requestBadge") == shown; })) << name;
  }
}

TEST(Friends, ARequestThatArrivesAtTheEmptyListIsListed) {
  SocialWorld t("cem");
  FriendManager::openFriendPopup(true);
  ASSERT_TRUE(t.sees("You have no friend requests"));
  ASSERT_TRUE(t.server.as("bob").ask(command::addFriend, {{"fid", t.server.player("cem").id}}).ok);
  t.dismiss("bob wants to be your friend");
  EXPECT_TRUE(t.comes([&] { return t.find("friend bob"); }, 10));
  EXPECT_FALSE(t.findText("You have no friend requests"));
}

TEST(Friends, ARequestThatArrivesJoinsTheOpenListAndNobodyIsOfferedTwice) {
  SocialWorld t("bob");
  const Body toBob{{"fid", t.server.player("bob").id}};
  FriendManager::openFriendPopup(true);
  ASSERT_TRUE(t.sees("accept"));
  for (const int late : {command::friendRequests, command::approveFriend}) t.server.delay(late, 2);
  t.server.as("ada").ask(command::addFriend, toBob);
  t.dismiss("ada wants to be your friend");
  t.tap("accept");  // the older request, which the list under way still has
  ASSERT_TRUE(t.sees("friend ada"));
  EXPECT_EQ(t.find("friend ada")->toScreen({}).y, t.find("friend kaptanZeynep")->toScreen({}).y) << "nobody stands between the two";
  EXPECT_EQ(FriendManager::getInstance()->pendingRequests(), 1);

  t.tap("reject");
  t.server.as("ada").ask(command::addFriend, toBob);
  t.dismiss("ada wants to be your friend");
  EXPECT_TRUE(t.sees("accept")) << "she asks anew";
}

TEST(Friends, WhoAsksWhileTheListIsFetchedForAnotherIsListedToo) {
  SocialWorld t("bob");
  FriendManager::openFriendPopup(true);
  ASSERT_TRUE(t.sees("accept"));
  t.server.delay(command::friendRequests, 2);
  for (const char* name : {"ada", "eve"}) {
    t.server.as(name).ask(command::addFriend, {{"fid", t.server.player("bob").id}});
    t.dismiss("wants to be your friend");
  }
  EXPECT_TRUE(t.sees("friend ada"));
  EXPECT_TRUE(t.comes([&] { return t.find("friend eve"); }, 10));
}

TEST(Friends, WhoIsBefriendedFromHisProfileIsAskedNothingInTheListBeneath) {
  SocialWorld t("bob");
  const auto befriend = [&](const char* name) {
    t.tap(std::string("friend ") + name);
    t.tap("addFriend");
    t.tap("Yes");
    t.pass(.5f);
    t.tap("close");
    t.pass(.5f);
  };
  FriendManager::openFriendPopup(true);
  befriend("kaptanZeynep");
  ASSERT_EQ(t.server.player("bob").friends.size(), 1u);
  EXPECT_FALSE(t.find("reject"));
  t.tap(t.find("accept"));
  EXPECT_TRUE(t.findText("0")) << "requests";

  t.tap("searchTab");
  t.step(20);
  t.type("ada");
  t.tap("search");
  befriend("ada");
  EXPECT_FALSE(t.find("add"));
  EXPECT_EQ(t.server.times(command::approveFriend), 0);
}

TEST(Friends, ARequestThatArrivesTakesNothingFromUnderTheFinger) {
  SocialWorld t("bob");
  FriendManager::openFriendPopup(true);
  ASSERT_TRUE(t.sees("accept"));
  t.server.delay(command::friendRequests, 2);
  t.server.as("ada").ask(command::addFriend, {{"fid", t.server.player("bob").id}});
  t.dismiss("ada wants to be your friend");
  t.step(30);
  t.press(t.find("accept"));
  t.pass(4);
  EXPECT_FALSE(t.find("friend ada"));
  t.release();
  EXPECT_TRUE(t.comes([&] { return t.server.player("bob").friends.size() == 1; }));
  EXPECT_TRUE(t.sees("friend ada"));
}

TEST(Friends, WhatSetOutBeforeAnAnswerBringsNobodyBack) {
  SocialWorld t("bob");
  auto* manager = FriendManager::getInstance();
  standin::Player& bob = t.server.player("bob");
  for (const char* name : {"ada", "eve"}) bob.friends.insert(t.server.player(name).id);
  ASSERT_EQ(fetchFriends(t).size(), 2u);
  t.server.delay(command::friendList, 3);
  manager->getAllFriends({});  // its answer comes when the next list is under way
  t.pass(.5f);
  t.server.delay(command::removeFriend, 1);
  for (const char* name : {"ada", "eve"}) manager->removeFriend(t.idOf(name));
  EXPECT_EQ(fetchFriends(t).size(), 0u) << "the second removal waits for the first";

  t.server.as("ada").ask(command::addFriend, {{"fid", bob.id}});
  t.dismiss("ada wants to be your friend");
  for (const int late : {command::friendRequests, command::friendRequestCount}) t.server.delay(late, 2);
  std::vector<std::string> asking;
  int count = -1;
  manager->getFriendRequests([&](const auto& waiting, bool) {
    for (const Friend& who : waiting) asking.push_back(who.username);
  });
  manager->fetchPendingCounts([&](int requests, auto) { count = requests; });
  t.pass(.5f);
  manager->approveFriendRequest(t.idOf("ada"));
  ASSERT_TRUE(t.comes([&] { return count >= 0 && !asking.empty(); }));
  EXPECT_EQ(asking, std::vector<std::string>{"kaptanZeynep"});
  EXPECT_EQ(count, 1);
}

TEST(Friends, AYesThatTheTitleCutsOffIsAskedForAgain) {
  SocialWorld t("bob");
  t.server.mute(command::approveFriend);
  FriendManager::openFriendPopup(true);
  t.tap("accept");
  ASSERT_TRUE(t.hears(command::approveFriend));
  ASSERT_TRUE(t.headHome(&t.server, "bob"));
  t.closeAll();
  FriendManager::openFriendPopup(true);
  EXPECT_TRUE(t.sees("accept"));
}

TEST(Friends, SilenceIsNoNone) {
  SocialWorld t("bob");
  for (const int silent : {command::friendRequests, command::friendList}) t.server.mute(silent);
  FriendManager::openFriendPopup(true);
  EXPECT_TRUE(t.sees("Connection Error"));
  t.tap("friendsTab");
  EXPECT_TRUE(t.sees("Connection Error"));
  t.tap("searchTab");
  t.step(20);
  t.type("kop");
  t.tap("search");
  EXPECT_TRUE(t.sees("Connection Error"));
  for (const char* none : {"You have no friend requests", "You don't have any friends", "No Results"}) EXPECT_FALSE(t.findText(none));
}

TEST(Friends, NobodyIsToldThatHeHasNoneBeforeTheyAreCounted) {
  SocialWorld t("bob");
  FriendManager::openFriendPopup(true);
  ASSERT_TRUE(t.sees("Friend Requests"));
  EXPECT_TRUE(t.findText("-"));
  EXPECT_FALSE(t.findText("0"));
  t.tap("friendsTab");
  ASSERT_TRUE(t.sees("You don't have any friends"));
  EXPECT_TRUE(t.findText("0"));
}

TEST(Friends, TwoRequestsThatCrossLeaveNone) {
  SocialWorld t("cem");
  ASSERT_TRUE(t.server.as("bob").ask(command::addFriend, {{"fid", t.server.player("cem").id}}).ok);
  t.dismiss("bob wants to be your friend");
  FriendManager::openFriendPopup();
  ASSERT_TRUE(t.comes([&] { return t.find("requestBadge"); }));
  t.tap("searchTab");
  t.step(20);
  t.type("bob");
  t.tap("search");
  t.tap("add");
  t.tap("Yes");
  ASSERT_TRUE(t.comes([&] { return !t.server.player("cem").friends.empty(); }));
  EXPECT_TRUE(t.comes([] { return FriendManager::getInstance()->pendingRequests() == 0; }, 10));
  EXPECT_FALSE(t.find("requestBadge"));
}

TEST(Friends, OnlyTheTabThatIsShownIsFilled) {
  SocialWorld t;
  t.server.delay(command::friendList, 3);
  FriendManager::openFriendPopup();
  t.tap("requestsTab");
  ASSERT_TRUE(t.sees("Friend Requests"));
  t.pass(4);
  EXPECT_TRUE(t.findText("Friend Requests"));
  EXPECT_FALSE(t.find("spinner"));
}

TEST(Friends, ASearchThatFailedCanBeSentAgain) {
  SocialWorld t;
  FriendManager::openFriendPopup();
  t.tap("searchTab");
  t.step(20);
  t.type("kop");
  t.server.refuse(command::friendList);
  t.tap("search");
  ASSERT_TRUE(t.sees("No Results"));
  t.server.answer(command::friendList, {});
  t.tap("search");
  ASSERT_TRUE(t.sees("Other Players"));
  EXPECT_FALSE(t.findText("No Results"));
  const int sent = t.server.times(command::friendList);
  t.tap("search");
  t.pass(.3f);
  EXPECT_EQ(t.server.times(command::friendList), sent);
}

TEST(Friends, WhoTypesTheNextNameWhileASearchIsUnderWayTypesOn) {
  SocialWorld t;
  FriendManager::openFriendPopup();
  t.tap("searchTab");
  t.step(20);
  t.type("kop");
  t.server.delay(command::friendList, 2);
  t.tap("search");
  t.tap("kop");
  t.type("e");
  ASSERT_FALSE(t.findText("Other Players"));
  ASSERT_TRUE(t.sees("Other Players"));
  t.type("k");
  EXPECT_TRUE(t.sees("kopek"));
}

TEST(Friends, TheLimitIsSaid) {
  SocialWorld t;
  t.server.refuse(command::addFriend, "limit");
  FriendManager::getInstance()->addFriend(R"(12,"more":1)");
  EXPECT_TRUE(t.sees("friend limit"));
  EXPECT_EQ(t.server.latest(command::addFriend).dump(), R"({"fid":12})");
  t.tap("Okay");

  t.server.delay(command::addFriend, 2);
  FriendManager::getInstance()->addFriend("13");
  launchMatch({});
  ASSERT_TRUE(t.arrivesOn(pages::Game));
  t.pass(3);
  EXPECT_FALSE(t.findText("friend limit")) << "over the match";
}

TEST(Friends, WhomTheLimitKeepsOutGoesOnWaiting) {
  SocialWorld t("bob");
  t.server.refuse(command::approveFriend, "limit");
  FriendManager::openFriendPopup(true);
  t.tap("accept");
  ASSERT_TRUE(t.sees("friend limit"));
  EXPECT_TRUE(t.comes([] { return FriendManager::getInstance()->pendingRequests() == 1; }));
  EXPECT_EQ(FriendManager::getInstance()->getTotalFriendCount(), 0);
}

TEST(Friends, TheScreenNeedsItsFeatureAndConsent) {
  SocialWorld t;
  delegate()->features["social"] = false;
  EXPECT_FALSE(FriendManager::openFriendPopup());
  EXPECT_EQ(t.popups(), 0u);
  delegate()->features["social"] = true;
  UserConsentManager::getInstance()->setPermissionState(false);
  EXPECT_FALSE(FriendManager::openFriendPopup());
  EXPECT_FALSE(PopupFriendsNew::getActivePopup());
  EXPECT_EQ(t.popups(), 1u);
}

TEST(Friends, TheFacebookTabAsksToConnectAndThenListsOnlyThoseFriends) {
  SocialWorld t;
  FriendManager::openFriendPopup(true);
  PopupFriendsNew::getActivePopup()->showTab(FriendsTab::facebook);
  ASSERT_TRUE(t.sees("Connect Your Facebook"));
  t.server.answer(command::friendList, [](const Json&) {
    return R"({"status":"ok","result":{"fb_connect":true,"friends":[
      {"id":"1","username":"both","is_fb_friend":true,"facebookid":"../x","facebookname":"Bo Th"},
      {"id":"2","username":"nameless","is_fb_friend":true,"facebookid":"7"}]}})";
  });
  fetchFriends(t);
  PopupFriendsNew::getActivePopup()->showTab(FriendsTab::facebook);
  EXPECT_TRUE(t.sees("Bo Th"));
  t.step(30);
  EXPECT_FALSE(t.findText("nameless"));
}

TEST(Friends, AFacebookLoginBringsTheFriendsWithTheirPhotos) {
  SocialWorld t("ada", {.size = {854, 480}});
  platform::activity().answer("connectToFacebook", [](const platform::Call&) {
    platform::activity().raise("connectedToFacebook", true, "token7", "17", "Ada L", "");
    return platform::Value{};
  });
  t.web = [](const std::string& url) {
    const bool known = url.find("/71/") != std::string::npos;
    return engine::HttpReply{true, known ? 200 : 404, engine::readFile("popup/fortuneWheel/iconStadium.png")};
  };
  FriendManager::openFriendPopup(true);
  PopupFriendsNew::getActivePopup()->showTab(FriendsTab::facebook);
  ASSERT_TRUE(t.sees("Connect Your Facebook"));
  t.server.answer(command::friendList, [](const Json&) {
    return R"({"status":"ok","result":{"fb_connect":true,"friends":[
      {"id":"1","username":"grace","is_fb_friend":true,"facebookid":"71","facebookname":"Grace Holm"},
      {"id":"2","username":"ida","is_fb_friend":true,"facebookid":"72","facebookname":"Ida Berg"}]}})";
  });
  t.tap("Connect Your Facebook");
  ASSERT_TRUE(t.sees("Grace Holm"));
  ASSERT_TRUE(t.comes([&] { return t.find("photo"); }));
  t.step(60);  // the rows fade in
  Node* photo = t.find("photo");
  const Vec2 middle = photo->toScreen({});
  const Color withPhoto = t.pixel(middle);
  photo->visible(false);
  EXPECT_NE(t.pixel(middle), withPhoto);
}

TEST(Friends, OutliveTheMonkey) {
  SocialWorld t;
  letMonkeyLoose(t, {.server = &t.server, .open = [] { FriendManager::openFriendPopup(); }});
}

}  // namespace
