#include "Monkey.h"
#include "Visit.h"
#include "core/Commands.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "match/Bytes.h"
#include "net/SocketTCP.h"
#include "progress/missions/Api.h"
#include "progress/missions/Commands.h"
#include "rooms/hosted/Commands.h"
#include "scenes/home/Api.h"
#include "scenes/home/ModeRow.h"
#include "scenes/hub/Commands.h"
#include "scenes/lobby/Commands.h"
#include "scenes/title/Api.h"
#include "social/friends/Commands.h"
#include "teams/service/Commands.h"
#include "ui/Counters.h"
#include "ui/popups/PopupBase.h"

namespace {

struct Home : Visit {
  ModeRow& row() { return *static_cast<ModeRow*>(find("play") ? find("play")->parent() : find("offline")->parent()); }
  Node* card(std::string_view name) {  // slid into view
    ModeRow& modes = row();
    Node* found = modes.child(name);
    modes.axis.pending = 0;
    modes.axis.at = std::clamp(.5_w - found->pos().x, modes.axis.lo, 0.f);
    step();
    return found;
  }
  void tapCard(std::string_view name) {
    card(name);
    tap(name);
  }
  std::string cards() {
    std::string names;
    for (const Node* each : row().children()) names += each->name() + " ";
    return names;
  }
  std::string badge(std::string_view name) {
    const auto* shown = dynamic_cast<Badge*>(find(name));
    return shown ? shown->label->text() : "";
  }
  void online(int count) {
    server.answerBytes(command::playersOnline, [count](const Json&) { return ByteWriter().i32(count).take(); });
  }
};

}  // namespace

TEST_F(Home, PutsTheUsableModesFirst) {
  EXPECT_EQ(cards(), "play upgrade team missions offline social ");

  d->features["skills"] = d->features["social"] = false;
  open("Modes");
  EXPECT_EQ(cards(), "play team missions offline upgrade ");
  tapCard("upgrade");
  EXPECT_EQ(popups(), 0u);

  d->features.clear();
  tapCard("offline");
  ASSERT_TRUE(comes([&] { return d->offline && d->pageState == pages::Modes && !d->pageSwitching; }));
  EXPECT_EQ(cards(), "offline play upgrade team missions social ");
  EXPECT_FALSE(d->mainSocket->connected());
  for (const char* name : {"team", "missions", "social"}) {
    tapCard(name);
    EXPECT_TRUE(findText("This mode is only available online.")) << name;
    back();
  }
  EXPECT_FALSE(reported("Team Tab"));
  tapCard("play");
  EXPECT_TRUE(arrivesOn(pages::Splash));
}

TEST_F(Home, EachButtonOpensSomethingAlsoAtTheSecondTry) {
  const auto opensTwice = [&](const Fn& press) {
    for (int round = 0; round < 2; ++round) {
      press();
      if (!comes([&] { return popups() > 0 && !find("loading"); })) return false;
      closeAll();
      pass(.5f);
    }
    return true;
  };
  for (const char* name : {"upgrade", "team", "missions", "social"}) EXPECT_TRUE(opensTwice([&] { tapCard(name); })) << name;
  for (const char* name : {"settings", "news", "gold", "fans", "podium"}) EXPECT_TRUE(opensTwice([&] { tap(name); })) << name;
  tap("store");
  EXPECT_TRUE(arrivesOn(pages::Store));
}

TEST(HomeOffline, LeadsAStrangerIntoTheStoreAndAMatchAlsoWithATremblingHand) {
  Play t;
  const auto tapSoon = [&](const std::function<Node*()>& target) {
    ASSERT_TRUE(t.until([&] { return target(); }));
    t.step(60);
    const Vec2 at = target()->toScreen({});
    t.press(at);
    for (int i = 0; i < 50; ++i) {
      t.drag(at + float(i % 2) * Vec2{2, 2});
      t.step();
    }
    t.release();
    t.step();
  };
  tapSoon([&] { return t.find("store"); });
  tapSoon([&] { return t.find("tab Stadium"); });
  EXPECT_TRUE(t.until([&] { return t.find("tab Stadium")->children()[0]->children()[0]->opacity() == 255; })) << "not chosen";
  t.open("Modes");
  tapSoon([&] { return t.find("offline"); });
  tapSoon([&] { return t.findText("Beginner"); });
  tapSoon([&] { return t.find("step 1"); });
  EXPECT_TRUE(t.comes([] { return delegate()->pageState == pages::Game; }));
}

TEST(HomeOffline, TheBoardSpeaksThePlayersLanguage) {
  Play t(nullptr, {.language = "fr"});
  EXPECT_TRUE(t.findText("HORS LIGNE"));
  EXPECT_FALSE(t.findText("OFFLINE"));
}

TEST_F(Home, TheRowRollsInAndALongDragIsNoTap) {
  open("Modes");
  EXPECT_LT(row().pos().x, -.3_h);
  step(180);
  EXPECT_FLOAT_EQ(row().pos().x, 0);

  const auto dragPlayBy = [&](float x) {
    const Vec2 from = card("play")->toScreen({});
    step(20);
    press(from);
    step();
    drag(from + Vec2{x, 0});
    step(3);
    release();
    step(60);
  };
  dragPlayBy(-.08_h);
  EXPECT_EQ(d->pageState, pages::Modes);
  dragPlayBy(-.05_h);
  EXPECT_EQ(d->pageState, pages::Menu);
  EXPECT_TRUE(reported("Season Tab"));
}

TEST_F(Home, CountsWhoIsOnlineWhileItCanBeSeen) {
  online(1250);
  ASSERT_TRUE(sees("1250"));

  auto* cover = new PopupBase;
  cover->popup->fullScreen = true;
  cover->openAndForget();
  pass(.5f);
  const int asked = server.times(command::playersOnline);
  pass(9);
  EXPECT_EQ(server.times(command::playersOnline), asked);

  online(7);
  open("Modes");
  EXPECT_TRUE(findText("1250"));
  ASSERT_TRUE(hears(command::playersOnline, asked + 1));
  pass(.5f);
  playOffline();
  open("Modes");
  EXPECT_EQ(Stored<std::string>("menuLastOnlineCount").get(), "1250");  // neither one digit nor the word for offline
}

TEST_F(Home, ShowsRequestsAndUnreadNews) {
  card("social");
  struct Case {
    const char* result;
    int lastRead;
    const char *social, *news;
  };
  for (const Case& c :
       {Case{R"({"count":150,"lastAnnouncementId":45})", 40, "99", "5"}, Case{R"({"count":"12","lastAnnouncementId":"60"})", 40, "12", "9"},
        Case{R"({"lastAnnouncementId":41})", 40, "12", "9"}, Case{R"({"count":0})", -1, "", ""}}) {
    const int asked = server.times(command::friendRequestCount);
    Stored<int>("prevAnnouncementID") = c.lastRead;
    server.answer(command::friendRequestCount, [c](const Json&) { return sformat(R"({"status":"ok","result":%s})", c.result); });
    ModesScene::updateBadges(true);
    EXPECT_TRUE(hears(command::friendRequestCount, asked + 1));
    pass(.2f);
    EXPECT_TRUE(comes([&] { return badge("socialBadge") == c.social && badge("newsBadge") == c.news; })) << c.result;
  }

  const int asked = server.times(command::friendRequestCount);
  open("Modes");
  pass(.5f);
  EXPECT_EQ(server.times(command::friendRequestCount), asked);
  date(engine::epochSeconds() + 11 * 60);
  open("Modes");
  EXPECT_TRUE(hears(command::friendRequestCount, asked + 1));
}

TEST_F(Home, ItsCardsCountWhatIsDoneAndEarnedThere) {
  using Goal = DailyMissionEventType;
  const auto mission = [](Goal type) { return Body{{"id", type}, {"param1", 1}, {"param2", ""}, {"reward", 100}}; };
  ask(app, command::assignMissions,
      {{"missions", std::vector{mission(Goal::AddFriends), mission(Goal::GetFans), mission(Goal::CompleteBag)}}}, {});
  DailyMissionManager::getInstance()->fetchMissionData(ModesScene::updateMissionsBadge, false);
  ASSERT_TRUE(comes([&] { return badge("missionsBadge").empty(); }));
  card("missions");
  DailyMissionManager::getInstance()->handleEvent(Goal::AddFriends, 1);
  EXPECT_EQ(badge("missionsBadge"), "1");

  card("upgrade");
  for (const auto& [gold, count] : {std::pair{10, "!"}, {100'000, "4"}}) {
    server.player().startWith({.gold = gold});
    GameManager::fetchProfileData();
    EXPECT_TRUE(comes([&, expected = count] { return badge("upgradeBadge") == expected; }, 5)) << gold;
  }
}

TEST_F(Home, ALinkToTheTeamNeverLeavesThePlayerStuck) {
  d->features["team"] = false;
  open("Modes", {{"openTeam", "OK"}});
  EXPECT_EQ(popups(), 0u);

  d->features.clear();
  open("Modes", {{"openTeam", "OK"}});
  ASSERT_GT(popups(), 0u);
  d->features["team"] = false;  // while the backdrop is up
  EXPECT_TRUE(comes([&] { return popups() == 0; }));

  d->features.clear();
  server.mute(command::teamDetail);
  open("Modes", {{"openTeamMatch", "OK"}});
  EXPECT_TRUE(find("loading"));
  ASSERT_TRUE(comes([&] { return !find("loading"); }, 40));
  for (int i = 0; i < 3 && popups() > 0; ++i) back();
  EXPECT_EQ(popups(), 0u);
}

TEST_F(Home, NoticesALineThatHasGone) {
  d->mainSocket->killSocket();
  open("Modes");
  EXPECT_TRUE(sees("Connection Lost"));
}

TEST_F(Home, RoundsWithLateRepliesLeaveNothingBehind) {
  for (int number : {command::profile, command::seasonState, command::playersOnline, command::newsLine, command::liveList})
    server.delay(number, .7f);
  for (int round = 0; round < 4; ++round)
    for (const char* page : {"Menu", "Store", "Modes"}) {
      open(page);
      pass(.2f);
    }
  pass(4);
  EXPECT_EQ(popups(), 0u);
  const size_t before = server.heard.size();
  pass(8);
  EXPECT_LE(server.heard.size() - before, 3u);  // the online count alone
}

TEST_F(Home, OutlivesTheMonkey) { letMonkeyLoose(*this, {.server = &server}); }
