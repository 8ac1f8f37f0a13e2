#include "Monkey.h"
#include "Restarts.h"
#include "core/Commands.h"
#include "engine/Random.h"
#include "progress/Winner.h"
#include "progress/events/Commands.h"
#include "progress/missions/MissionService.h"
#include "progress/wheel/Commands.h"
#include "progress/wheel/ThrowSampler.h"
#include "progress/wheel/WheelCarousel.h"
#include "progress/wheel/WheelService.h"
#include "store/catalogue/Api.h"

namespace {

TEST(WheelMotion, AlwaysRestsOnTheChosenSection) {
  engine::seedRandom(1);
  for (const float k : {60 / 144.f, 1.f, 2.f, 6.f})
    for (int round = 0; round < 1200; ++round) {
      const int section = round % 12;
      const float speed = (2 + 14 * engine::random01()) * (engine::roll(2) ? 1 : -1);
      WheelMotion wheel{};
      wheel.pointerActive = true;
      wheel.turnBy(360 * engine::random01(), 1);
      wheel.startSpinning(speed);
      for (int late = engine::roll(3) * engine::roll(100); late > 0; --late) wheel.coast(k);
      wheel.changeSpeedForDesiredOutcome(section);
      float frames = 0;
      for (; !wheel.hasStopped() && frames < 1200; frames += k) wheel.coast(k);
      ASSERT_TRUE(wheel.hasStopped()) << speed << " " << k;
      ASSERT_EQ(wheel.sectionAtPointer(), section) << speed << " " << k;
      wheel.coast(120);
      ASSERT_EQ(wheel.sectionAtPointer(), section) << speed << " " << k;
    }
}

TEST(ThrowSampler, GoesByTheLastMomentAndKeepsWithinBounds) {
  const std::pair<float, float> fingerAndWheel[] = {{.5f, 1}, {.9f, 2}, {-.9f, -2}, {4, 8}, {20, 16}};
  for (const auto& [finger, wheel] : fingerAndWheel) {
    ThrowSampler sampler;
    sampler.begin(engine::toward(-170), 0);
    for (int frame = 1; frame < 60; ++frame) sampler.moveTo(engine::toward(-170 - finger * float(std::max(0, frame - 30))), frame / 60.);
    EXPECT_NEAR(sampler.speed(), wheel, .01f);
  }
}

TEST(ThrowSampler, KnowsAThrowFromARestThoughFramesAreSlow) {
  for (const int restingFrames : {1, 2}) {
    ThrowSampler sampler;
    sampler.begin(engine::toward(0), 0);
    for (int frame = 1; frame < 4; ++frame) sampler.moveTo(engine::toward(30 * float(frame)), .05 * frame);
    for (int frame = 4; frame < 4 + restingFrames; ++frame) sampler.rest(.05 * frame);
    EXPECT_EQ(std::abs(sampler.speed()) > ThrowSampler::weakestThrow, restingFrames < 2);
  }
}

struct Spinner : Winner {
  standin::Wheel::Spinner& own() { return wheels().of(server.player()); }
  std::string sentType() { return server.latest(command::wheel).text("spintype"); }

  void throwWheel(float way = 1) {
    step(40);
    const Vec2 hub = engine::frame() / 2 + Vec2{0, .16_h};
    press(hub + engine::toward(90) * .3_h);
    for (int i = 1; i < 8; ++i) {
      step();
      drag(hub + engine::toward(90 + way * 6 * float(i)) * .3_h);
    }
    release();
    step(2);
  }
  int restingSection() {
    const auto stops = [this] { return std::ranges::count(played(), "audio/jackpot.wav"); };
    if (!comes([&, before = stops()] { return stops() > before; }, 90)) return -1;
    Node* seat = find("freeWheel") ? find("freeWheel") : find("specialWheel");
    return static_cast<WheelCarousel*>(seat->parent())->front().motion.sectionAtPointer();
  }
  void takePrize() {
    tap("getReward");
    step(90);
  }
};

TEST(Wheel, AFreeSpinStopsWhereTheServerChoseHoweverLateAndPaysTheWeeksBonus) {
  Spinner t;
  t.own() = {.spins = 2, .streak = 2, .lastSpin = t.server.world.now()};
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  ASSERT_TRUE(t.sees("freeSpin"));
  t.step(40);
  t.keepPicture("wheel");
  t.tap("freeSpin");
  t.wheels().section = 0;
  t.server.delay(command::wheel, 20);
  t.throwWheel(-1);
  EXPECT_FALSE(t.find("close"));
  EXPECT_EQ(t.restingSection(), 0);
  t.keepPicture("wheel-stopped");
  t.server.delay(command::wheel, 0);
  ASSERT_TRUE(t.sees("1.150"));
  t.keepPicture("wheel-prize");
  t.takePrize();
  EXPECT_EQ(t.money().gold, 6150);
  EXPECT_TRUE(t.agreesWithServer());

  t.wheels().section = 7;
  t.tap("freeSpin");
  t.step(6 * 60);
  t.keepPicture("wheel-hint");
  t.tap("close");
  t.tap("freeSpin");
  t.throwWheel(1);
  EXPECT_EQ(t.restingSection(), 7);
  t.takePrize();
  ASSERT_TRUE(t.sees("specialSpin")) << "after the last free spin";
  t.step(40);
  t.keepPicture("wheel-special");
}

TEST(Wheel, TheSpecialOneCostsDiamonds) {
  Spinner t;
  UserSettings::getInstance()->setDiamond(standin::Wheel::price - 1);
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Special);
  t.tap("specialSpin");
  ASSERT_TRUE(t.sees("Not Enough Diamond"));
  t.back();

  UserSettings::getInstance()->setDiamond(standin::Wheel::price);
  t.tap("specialSpin");
  t.tap("Yes");
  EXPECT_EQ(t.shownMoney().diamonds, 0);
  t.wheels().section = 3;
  t.throwWheel();
  EXPECT_EQ(t.restingSection(), 3);
  EXPECT_TRUE(t.sees("Drummer"));
  t.takePrize();
  EXPECT_EQ(t.money().diamonds, 200 - standin::Wheel::price);
  EXPECT_TRUE(t.agreesWithServer());
}

TEST(Wheel, WhatItGivesInTheStoreIsNoLongerForSaleThere) {
  Spinner t;
  t.wheels().section = 5;
  t.open("Store");
  t.tap("tab Mask");
  ASSERT_TRUE(t.comes([] { return Play::popups() == 0; }));
  const std::vector<int>& masks = QXAssetManager::getInstance()->storeItems["mask"];
  const auto won = std::ranges::find(masks, standin::Wheel::special[5].value);
  for (auto mask = masks.begin(); mask <= won; ++mask) t.wheel(1, engine::frame() / 2);  // one more tile: the first takes the mask off
  t.step(60);
  ASSERT_TRUE(t.find("Purchase"));

  t.tap("wheelButton");
  t.tap("specialWheel");
  t.tap("specialSpin");
  t.tap("Yes");
  t.throwWheel();
  ASSERT_EQ(t.restingSection(), 5);
  t.takePrize();
  t.tap("close");
  EXPECT_TRUE(t.sees("Use"));
  EXPECT_TRUE(t.findText(std::to_string(t.money().diamonds)));
}

TEST(Wheel, AGrantedSpinGoesBeforeTheVideoSpinAndBothArePaid) {
  Spinner t;
  t.own().spins = 1;
  t.own().video = true;
  t.wheels().section = 4;
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  t.tap("freeSpin");
  t.throwWheel();
  t.takePrize();
  ASSERT_TRUE(t.sees("Extra Spin"));

  t.own().granted = 1;
  PopupFortuneWheel::spinSpecialWheelForFree();
  ASSERT_TRUE(t.comes([&] { return t.find("specialWheel") && !t.find("close"); }));
  EXPECT_FALSE(t.findText(tr("Extra Spin")));
  t.throwWheel();
  EXPECT_EQ(t.restingSection(), 4);
  EXPECT_EQ(t.sentType(), "special");
  t.takePrize();

  t.tap("Yes");
  ASSERT_TRUE(t.comes([&] { return !t.find("specialWheel"); }));
  t.throwWheel();
  EXPECT_EQ(t.restingSection(), 4);
  EXPECT_EQ(t.sentType(), "video");
  t.takePrize();
  EXPECT_EQ(t.money(), (standin::Money{5000 + 2 * 5250 + 25000, 200}));
  EXPECT_TRUE(t.agreesWithServer());
}

TEST(Wheel, HasTheSpinsThatItsEventHasJustPaid) {
  Spinner t;
  t.own().spins = 2;
  t.wheels().section = 0;
  t.announce({.type = "spinFreeWheel", .reward = {"spin", 20}});
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  t.tap("freeSpin");
  t.throwWheel();
  t.takePrize();
  t.tap("getReward");
  ASSERT_TRUE(t.sees("freeSpin"));
  EXPECT_TRUE(t.findText("21"));
}

TEST(Wheel, AnEventsSpinIsFreeAndHandsBackAfterItsPrize) {
  Spinner t;
  t.own().granted = 1;
  t.wheels().section = 4;
  bool done = false;
  EventManager::getInstance()->showEventCompletedPopup("SpecialWheel", 1, [&] { done = true; });
  ASSERT_TRUE(t.sees("specialWheel"));
  t.throwWheel();
  ASSERT_TRUE(t.sees("getReward"));
  EXPECT_FALSE(done);
  t.takePrize();
  EXPECT_TRUE(done);
  EXPECT_TRUE(t.popups() == 0);
  EXPECT_EQ(t.money().diamonds, 200);
}

TEST(Wheel, ItsOwnEventGrantsASpinOnceThoughTheServerRepeatsItself) {
  Spinner t;
  t.own().granted = 1;
  t.announce({.type = "spinFreeWheel"});
  t.server.answer(command::completeEvent, [](const Json&) { return R"({"status":"ok","result":{"rewardType":"SpecialWheel"}})"; });
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  ASSERT_TRUE(t.sees("specialWheel"));
  t.throwWheel();
  t.takePrize();
  EXPECT_TRUE(t.popups() == 0);
}

TEST(Wheel, ItsOwnEventGrantsASpinOnceThoughTheLineBreaksAfterwards) {
  Spinner t;
  t.announce({.type = "spinFreeWheel", .reward = {"SpecialWheel"}});
  t.events().advance(t.server.player(), "spinFreeWheel");
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  ASSERT_TRUE(t.sees("specialWheel"));
  t.throwWheel();
  t.takePrize();
  ASSERT_TRUE(t.popups() == 0);

  t.server.drop();
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  EXPECT_TRUE(t.sees("close")) << "the choice of a wheel";
  EXPECT_FALSE(WheelService::freeSpecialSpinPending());

  t.announce({.type = "spinFreeWheel", .reward = {"gold", 777}});
  t.events().advance(t.server.player(), "spinFreeWheel");
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  EXPECT_TRUE(t.sees("777")) << "another event's";
}

TEST(Wheel, AGrantedSpinThatNeverReachedTheServerIsStillFree) {
  Spinner t;
  t.server.player().startWith({.diamonds = 0});
  t.own().granted = 1;
  t.wheels().section = 4;
  PopupFortuneWheel::spinSpecialWheelForFree();
  ASSERT_TRUE(t.sees("specialWheel"));
  t.server.mute(command::wheel);
  t.throwWheel();
  t.server.drop();
  t.tap("Okay");
  t.server.mute(command::wheel, false);
  ASSERT_TRUE(t.agreesWithServer());

  PopupFortuneWheel::showWheel(PopupFortuneWheel::Special);
  t.tap("specialSpin");
  t.tap("Yes");
  t.throwWheel();
  EXPECT_EQ(t.restingSection(), 4);
  t.takePrize();
  EXPECT_TRUE(t.sees(to_string(standin::Wheel::price))) << "the next one costs as ever";
}

TEST(Wheel, AnEventsSpinWhoseAnswerWasLostBringsNoSecondOne) {
  Spinner t;
  t.announce({.type = "spinFreeWheel", .reward = {"SpecialWheel"}});
  t.events().advance(t.server.player(), "spinFreeWheel");
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  ASSERT_TRUE(t.sees("specialWheel"));
  t.server.meddler = [&](int number, const auto& honest) {
    const standin::Answer answer = honest();
    return number == command::wheel ? standin::Answer{} : answer;
  };
  t.throwWheel();
  t.server.drop();
  t.tap("Okay");
  t.server.meddler = {};

  t.fetchEvents();  // it still runs
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  EXPECT_TRUE(t.sees("close")) << "the choice of a wheel";
  EXPECT_FALSE(WheelService::freeSpecialSpinPending());
}

TEST(Wheel, AnEventsSpinOutlivesPageLineAndProgram) {
  const Restarts device;
  device.run([&] {
    FakeServer server(device.address);
    auto& events = server.world.subject<standin::Events>();
    events.announce({.type = "openBag", .reward = {"SpecialWheel"}});
    Play t(&server, device.device());
    events.advance(server.player(), "openBag");
    bool paid = false;
    server.meddler = [&](int number, const auto& honest) {
      const standin::Answer answer = honest();
      return number == command::completeEvent && !std::exchange(paid, true) ? standin::Answer{} : answer;
    };
    EventManager::getInstance()->checkIfCompletedEvent(EventManager::OpenBag);
    ASSERT_TRUE(t.comes([&] { return paid; }));
    t.open("Store");
    server.drop();
    ASSERT_TRUE(t.comes([] { return WheelService::freeSpecialSpinPending().get(); }));
    EXPECT_EQ(server.world.subject<standin::Wheel>().of(server.player()).granted, 1);
    device.kill(&server);
  });
  device.run([&] {
    FakeServer server(device.address);
    server.world.restore(device.savedWorld());
    Play t(&server, device.device());
    EXPECT_TRUE(t.comes([&] { return t.find("specialWheel") && !t.find("close"); })) << "in the player's hand";
    GameManager::loggedOut();
    EXPECT_FALSE(WheelService::freeSpecialSpinPending());
  });
}

TEST(Wheel, GreetsThePlayerOnceWhoHasSpinsWaiting) {
  Spinner t;
  t.own().spins = 12;
  t.announce({.type = "openBag"});
  FortuneWheelButton::showPopupAtMenu();
  t.open("Modes");
  t.tap("close");
  EXPECT_TRUE(t.sees("campaign")) << "whose turn is next";
  t.closeAll();
  EXPECT_FALSE(PopupFortuneWheel::isActive());
  EXPECT_FALSE(FortuneWheelButton::willShowPopupAtMenu());
  EXPECT_TRUE(t.sees("12"));
  t.keepPicture("wheel-button");
}

TEST(Wheel, ADeclinedVideoSpinEndsItAndIsNotOfferedAgain) {
  Spinner t;
  t.own().spins = 1;
  t.own().video = true;
  t.wheels().section = 3;
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  t.tap("freeSpin");
  t.throwWheel();
  t.takePrize();
  ASSERT_TRUE(t.sees("Extra Spin"));
  t.step(30);
  t.keepPicture("wheel-extra");
  t.back();
  EXPECT_TRUE(t.popups() == 0);
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  ASSERT_TRUE(t.sees("Next Spin"));
  EXPECT_FALSE(t.findText(tr("Extra Spin")));
}

TEST(Wheel, ASpinThatCompletesAMissionLeadsToItsReward) {
  Spinner t;
  t.own().spins = 1;
  DailyMission mission{.type = DailyMissionEventType::SpinFreeWheel, .reward = 100};
  mission.target = mission.goal = 1;
  MissionService::get().today.begin({mission});
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  t.tap("freeSpin");
  t.throwWheel();
  t.takePrize();
  t.tap("close");
  EXPECT_TRUE(t.sees("missionGold"));
}

TEST(Wheel, CountsDownToTheNextFreeSpin) {
  Spinner t;
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  t.tap("freeWheel");
  t.step(40);
  t.keepPicture("wheel-empty");
  EXPECT_TRUE(t.findText(tr("Next Spin")));
  t.skip(4 * 3600);
  EXPECT_TRUE(t.sees("freeSpin"));
}

TEST(Wheel, ItsCountdownMakesWayForAnEventsButton) {
  Spinner t;
  const auto countsDown = [&] { return t.find("wheelCountdown") != nullptr; };
  ASSERT_TRUE(t.comes(countsDown));
  t.keepPicture("home-countdown");
  t.announce({.type = "openBag", .seconds = 3600});
  t.skip(20 * 60);
  t.server.delay(command::runningEvent, 2);
  t.open("Modes");
  ASSERT_TRUE(t.find("event"));
  ASSERT_TRUE(t.comes([] { return EventManager::getInstance()->isEventActive(); }));
  EXPECT_FALSE(countsDown());

  t.skip(EventManager::getInstance()->getSecondsLeft());
  t.step(2);
  EXPECT_FALSE(t.find("event"));
  EXPECT_TRUE(countsDown());
  t.keepPicture("home-after-event");
}

TEST(Wheel, ItsButtonNoticesTheNextFreeSpinBesideAnEventsButton) {
  Spinner t;
  t.announce({.type = "openBag"});
  t.own().nextSpin = t.server.world.now() + 3600;
  t.open("Modes");
  ASSERT_TRUE(t.find("event"));
  t.pass(1);
  t.skip(3600);
  EXPECT_TRUE(t.comes([] { return WheelService::get().freeSpinsLeft == 1; }));
}

TEST(Wheel, ItsButtonShowsTheSpinsThatAnEventHasPaid) {
  Spinner t;
  t.announce({.type = "purchaseItem", .reward = {"spin", 33}});
  t.events().advance(t.server.player(), "purchaseItem");
  EventManager::getInstance()->checkIfCompletedEvent(EventManager::PurchaseItem);
  t.tap("getReward");
  EXPECT_TRUE(t.comes([&] { return t.findText("33"); }));
}

TEST(Wheel, APrizeIsKnownThoughAMatchBeginsBeforeTheWheelRests) {
  Spinner t;
  t.own().spins = 1;
  t.wheels().section = 9;
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
  t.tap("freeWheel");
  t.throwWheel();
  ASSERT_TRUE(t.hears(command::wheel, 2));
  t.pass(.5f);
  launchMatch({});
  ASSERT_TRUE(t.arrivesOn(pages::Game));
  EXPECT_TRUE(t.knowsOf(Booster::doubleGold));
}

TEST(Wheel, AFailedSpinGivesNoPrize) {
  Spinner t;
  t.own().spins = 1;
  const auto spinWith = [&](std::string reply) {
    t.server.answer(command::wheel, {});
    PopupFortuneWheel::showWheel(PopupFortuneWheel::Free);
    t.tap("freeSpin");
    t.server.answer(command::wheel, [reply](const Json&) { return reply; });
    t.throwWheel();
  };
  spinWith("");
  t.tap("Okay");
  ASSERT_TRUE(t.comes([] { return Play::popups() == 0; }));
  spinWith(R"({"status":"ok","result":{"spinSection":17}})");
  EXPECT_TRUE(t.comes([] { return delegate()->pageState == pages::Splash; }));
}

TEST(Wheel, APaidSpinIsLeftByThrowingIt) {
  Spinner t;
  PopupFortuneWheel::showWheel(PopupFortuneWheel::Special);
  t.tap("specialSpin");
  t.tap("Yes");
  t.wheels().section = 1;
  letMonkeyLoose(t, {.server = &t.server, .moves = 0});
  EXPECT_LT(t.money().diamonds, 200);
}

TEST(Wheel, StandsTheMonkey) {
  Spinner t;
  t.own().spins = 1;
  t.own().video = true;
  letMonkeyLoose(t, {.server = &t.server, .open = [] { PopupFortuneWheel::showWheel(PopupFortuneWheel::Free); }, .moves = 200});
}

}  // namespace
