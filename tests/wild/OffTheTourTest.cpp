// Garbles data that the tour in WildTest.cpp doesn't read. Here, too, the sanitizers judge.
#include <gtest/gtest.h>

#include <cstdlib>
#include <list>

#include "core/RobotMatches.h"
#include "game/ending/RobotReportPost.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/online/OnlinePlay.h"
#include "game/page/Commands.h"
#include "game/skills/Api.h"
#include "game/skills/Commands.h"
#include "platform/Activity.h"
#include "social/friends/Commands.h"
#include "social/friends/FriendManager.h"
#include "social/news/NewsActions.h"
#include "social/news/NotificationManager.h"
#include "standin/Garble.h"
#include "store/catalogue/QXAssetManager.h"
#include "store/money/Receipts.h"
#include "teams/wall/WallWorld.h"
#include "tour/route/Tourist.h"
#include "ui/popups/PopupManager.h"

namespace {

using standin::Garbler;
using standin::Garbling;

std::string garbled(const std::string& garbling, const std::string& json) {
  const Garbler garbler(garbling);
  return Garbler::pass(0, {standin::Answer::Text, json}).payload;
}

// Where each garbling takes a run of its own, only WILD=all tries them all.
auto usualOrAll(const std::string& usual) {
  if (!std::getenv("WILD")) return testing::ValuesIn(std::vector{usual});
  std::vector<std::string> all;
  for (const Garbling& garbling : standin::garblings()) all.push_back(garbling.name);
  return testing::ValuesIn(all);
}

std::string nameOfGarbling(const testing::TestParamInfo<std::string>& info) { return info.param; }

struct WildAtHome : testing::Test {
  FakeServer server;
  Play t{&server, {.pictures = false}};

  void closePopups() { PopupManager::getInstance()->closeAllPopups(delegate()->pageState); }
  bool awaitAnswer(int command, int times) {
    const bool heard = t.comes([&] { return server.times(command) >= times; });
    t.step(5);
    return heard;
  }
};

TEST_F(WildAtHome, TheSponsorsRewardComesWithItsButtonOrNotAtAll) {
  server.answer(command::completeEvent, [](const Json&) { return standin::ok({{"rewardType", "varnholt"}, {"rewardValue", 4}}).payload; });
  int asked = 0;
  for (const Garbling& garbling : standin::garblings()) {
    const Garbler garbler(garbling.name, command::completeEvent);
    followNews({.param1 = "VARNHOLT"}, engine::page()->alive);
    ASSERT_TRUE(awaitAnswer(command::completeEvent, ++asked)) << garbling.name;
    EXPECT_TRUE(t.until([&] { return !t.find("loading"); })) << garbling.name;
    const bool shown = t.find("campaign");
    EXPECT_EQ(shown, t.findText("Teşekkürler") != nullptr) << garbling.name;
    closePopups();
  }
  t.missing();  // clears the list, because garbled numbers name pictures that don't exist
}

TEST_F(WildAtHome, DeedsForSkillsAndFriendsEnd) {
  auto& skills = *PlayerSkillManager::getInstance();
  auto& friends = *FriendManager::getInstance();
  const std::pair<int, Fn> deeds[] = {{command::skipSkillLevel, [&] { skills.skipSkillLevelWithDiamond(SkillType::kick); }},
                                      {command::skillVideoWatched, [&] { skills.watchedVideoForSkill(SkillType::kick); }},
                                      {command::removeFriend, [&] { friends.removeFriend("7"); }},
                                      {command::approveFriend, [&] { friends.approveFriendRequest("7"); }},
                                      {command::rejectFriend, [&] { friends.disapproveFriendRequest("7"); }}};
  for (const auto& [command, deed] : deeds) {
    server.answer(command, [](const Json&) { return R"({"status":"ok","error":"None","result":{"gold":5,"diamond":"5"}})"; });
    int asked = 0;
    for (const Garbling& garbling : standin::garblings()) {
      const Garbler garbler(garbling.name, command);
      deed();
      ASSERT_TRUE(awaitAnswer(command, ++asked)) << command << " " << garbling.name;
    }
  }
}

TEST_F(WildAtHome, NotificationsLeaveHimAtHome) {
  for (const Garbling& garbling : standin::garblings())
    for (const int action : {int(command::matchRequested), int(command::addFriend)}) {
      const Body challenger{{"userid", to_string(server.player("bob").id)}, {"username", "bob"}};
      const std::string notice = Body{{"action", action}, {"data", challenger}}.text();
      const std::string oddChallenger = Body{{"action", action}, {"data", Body::literal(garbled(garbling.name, challenger.text()))}}.text();
      const auto wrapped = [](const std::string& data) { return Body{{"aps", Body{{"data", data}}}, {"count", 3}}.text(); };
      for (const std::string& payload :
           {wrapped(oddChallenger), wrapped(garbled(garbling.name, notice)), garbled(garbling.name, wrapped(notice)), garbling.bytes}) {
        platform::activity().raise("openedFromNotification", payload);
        platform::activity().raise("pushNotificationReceived", payload, false);
        platform::activity().raise("pushNotificationTokenReceived", payload, 7);
        t.step(3);
        closePopups();
      }
    }
  EXPECT_TRUE(t.comes([&] { return !t.find("loading"); }, 45));
  EXPECT_EQ(delegate()->pageState, pages::Modes);
}

TEST_F(WildAtHome, SpoiltRobotReportsHoldUpNoSoundOne) {
  const std::string sound = R"({"type":"TimeUp","robotSide":2,"won":1,"score1":3,"score2":0,"leagueid":1,"specialroom":false})";
  server.answer(command::matchResult, [](const Json&) { return standin::refusal("No such match.").payload; });
  for (const Garbling& garbling : standin::garblings()) {
    SCOPED_TRACE(garbling.name);
    robotMatchReports() = garbled(garbling.name, sound) + "\n\n" + garbling.bytes + "\n" + sound.substr(0, 30) + "\n" + sound + "\n";
    RobotReportPost::get().sendAgain();
    ASSERT_TRUE(t.comes([] { return robotMatchReports().get().empty(); }));
    EXPECT_EQ(server.latest(command::matchResult).dump(), sound);
  }
}

// As JSON; "" is none at all.
const std::string wildStamps[] = {"", "null", "[7]", "\"seven\"", "\"nan\"", "0.5", "-1", "1.7e308", "-1.7e308", "9223372036854775808"};

// Sets every member of that name to the stamp.
std::string stamped(const std::string& json, const std::string& key, const std::string& stamp) {
  return standin::rewritten(Json::parse(json),
                            [&](const standin::Member& m) { return m.key == key ? std::optional(stamp) : std::nullopt; });
}

TEST(WildChat, NoStampOfTheLastMessageReadStopsTheCounting) {
  WallWorld t({.pictures = false});
  const auto unread = [&] {
    const auto count = std::make_shared<int>(-1);
    t.chat.getNumberOfNewMessages([count](int n) { *count = n; });
    t.comes([&] { return *count >= 0; });
    return *count;
  };
  Stored<std::string> kept("lastSeenMessageStamp");
  for (const std::string& stamp : wildStamps) {
    SCOPED_TRACE(stamp);
    kept = stamp;
    EXPECT_GE(unread(), 0);
    t.server.answer(command::lastMessageTime,
                    [&](const Json&) { return stamped(R"({"status":"ok","lastMessageTime":1})", "lastMessageTime", stamp); });
    const int asked = t.server.times(command::lastMessageTime);
    t.chat.setLastMessageRead();
    ASSERT_TRUE(t.comes([&] { return t.server.times(command::lastMessageTime) > asked; }));
    t.step(5);
    EXPECT_GE(unread(), 0);
  }

  t.server.answer(command::lastMessageTime, {});
  t.walls.say(t.bob, "Read");
  kept.erase();
  t.chat.setLastMessageRead();
  ASSERT_TRUE(t.comes([&] { return !kept.get().empty(); }));
  t.walls.say(t.bob, "Unread");
  EXPECT_EQ(unread(), 1);
}

TEST(WildChat, MessagesShowWhateverTheirTime) {
  WallWorld t({.pictures = false});
  t.walls.say(t.bob, "Anybody there?");
  for (const std::string& stamp : wildStamps) {
    SCOPED_TRACE(stamp);
    t.server.meddler = [&](int number, const auto& honest) {
      standin::Answer answer = honest();
      if (number != command::fetchWall) return answer;
      answer.payload = stamped(stamped(answer.payload, "time", stamp), "currentTime", stamp == "1.7e308" ? "-1.7e308" : "1.7e308");
      return answer;
    };
    t.teams.openTeamPopup();
    ASSERT_TRUE(t.sees("Anybody there?"));
    PopupManager::getInstance()->closeAllPopups(delegate()->pageState);
    ASSERT_TRUE(t.gone("Anybody there?"));
  }
  t.server.meddler = {};
}

struct WildMatchLine : OnlinePlay, testing::WithParamInterface<std::string> {
  WildMatchLine() : OnlinePlay({.pictures = false}) { server.matches().onLobbyHost = false; }
};

TEST_P(WildMatchLine, TheMatchIsPlayedToItsEnd) {
  const int signals[] = {command::allConnected, command::everyoneReady,   command::opponentLeft,
                         command::rematchAsked, command::rematchDeclined, command::rematchWithdraw};
  const auto pushSignals = [&] {
    for (const int signal : signals) server.push(signal, R"({"status":"ok","result":{"side":1,"name":"bob"}})");
    step(5);
  };
  std::list<Garbler> garblers;
  for (const int command : {int(command::login), int(Session::JoinMatch), command::usePower}) garblers.emplace_back(GetParam(), command);
  for (const int signal : signals) garblers.emplace_back(GetParam(), signal);
  Stored<std::string>("SmileyUseCounts") = "2147483647/-2147483648/99999999999/1e300//x";
  const int logins = server.times(command::login);
  ASSERT_NO_FATAL_FAILURE(playBob());
  ASSERT_GT(server.times(command::login), logins);

  MenuInGameUseItem& powers = *game().stage.useItemMenu;
  powers.setSelected({"freeze"});
  powers.reset();
  ASSERT_TRUE(comes([] { return context().resetFrames == 0 && game().online.live(); }));
  powers.useItem(0);
  UserSettings::getInstance()->setDiamond(5);
  server.push(command::usePower, R"({"item":"freeze","price":150})");
  server.pushBytes(command::usePower, "");
  pushSignals();
  EXPECT_GE(UserSettings::getInstance()->getDiamond(), 5);

  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  pushSignals();
}

INSTANTIATE_TEST_SUITE_P(, WildMatchLine, usualOrAll("mostIds"), nameOfGarbling);

using WildDevice = testing::TestWithParam<std::string>;

TEST_P(WildDevice, WhatWasKeptHarmsNoScreen) {
  const tour::Leg leg{"Kept", {}};
  tour::Tourist t(leg, {.size = {640, 360}, .pictures = false});
  const tour::Stop friends{"Friends", {"social", "friendsTab"}, "searchTab", .5f};
  const tour::Stop store{"Store", {"store"}, "row", .5f};
  t.visit(friends);
  t.visit(store);
  t.goHome();

  const std::string rules = R"({"name":"Mine","spectate":"all","bot":{"difficulty":5,"rule":1,"behaviour":1,"goal":1},"rules":{"time":90,
      "timed":true,"goalLimit":3,"matches":1,"mode":"normal","stadium":1,"gravity":1,"powers":["freeze"],"powerSlots":3,"bombMin":3,
      "bombMax":9,"skillsMode":"custom","skills":[{"move":1,"jump":1,"kick":1,"scale":1}]}})";
  const std::string profile = R"({"username":"Ada","jerseyColor":1,"skills":{"move":1,"jump":1,"kick":1,"scale":1},
      "preferences":{"headid":1,"yakaid":1,"kramponid":1,"sapkaid":1,"gozlukid":1,"kuyrukid":1,"kombinid":1}})";
  const std::pair<const char*, std::string> kept[] = {
      {"FriendManagerCache", Stored<std::string>("FriendManagerCache")},
      {"QXAssetManager_CACHE150x", Stored<std::string>("QXAssetManager_CACHE150x")},
      {"playerRoomSettings", rules},
      {"botMatchSettings", rules},
      {"offline/profile", profile},
      {"IAP_receipts", R"([{"user":"1","product":"pack1","state":1,"signature":"s","signedData":"d"}])"},
      {"IAP_sendDataJSON", R"({"signature":"s","signedData":"d"})"}};
  for (const auto& [key, honest] : kept) {
    ASSERT_TRUE(Json::parse(honest).exists()) << key;
    Stored<std::string>{key} = garbled(GetParam(), honest);
  }

  // Gives no fresh data, so that the stored data stays in use.
  t.server.refuse(command::friendList);
  t.server.answer(command::catalogue, [](const Json&) { return standin::ok().payload; });
  FriendManager::getInstance()->init();
  QXAssetManager::getInstance()->parseFromCache();
  for (const Receipt& receipt : receipts::all()) receipts::drop(receipt);
  t.visit(friends);
  t.visit(store);
  t.visit({"Room settings", {"play", "liveBoard", "Create Room"}, "action", .5f});

  t.goHome();
  t.touch("offline");
  t.waitUntil([] { return delegate()->offline && delegate()->pageState == pages::Modes; }, "offline play");
  t.visit(store);
  t.visit({"Custom match", {"offline", "Custom Match", "action", "Start"}, "ball", 1});
  t.missing();  // clears the list, because garbled numbers name pictures that don't exist
}

INSTANTIATE_TEST_SUITE_P(, WildDevice, usualOrAll("least"), nameOfGarbling);

}  // namespace
