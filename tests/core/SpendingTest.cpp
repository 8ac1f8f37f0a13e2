// What a lost answer leaves behind: the server has booked, and the player must neither miss it nor pay again.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Visit.h"
#include "core/Ask.h"
#include "core/Commands.h"
#include "core/Signals.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "game/figure/Api.h"
#include "game/items/PopupSelectItems.h"
#include "game/skills/Api.h"
#include "progress/bags/Commands.h"
#include "progress/bags/TimedBagReveal.h"
#include "progress/events/Api.h"
#include "progress/missions/Commands.h"
#include "progress/missions/MissionService.h"
#include "progress/social/Api.h"
#include "progress/wheel/Api.h"
#include "progress/wheel/Commands.h"
#include "progress/wheel/WheelService.h"
#include "social/SocialWorld.h"
#include "social/news/Api.h"
#include "social/news/Commands.h"
#include "standin/answers/Progress.h"
#include "store/ads/Commands.h"
#include "store/ads/PopupVideoForGold.h"
#include "store/boosters/Api.h"
#include "store/campaigns/Api.h"
#include "store/campaigns/Commands.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "teams/service/Api.h"
#include "teams/service/Commands.h"

namespace {

struct Spending : Visit {
  static constexpr int purchase = 9990;
  Spending() {
    server.answer(purchase, [this](const Json&) {
      EXPECT_TRUE(server.player().pay({.gold = 100}));
      return answered ? R"({"status":"ok"})" : "";
    });
  }
  void spend(Alive::Token owner, AskRules rules = {.overlay = true, .spends = true}) {
    auto done = [this](const Reply& reply) {
      ++endings;
      end = reply.ok ? "ok" : undecided(reply) ? "in doubt" : "refused";
      goldThen = UserSettings::getInstance()->getGold();
    };
    ask(std::move(owner), purchase, {}, done, std::move(rules));
  }
  void loseTheAnswer() {
    ASSERT_TRUE(hears(purchase, 1));
    server.drop();
  }
  bool ends() {
    return comes([&] { return !end.empty(); });
  }
  static bool busy() { return popups() > 0; }

  bool answered = false;
  std::string end;
  int endings = 0, goldThen = 0;
};

}  // namespace

TEST_F(Spending, ComesBackWithTheTruth) {
  bool fetched = false;
  server.delay(command::profile, 1);
  auto lookAgain = [&](Fn next) {
    engine::after(account, 2, [&, next] {
      fetched = busy();
      next();
    });
  };
  spend(account, {.overlay = true, .spends = true, .inDoubt = lookAgain});
  loseTheAnswer();
  ASSERT_TRUE(ends());
  EXPECT_EQ(end, "in doubt");
  EXPECT_EQ(goldThen, 4900);
  EXPECT_TRUE(fetched);
  EXPECT_FALSE(busy());
  pass(10);  // the longest that it waits for the profile
  EXPECT_EQ(endings, 1);
  EXPECT_EQ(server.times(purchase), 1);
}

TEST_F(Spending, WaitsForNoTruthThatNeverComes) {
  server.mute(command::profile);
  spend(account, {.overlay = true, .spends = true, .inDoubt = [](Fn) {}});
  loseTheAnswer();
  ASSERT_TRUE(ends());
  EXPECT_EQ(end, "in doubt");
  EXPECT_FALSE(busy());

  end.clear();
  spend(account);
  ASSERT_TRUE(hears(purchase, 2));
  putAccountAside();
  step(2);
  EXPECT_FALSE(busy());
  pass(20);
  EXPECT_EQ(end, "");
}

// The page that asked may be gone when the answer comes. The money is gone, too.
TEST_F(Spending, IsBookedWhoeverHasLeft) {
  answered = true;
  server.delay(purchase, 2);
  Alive page;
  spend(page);
  page.end();
  EXPECT_TRUE(comes([&] { return UserSettings::getInstance()->getGold() == 4900; }));
  EXPECT_EQ(end, "");
}

TEST_F(Spending, TheRewardForALinkIsClaimedOnceHoweverOftenThePlayerComesHome) {
  Stored<double>("linkForGoldEarnTime") = engine::wholeEpochSeconds() - 60;
  server.delay(command::linkForGold, 2);
  for (int visit = 0; visit < 3; ++visit) GameManager::getInstance()->checkLinkForGold();
  const int gold = server.player().money().gold;
  EXPECT_TRUE(comes([&] { return UserSettings::getInstance()->getGold() > gold; }));
  EXPECT_EQ(server.times(command::linkForGold), 1);
}

// ---- Whatever spends or collects

namespace {

struct Deal {
  std::string what;
  int command;
  const char* mark;  // a member of the request, where the command has other uses
  const char* player;
  std::function<void(SocialWorld&)> strike;                                     // begins on an empty page: open your popup first
  std::function<bool(SocialWorld&)> known = [](SocialWorld&) { return true; };  // whether the game knows the outcome, besides the balances
};

void PrintTo(const Deal& deal, std::ostream* out) { *out << deal.what; }

TeamManager& teams() { return *TeamManager::getInstance(); }
MissionService& missions() { return MissionService::get(); }
bool runs(Booster booster) { return SpecialProductManager::getInstance()->getX2TimeLeft(booster) > 0; }
PlayerSkillManager& skills() { return *PlayerSkillManager::getInstance(); }

PopupSelectItems* picker = nullptr;

void pickPower(SocialWorld& t) {
  t.server.player().powers.clear();
  picker = (new PopupSelectItems)->setUp();
  picker->open();
  t.tap("movereverse");
}

void collectMission(SocialWorld& t) {
  bool fetched = false;
  missions().fetch([&](bool ok) { fetched = ok; }, true);
  ASSERT_TRUE(t.comes([&] { return fetched; }));
  missions().collectGold(missions().today.missions[0].type);
}

void vote(SocialWorld& t) {
  t.server.world.subject<standin::News>().announcements.push_back({.title = "Poll", .question = "Which?", .answers = {"Left", "Right"}});
  openNews();
  t.tap("Left");
  t.tap("Vote");
}

void enterCode(SocialWorld& t) {
  openPromotion();
  t.tap("Promotion Code");
  t.type("WELCOME");
  t.tap("Submit");
}

std::vector<Deal> deals() {
  return {
      {"Power", command::buyPowerUp, "", "ada", pickPower,
       [](SocialWorld&) {
         picker->close();
         return picker->selectedItems == std::vector<std::string>{"movereverse"};
       }},
      {"Skill", command::startSkillUpgrade, "", "ada", [](SocialWorld&) { skills().startUpgradingProcess(SkillType::move, {}); },
       [](SocialWorld&) { return skills().isSkillBeingUpgraded(SkillType::move); }},
      {"SpecialSpin", command::wheel, "spintype", "ada",
       [](SocialWorld& t) {
         t.server.world.subject<standin::Wheel>().section = 11;
         WheelService::get().spin(SpinTicket::Diamonds, [](auto&&) {});
       },
       [](SocialWorld&) { return runs(Booster::doublePoints); }},
      {"ExtraTeamMatches", command::teamMatchAction, "", "ada",
       [](SocialWorld& t) {
         t.server.world.shiftToWeekend();
         teams().buyMoreMatch(behindOverlay(app), [](const Reply& reply) { EXPECT_TRUE(reply.ok); });
       },
       [](SocialWorld&) { return teams().getTeamMatchesData().moreMatch > 0; }},
      {"NewTeam", command::saveTeam, "", "bob",
       [](SocialWorld& t) {
         t.server.player("bob").startWith({.diamonds = 80});
         teams().createTeam(behindOverlay(app), "Night Owls", "", 1, true, [](bool created) { EXPECT_TRUE(created); });
       },
       [](SocialWorld&) { return teams().hasTeam(); }},
      {"WallReward", command::teamReward, "", "ada",
       [](SocialWorld&) { teams().collectBagReward(app, BagTypeNew::bronze, [](bool collected) { EXPECT_TRUE(collected); }); },
       [](SocialWorld&) { return teams().rewardsWaiting(BagTypeNew::bronze).empty(); }},
      {"MissionReward", command::collectMissionReward, "", "ada", collectMission,
       [](SocialWorld&) { return !missions().today.missions.empty() && missions().today.missions[0].collected; }},
      {"Bag", command::openBag, "", "ada",
       [](SocialWorld& t) {
         t.server.world.subject<standin::Bags>().contents = {{"gold", 500}, {"extra_power", 3600}, {"freeze", 1}};
         openPopup<TimedBagReveal>([] {});
       },
       [](SocialWorld&) { return runs(Booster::extraPower); }},
      {"GoldForAVideo", command::claimVideoForGold, "", "ada",
       [](SocialWorld& t) {
         openPopup<PopupVideoForGold>();
         t.tap("video");
       }},
      {"GoldForFollowing", command::linkForGold, "action_v2", "ada",
       [](SocialWorld& t) {
         openFreeGold();
         t.tap("Follow");
       }},
      {"PromotionCode", command::promotionCode, "", "ada", enterCode},
      {"Vote", command::announcements, "voteId", "ada", vote, [](SocialWorld& t) { return t.findText("%100") != nullptr; }},
  };
}

struct LostAnswer : testing::TestWithParam<Deal> {};

}  // namespace

INSTANTIATE_TEST_SUITE_P(To, LostAnswer, testing::ValuesIn(deals()), [](const auto& deal) { return deal.param.what; });

// The line breaks after the server has booked, and before it has said so.
TEST_P(LostAnswer, IsMadeUpForAndNothingAskedTwice) {
  const Deal& deal = GetParam();
  SocialWorld t(deal.player);
  standin::Player& player = t.server.player(deal.player);
  int asked = 0;
  t.server.meddler = [&](int number, const auto& honest) {
    const standin::Answer answer = honest();
    const bool meant = number == deal.command && (!*deal.mark || t.server.latest(number).has(deal.mark));
    return meant && ++asked == 1 ? standin::Answer{} : answer;
  };
  deal.strike(t);
  ASSERT_TRUE(t.comes([&] { return asked == 1; }));
  t.server.drop();
  const auto& user = *UserSettings::getInstance();
  EXPECT_TRUE(t.comes([&] { return standin::Money{user.getGold(), user.getDiamond()} == player.money() && !t.find("loading"); }));
  t.pass(3);
  EXPECT_TRUE(deal.known(t));
  EXPECT_EQ(asked, 1);
}
