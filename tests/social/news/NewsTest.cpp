#include <dlfcn.h>

#include <cstring>

#include "core/Signals.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "net/Session.h"
#include "platform/TestStore.h"
#include "progress/events/Api.h"
#include "progress/events/Commands.h"
#include "progress/wheel/Api.h"
#include "social/SocialWorld.h"
#include "social/news/Api.h"
#include "social/news/Commands.h"
#include "social/news/NewsRecords.h"
#include "standin/answers/Progress.h"
#include "store/boosters/Api.h"
#include "store/campaigns/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "store/page/Api.h"

namespace {

auto& announcementsOf(SocialWorld& t) { return t.server.world.subject<standin::News>().announcements; }

std::vector<std::string> openedLinks() {
  std::vector<std::string> links;
  for (const auto& call : platform::activity().calls)
    if (call.name == "openURL") links.push_back(std::get<std::string>(call.args[0]));
  return links;
}

std::string matchPush(const std::string& id, const std::string& name) {
  const Body action{{"action", command::matchRequested}, {"data", Body{{"userid", id}, {"username", name}}}};
  return Body{{"aps", Body{{"data", action.text()}}}}.text();
}

TEST(NewsRecords, TakeOnlyPackagedPicturesAndSoundNumbers) {
  SocialWorld t;
  const auto items = readNews(Json::parse(R"({"announcements":[
    {"id":"007","icon":"game/forGoldParticle.png"}, {"icon":"../texture/loading.png"}, {"icon":"/etc/passwd"}, {"icon":"not/there.png"},
    {"type":"poll","pollAnswers":{"answers":["a","b","c","d"],"results":[2000000000,2000000000,-5]}},
    {"type":"poll","pollResult":0,"pollAnswers":{"answers":["a"],"results":[0]}}]})"));
  ASSERT_EQ(items.size(), 6u);
  EXPECT_EQ(items[0].number, 7);
  EXPECT_EQ(items[0].icon, "page/purchase/goldParticle.png");
  for (size_t i : {1, 2, 3}) EXPECT_EQ(items[i].icon, "") << i;
  EXPECT_TRUE(items[4].takesVotes());
  EXPECT_EQ(items[4].percentOf(0), 50);
  EXPECT_EQ(items[4].percentOf(3), 0);
  EXPECT_FALSE(items[5].takesVotes());
  EXPECT_EQ(items[5].percentOf(0), 0);
}

TEST(News, OnlyWhatWasShownCountsAsSeen) {
  SocialWorld t;
  Stored<int> seen("prevAnnouncementID", -1);
  seen = 2;
  t.server.refuse(command::announcements);
  openNews();
  ASSERT_TRUE(t.comes([&] { return t.popups() == 0; }));
  EXPECT_EQ(seen.get(), 2);
  t.server.answer(command::announcements, {});
  openNews();
  ASSERT_TRUE(t.sees("A new season"));
  EXPECT_EQ(seen.get(), 5);
  announcementsOf(t).clear();
  openNews();
  EXPECT_TRUE(t.sees("No news available"));
  EXPECT_EQ(seen.get(), 5);
}

TEST(News, SpeaksTheLanguageOfTheGame) {
  SocialWorld t("ada", {.language = "de"});
  openNews();
  for (const char* line : {"Eine neue Saison hat begonnen", "Heute", "Auf dem Mond"}) EXPECT_TRUE(t.sees(line)) << line;
  EXPECT_TRUE(t.scrollTo("Vor 3 Tagen", .3_h));
}

TEST(News, AVoteNeedsAnAnswerAndComesBackAsShares) {
  SocialWorld t;
  announcementsOf(t).push_back({.title = "Poll", .question = "Which?", .answers = {"Left foot", "Right foot, as everybody does"}});
  openNews();
  t.tap("Vote");
  EXPECT_EQ(t.server.times(command::announcements), 1);
  t.tap("Left foot");
  t.tap("Right foot");
  t.server.delay(command::announcements, .5f);
  t.tap("Vote");
  EXPECT_EQ(t.server.latest(command::announcements).dump(), R"({"id":"6","voteId":1})");
  EXPECT_TRUE(t.sees("%100"));
  EXPECT_GT(static_cast<Label*>(t.findText("Right foot"))->lineHeight(), 8_u) << "too small to read beside its bar";
}

TEST(News, LinksOpenOnlyWhatIsSafeAndGoldFollowsLater) {
  SocialWorld t;
  Stored<double> earned("linkForGoldEarnTime");
  platform::activity().answer("openURL", [](const platform::Call& call) -> platform::Value {
    return int(std::get<std::string>(call.args[0]) != "https://unreachable.example/");
  });
  const int gold = t.server.player().money().gold;
  for (const auto& [action, link] : {std::pair{"LINK", "file:///etc/passwd"},
                                     {"UNKNOWN", "https://a.example/"},
                                     {"VARNHOLT", ""},
                                     {"LINK_FOR_GOLD", "https://unreachable.example/"},
                                     {"LINK_FOR_GOLD", "http://b.example/"}}) {
    EXPECT_EQ(earned.get(), 0);
    announcementsOf(t) = {{.title = "Link", .button = "Follow", .action = action, .link = link}};
    t.closeAll();
    openNews();
    t.tap("Follow");
  }
  EXPECT_EQ(openedLinks(), (std::vector<std::string>{"https://varnholt.example/?r=VORBEL&id=" + t.idOf("ada"),
                                                     "https://unreachable.example/", "http://b.example/"}));
  EXPECT_EQ(t.server.player().money().gold, gold);
  t.until([] { return false; }, 31);
  EXPECT_TRUE(t.comes([&] { return t.server.player().money().gold > gold; }));
}

TEST(News, ItsButtonsLeadOnFromTheHomePageAndFromTheLobby) {
  SocialWorld t;
  t.server.world.subject<standin::Wheel>().of(t.server.player()).spins = 0;
  const struct {
    const char* from;
    const char* action;
    int page;
    const char* node = nullptr;
  } cases[] = {{"Modes", "FRIENDS", pages::Modes, "friendsTab"},
               {"Menu", "FRIENDS", pages::Modes, "friendsTab"},
               {"Menu", "CUP", pages::Modes},
               {"Modes", "STORE", pages::Store},
               {"Modes", "SEASON", pages::Menu},
               {"Menu", "SEASON_ROOMS", pages::Menu, "info"},
               {"Modes", "SPECIAL_ROOMS", pages::Menu, "info"}};
  for (const auto& [from, action, page, node] : cases) {
    SCOPED_TRACE(sformat("%s from %s", action, from));
    announcementsOf(t) = {{.title = "Look", .button = "Follow", .action = action}};
    t.open(from);
    t.pass(2);
    t.closeAll();
    openNews();
    t.tap("Follow");
    EXPECT_TRUE(t.comes([page = page] { return delegate()->pageState == page && !delegate()->pageSwitching; }));
    EXPECT_TRUE(!node || t.comes([&t, node = node] { return t.find(node); }));
  }
}

TEST(News, ItsButtonsOpenTheirScreens) {
  SocialWorld t;
  t.server.answer(command::runningEvent, [](const Json&) {
    return R"({"status":"ok","result":{"eventType":"openBag","remainingSeconds":9000,"eventProgress":"4/7",
      "image-hd":"campaign/event.jpg","reward-hd":"campaign/event.jpg"}})";
  });
  bool fetched = false;
  EventManager::getInstance()->fetchEvents(true, [] {});  // takes the login's answer, which may still be on its way
  EventManager::getInstance()->fetchEvents(true, [&] { fetched = true; });
  ASSERT_TRUE(t.comes([&] { return fetched; }));
  const std::pair<const char*, std::function<bool()>> cases[] = {
      {"PROMOTION", [&] { return t.findText("Promotion Code"); }},
      {"MISSIONS", [&] { return t.findText("Remaining Time"); }},
      {"SHOW_CAMPAIGN", [&] { return t.find("campaign") && !t.findText("4/7"); }},
      {"SHOW_REWARD_CAMPAIGN", [&] { return t.find("campaign") && t.findText("4/7"); }}};
  for (const auto& [action, opened] : cases) {
    announcementsOf(t) = {{.title = "Look", .button = "Follow", .action = action}};
    t.closeAll();
    openNews();
    t.tap("Follow");
    EXPECT_TRUE(t.comes(opened)) << action;
  }
}

TEST(News, TheSponsorsLinkBringsHisRewardAndNoOther) {
  SocialWorld t;
  announcementsOf(t) = {{.title = "Look", .button = "Follow", .action = "VARNHOLT"}};
  const struct {
    const char* type;
    CampaignMode value;
    bool shown;
  } rewards[] = {{"varnholt", CampaignMode::sponsorDiamonds, true},
                 {"varnholt", CampaignMode::sponsorOutfit, true},
                 {"gold", CampaignMode::sponsorDiamonds, false}};
  for (const auto& reward : rewards) {
    SCOPED_TRACE(sformat("%s %i", reward.type, int(reward.value)));
    t.server.answer(command::completeEvent, [&](const Json&) {
      return standin::ok({{"rewardType", reward.type}, {"rewardValue", int(reward.value)}}).payload;
    });
    t.server.player().give({.diamonds = 10});
    t.closeAll();
    openNews();
    const int asked = t.server.times(command::completeEvent);
    t.tap("Follow");
    ASSERT_TRUE(t.hears(command::completeEvent, asked + 1));
    ASSERT_EQ(t.comes([&] { return t.find("campaign"); }, reward.shown ? 20 : 1), reward.shown);
    if (!reward.shown) continue;
    t.tap("Teşekkürler");
    EXPECT_TRUE(t.comes([&] { return UserSettings::getInstance()->getDiamond() == t.server.player().money().diamonds; }));
    EXPECT_EQ(t.popups(), 1u);
  }
}

TEST(Notifications, ANewTokenRegistersTheDeviceAgain) {
  SocialWorld t;
  platform::activity().raise("pushNotificationTokenReceived", "fresh", "me");
  EXPECT_TRUE(t.comes([&] { return t.server.latest(Session::Register).text("token") == "fresh"; }));
}

TEST(Notifications, OneThatIsOpenedAcceptsAndOneDuringAMatchWaitsAndAsks) {
  SocialWorld t;
  auto* notifications = NotificationManager::getInstance();
  for (const char* broken : {"", "[]", R"({"aps":7})", R"({"aps":{"data":"{"}})", R"({"aps":{"data":"{\"action\":5805}"}})"})
    notifications->pushNotificationReceived(broken, false);
  delegate()->pageState = pages::Game;
  notifications->pushNotificationReceived(matchPush(t.idOf("bob"), "bob"), false);
  delegate()->pageState = pages::Modes;
  t.step(10);
  EXPECT_EQ(t.popups(), 0u);
  notifications->showAvailableNotifications();
  ASSERT_TRUE(t.sees("bob wants to play"));
  t.tap("No");
  notifications->showAvailableNotifications();
  EXPECT_EQ(t.popups(), 0u);
  EXPECT_EQ(t.server.times(command::acceptMatchRequest), 0);

  platform::activity().raise("pushNotificationReceived", matchPush(t.idOf("bob"), "bob"), false);
  EXPECT_TRUE(t.hears(command::acceptMatchRequest));
}

TEST(Notifications, AFriendRequestOpensTheFriendsWhenItHasStartedTheGame) {
  GameApp game;
  engine::TestApp t(game, {.pictures = false});
  platform::activity().raise("pushNotificationReceived", R"({"aps":{"data":"{\"action\":7100}"}})", false);
  platform::activity().raise("openedFromNotification", R"({"from":"bob","count":3})");
  t.step(4);
  EXPECT_TRUE(delegate()->openNewFriends);
  EXPECT_EQ(NotificationManager::getInstance()->getActions(), (std::map<std::string, std::string>{{"from", "bob"}}));
}

// ---- Coming back

Fn beforeWrite;

}  // namespace

// Replaces SQLite's function, to look at the settings just before each write is committed.
extern "C" int sqlite3_exec(void* db, const char* sql, void* row, void* with, char** error) {
  if (std::strcmp(sql, "COMMIT") == 0) engine::fire(beforeWrite);
  static const auto original = reinterpret_cast<decltype(&sqlite3_exec)>(dlsym(RTLD_NEXT, "sqlite3_exec"));
  return original(db, sql, row, with, error);
}

namespace {

struct ComeBack : testing::Test {
  ComeBack() {
    t.server.answer(command::bonusStatus, [this](const Json&) {
      Body status;
      for (int type = 1; type <= 3; ++type) status.add(sformat("comeBack%i", type), granted.contains(type));
      return standin::ok(status).payload;
    });
  }
  static bool taken(int type) { return Stored<bool>(sformat("comeBackStatus_%i_earned", type)); }
  static void comeHome(std::optional<double> days = {}) {
    if (days) NotificationManager::daysSinceLastLogin(*days);
    NotificationManager::setComeBackNotifications();
  }
  // The program ends, and soon is there again.
  static void restart() {
    putAccountAside();
    comeHome(0);
  }
  SocialWorld t;
  std::set<int> granted;
};

TEST_F(ComeBack, ABonusCountsOnceAndOnlyWhenTheServerHasGrantedIt) {
  comeHome(6);
  t.pass(1.5f);
  EXPECT_EQ(t.server.times(command::bonusStatus), 0);  // not before the prices have come

  t.server.refuse(command::linkForGold);
  platform::answerAsTestStore();
  ASSERT_TRUE(t.hears(command::linkForGold, 2));
  t.pass(1.5f);
  EXPECT_FALSE(taken(1) || taken(2) || t.findText("Congratulations"));

  t.server.answer(command::linkForGold, {});
  comeHome();
  ASSERT_TRUE(t.sees("Full Stadium is now activated"));
  EXPECT_TRUE(taken(1) && taken(2) && !taken(3));

  granted = {1, 2};
  endAccount();  // as on another device: the server remembers
  EXPECT_FALSE(taken(1));
  t.closeAll();
  const int sent = t.server.times(command::linkForGold);
  comeHome(10);
  ASSERT_TRUE(t.comes([&] { return taken(3); }));
  EXPECT_EQ(t.server.times(command::linkForGold), sent + 1);
  t.pass(1);
  EXPECT_FALSE(t.findText("Congratulations"));
}

TEST_F(ComeBack, ABonusThatIsDueOutlastsTheProgramUntilItIsGranted) {
  comeHome(3);  // no prices yet
  restart();
  t.server.refuse(command::linkForGold);
  platform::answerAsTestStore();
  ASSERT_TRUE(t.hears(command::linkForGold));
  t.pass(.5f);
  t.server.mute(command::linkForGold);
  restart();
  ASSERT_TRUE(t.hears(command::linkForGold, 2));  // the program ends before the answer
  t.server.mute(command::linkForGold, false);
  t.server.answer(command::linkForGold, {});
  restart();
  EXPECT_TRUE(t.sees("2x Gold is now activated"));
  t.closeAll();
  restart();
  t.pass(1.5f);
  EXPECT_EQ(t.popups(), 0u);
  EXPECT_EQ(t.server.times(command::linkForGold), 3);
}

TEST_F(ComeBack, TheSpinWaitsForTheHomePageWhenItsAnswerIsLateOrLost) {
  platform::answerAsTestStore();
  for (const bool lost : {false, true}) {
    SCOPED_TRACE(lost);
    t.closeAll();
    endAccount();
    granted = {1, 2};
    t.server.delay(command::linkForGold, 2);
    t.server.mute(command::linkForGold, lost);
    const int sent = t.server.times(command::linkForGold);
    comeHome(10);
    ASSERT_TRUE(t.hears(command::linkForGold, sent + 1));
    granted.insert(3);

    delegate()->pageState = pages::Game;
    t.pass(lost ? 17 : 4);
    EXPECT_FALSE(PopupFortuneWheel::isActive());
    delegate()->pageState = pages::Modes;
    comeHome();
    EXPECT_TRUE(t.comes(PopupFortuneWheel::isActive));
    EXPECT_EQ(t.server.times(command::linkForGold), sent + 1);
  }
}

TEST_F(ComeBack, AKillAtNoWriteCostsTheSpin) {
  platform::answerAsTestStore();
  granted = {1, 2};
  beforeWrite = [] {
    const bool toBeShown = Stored<int>("comeBackStatus_3_claim") != 0;
    EXPECT_TRUE(!taken(3) || toBeShown || Stored<bool>("freeSpecialSpinPending"));
  };
  comeHome(10);
  EXPECT_TRUE(t.comes(PopupFortuneWheel::isActive));
  beforeWrite = {};
}

}  // namespace
