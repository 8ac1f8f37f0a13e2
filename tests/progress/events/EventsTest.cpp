#include "core/Commands.h"
#include "progress/Winner.h"
#include "progress/events/Commands.h"
#include "progress/social/Api.h"

namespace {

EventManager& theEvent() { return *EventManager::getInstance(); }

TEST(Event, RunsOnlyWithPictureKnownActionAndTimeLeft) {
  Winner t;
  const std::pair<std::string, EventManager::EventType> cases[] = {
      {R"("image-hd":"a","image":"a","eventType":"spinFreeWheel","remainingSeconds":99)", EventManager::SpinFreeWheel},
      {R"("eventType":"spinFreeWheel","remainingSeconds":99)", EventManager::NoEvent},
      {R"("image-hd":"a","image":"a","eventType":"dance","remainingSeconds":99)", EventManager::NoEvent},
      {R"("image-hd":"a","image":"a","eventType":"openBag")", EventManager::NoEvent},
      {R"("image-hd":"a","eventType":"eventRoom","remainingSeconds":99,"eventRoomColor1R":300)", EventManager::EventRoom}};
  for (const auto& [members, running] : cases) {
    t.server.answer(command::runningEvent, [result = members](const Json&) { return R"({"status":"ok","result":{)" + result + "}}"; });
    t.fetchEvents();
    EXPECT_EQ(theEvent().isEventActive() ? theEvent().type : EventManager::NoEvent, running) << members;
  }
  EXPECT_EQ(theEvent().eventRoomColor1, (Color{44, 0, 0}));

  const int asked = t.server.times(command::runningEvent);
  theEvent().fetchEvents(false);
  t.skip(100);
  t.step(30);
  EXPECT_EQ(t.server.times(command::runningEvent), asked);
  EXPECT_FALSE(theEvent().isEventActive());
}

TEST(Event, StaysUntilTheNextAnswerIsThere) {
  Winner t;
  t.announce({.type = "openBag"});
  t.server.mute(command::runningEvent);
  t.skip(16 * 60);
  const int asked = t.server.times(command::runningEvent);
  for (const int visit : {1, 2}) {
    theEvent().fetchEvents(false);
    EXPECT_TRUE(t.hears(command::runningEvent, asked + visit));
    EXPECT_TRUE(theEvent().isEventActive());
    t.pass(16);
  }
  theEvent().showEventCampaign();
  EXPECT_TRUE(t.sees("campaign"));
}

TEST(Event, ShowsTheProgressOfTheLatestLogin) {
  Winner t;
  t.events().announce({.type = "purchaseItem", .steps = 3});
  for (int login = 0; login < 2; ++login) t.logIn(t.server);  // after the first the event's card opens by itself
  t.events().advance(t.server.player(), "purchaseItem");
  t.logIn(t.server);
  EXPECT_EQ(theEvent().eventProgress, "1/3");
}

TEST(Event, ShowsItsCampaignWhenDueAndPaysOnce) {
  Winner t;
  t.announce({.type = "purchaseItem", .reward = {"gold", 1500}});
  EXPECT_TRUE(theEvent().checkShowCampaign());
  ASSERT_TRUE(t.sees("0/1"));
  t.step(30);
  t.keepPicture("event-campaign");
  t.closeAll();
  t.skip(30 * 60);
  EXPECT_FALSE(theEvent().checkShowCampaign());

  int done = 0;
  t.events().advance(t.server.player(), "purchaseItem");
  theEvent().checkIfCompletedEvent(EventManager::PlayMatch, [&] { ++done; });
  EXPECT_EQ(done, 1);
  theEvent().checkIfCompletedEvent(EventManager::PurchaseItem, [&] { ++done; });
  ASSERT_TRUE(t.sees("1.500"));
  t.back();
  ASSERT_TRUE(t.sees("getReward"));
  t.step(10);
  t.keepPicture("event-reward");
  EXPECT_EQ(done, 1);
  t.tap("getReward");
  EXPECT_EQ(done, 2);

  theEvent().checkIfCompletedEvent(EventManager::PurchaseItem, [&] { ++done; });
  ASSERT_TRUE(t.comes([&] { return done == 3; }));
  EXPECT_EQ(t.shownMoney().gold, 6500);
}

TEST(Event, TheNextIsPaidThoughItIsCalledCompletedFromTheStart) {
  Winner t;
  for (const int gold : {1500, 777}) {
    t.announce({.type = "openBag", .reward = {"gold", gold}, .seconds = gold * 60.});
    t.events().advance(t.server.player(), "openBag");
    t.server.answer(command::runningEvent, [gold](const Json&) {
      return sformat(
          R"({"status":"ok","result":{"image":"a","image-hd":"a","eventType":"openBag","eventCompleted":true,"remainingSeconds":%d}})",
          gold * 60);
    });
    t.fetchEvents();
    theEvent().checkIfCompletedEvent(EventManager::OpenBag);
    ASSERT_TRUE(t.sees(intFormat(gold))) << gold;
    t.tap("getReward");
  }
}

TEST(Event, ItsCampaignNoLongerInvitesWhoHasJustBeenPaid) {
  Winner t;
  t.announce({.type = "purchaseItem", .reward = {"gold", 1500}});
  t.events().advance(t.server.player(), "purchaseItem");
  theEvent().showEventCampaign();
  t.tap("getReward");
  EXPECT_TRUE(t.sees("Reward Collected"));
}

TEST(Event, ItsRewardIsKnownThoughTheAnswerNeverComes) {
  Winner t;
  t.server.meddler = [](int number, const auto& honest) {
    const standin::Answer answer = honest();
    return number == command::completeEvent ? standin::Answer{} : answer;
  };
  for (const standin::Gift& reward : {standin::Gift{"gold", 1500}, {"x2_gold", 3600}}) {
    t.announce({.type = "purchaseItem", .reward = reward});
    t.events().advance(t.server.player(), "purchaseItem");
    bool done = false;
    theEvent().checkIfCompletedEvent(EventManager::PurchaseItem, [&] { done = true; });
    ASSERT_TRUE(t.comes([&] { return done; }));
  }
  EXPECT_TRUE(t.agreesWithServer());
  EXPECT_EQ(t.shownMoney().gold, 6500);
  EXPECT_TRUE(t.knowsOf(Booster::doubleGold));
}

TEST(Event, ItsRewardIsKnownThoughAMatchBeginsBeforeTheAnswer) {
  Winner t;
  t.announce({.type = "playMatchNormal", .reward = {"x2_gold", 3600}});
  t.events().advance(t.server.player(), "playMatchNormal");
  t.server.delay(command::completeEvent, 2);
  theEvent().checkIfCompletedEvent(EventManager::PlayMatch);
  launchMatch({});
  ASSERT_TRUE(t.arrivesOn(pages::Game));
  EXPECT_TRUE(t.knowsOf(Booster::doubleGold));
}

TEST(Event, ItsButtonLeadsToWhereItIsDone) {
  Winner t;
  const std::pair<const char*, std::function<bool()>> cases[] = {
      {"spinSpecialWheel", [&] { return t.findText(tr("Special Wheel")) != nullptr; }},
      {"spinFreeWheel", [&] { return t.findText(tr("Free Wheel")) != nullptr; }},
      {"openNews", [&] { return t.findText(tr("No news available")) != nullptr && theEvent().buttonText == "News"; }},
      {"openLink", [] { return theEvent().buttonText == "Info"; }},
      {"completeMissions", [&] { return t.findText(tr("Remaining Time")) != nullptr; }},
      {"purchaseItem", [] { return delegate()->pageState == pages::Store; }},
      {"playMatchNormal", [&] { return delegate()->pageState == pages::Menu && t.popups() > 0; }},
      {"playTeamMatch", [&] { return delegate()->pageState == pages::Modes && t.popups() > 0 && !t.find("loading"); }},
      {"playMatchSpecial", [&] { return delegate()->pageState == pages::Menu && t.findText(tr("Fire Ball")); }}};
  for (const auto& [type, arrived] : cases) {
    t.announce({.type = type});
    theEvent().buttonAction();
    EXPECT_TRUE(t.comes([&, there = arrived] { return !delegate()->pageSwitching && there(); })) << type;
    t.closeAll();
  }
}

TEST(Event, TheSeasonsCampaignComesBackAfterSixHours) {
  Winner t;
  t.server.answer(command::runningEvent,
                  [](const Json&) { return R"({"status":"ok","result":{"image-hd":"nothing.png","reward-hd":"nothing.png"}})"; });
  t.fetchEvents();
  EXPECT_FALSE(theEvent().checkShowEventCampaign()) << "the picture is the season's";
  for (const auto& [minutes, due] : {std::pair{0, true}, {300, false}, {62, true}}) {
    t.skip(minutes * 60);
    EXPECT_EQ(theEvent().checkShowCampaign(), due) << minutes;
    t.closeAll();
  }
  t.date(engine::epochSeconds() - 1e7);  // the clock was ahead
  EXPECT_TRUE(theEvent().checkShowCampaign());
}

TEST(Event, ShowsEveryKindOfPrize) {
  Winner t;
  const struct {
    const char* type;
    int value;
    const char* caption;
  } prizes[] = {{"diamond", 1200, "1.200"},    {"spin", 77, "77"}, {"explodeBall", 3, "+3"}, {"x2_gold", 3600, "2x Gold"},
                {"stadiumDrum", 9, "Drummer"}, {"yaka", 5, ""},    {"mask", 3, ""},          {"kuyruk", 1, ""},
                {"kombin", 201, ""},           {"riddle", -5, ""}};
  for (const auto& prize : prizes) {
    theEvent().showEventCompletedPopup(prize.type, prize.value);
    ASSERT_TRUE(t.sees("getReward"));
    EXPECT_TRUE(t.findText(tr(prize.caption))) << prize.type;
    t.keepPicture(std::string("prize-") + prize.type);
    t.tap("getReward");
  }
}

TEST(FreeGold, ReportsEachActionOnce) {
  Winner t;
  for (int visit = 0; visit < 2; ++visit) {
    openFreeGold();
    for (int tap = 0; tap < 2; ++tap) t.tap("Follow");
    t.keepPicture("free-gold");
    t.tap("close");
  }
  EXPECT_EQ(t.server.times(command::linkForGold), 1);
  EXPECT_TRUE(t.comes([&] { return t.shownMoney().gold == 10000; }));
}

}  // namespace
