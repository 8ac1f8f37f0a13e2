#include "Sounds.h"
#include "core/FPlayerStyle.h"
#include "core/UserSettings.h"
#include "game/BareStage.h"
#include "game/figure/Api.h"
#include "game/skills/Api.h"

namespace {

PlayerActor* addPlayer(BareStage& t, int index = 0) {
  PlayerActor* figure = t.centre->add<PlayerActor>()->init(index, true);
  figure->setStyle({.head = 1, .sapka = 1, .gozluk = 2, .kuyruk = 1});
  figure->body.own = index == 0;
  figure->updateScale();
  return figure;
}

void countDown(PlayerActor* figure, float seconds) {
  for (int i = 0; i < int(seconds * 60 + .5f); ++i) figure->offlineNormalizeStep(1 / 60.f);
}

TEST(FigureEffects, HitsAddUpAndKnockOutOnlyOnTheDevice) {
  BareStage t;
  for (bool simulated : {false, true}) {
    delegate()->match.robotMatch = simulated;
    PlayerActor* figure = addPlayer(t);
    figure->body.input.left = true;
    figure->playerDamage(true, true);
    t.sleep(.15);
    figure->playerDamage(false, true);
    EXPECT_EQ(figure->body.damage, 37.5f);
    for (int i = 0; i < 2; ++i) {
      t.sleep(.25);
      figure->playerDamage(false, false);
    }
    EXPECT_EQ(figure->body.damage, 100);
    EXPECT_EQ(figure->isComa(), simulated);
    EXPECT_EQ(figure->body.input.left, !simulated);
    t.step();
    EXPECT_EQ(figure->headSprite()->tint(), (Color{205, 55, 255}));
    t.wait(3.5f);
    EXPECT_EQ(figure->headSprite()->tint(), Color{});
  }
}

TEST(FigureEffects, ASecondKnockOutRenewsTheFirstAndLeavesNothingBehind) {
  BareStage t;
  PlayerActor* figure = addPlayer(t);
  figure->comaIn();
  countDown(figure, 1.5f);
  figure->comaIn();
  countDown(figure, 1.5f);
  t.wait(.7f);
  EXPECT_TRUE(figure->isComa());
  EXPECT_EQ(timesPlayed(t, "faint.wav"), 1);
  countDown(figure, .5f);
  EXPECT_FALSE(figure->isComa());
  figure->comaIn();  // while the old stars fade
  t.wait(1);
  EXPECT_EQ(allNamed(figure, "stars").size(), 1u);
  figure->sizeUp(5);
  t.wait(.5f);
  EXPECT_TRUE(allNamed(figure, "stars").empty());
  EXPECT_EQ(figure->headNode()->turn(), 0);
}

TEST(FigureEffects, KicksBreakTheIceOnlyOnTheDevice) {
  BareStage t;
  const auto kicksNeeded = [&](MatchSetup match) {
    delegate()->match = match;
    PlayerActor* figure = addPlayer(t);
    figure->freeze(3);
    int kicks = 0;
    for (; figure->isFrozen() && kicks < 99; ++kicks) figure->onKick();
    return kicks;
  };
  EXPECT_EQ(kicksNeeded({}), 99);
  EXPECT_EQ(kicksNeeded({.tutorialMatch = true}), 10);
  const int kicks = kicksNeeded({.robotMatch = true});
  EXPECT_TRUE(kicks >= 3 && kicks <= 8) << kicks;
}

TEST(FigureEffects, TheCloneThawsWithItsFigure) {
  BareStage t;
  PlayerActor *figure = addPlayer(t), *clone = addPlayer(t);
  figure->body.clone = clone;
  figure->freeze(1);
  figure->freeze(2);
  clone->freeze(9);
  EXPECT_EQ(allNamed(figure, "ice").size(), 1u);
  countDown(figure, 1.9f);
  EXPECT_TRUE(figure->isFrozen());
  countDown(figure, .1f);
  EXPECT_FALSE(clone->isFrozen());
  EXPECT_TRUE(allNamed(t.centre, "ice").empty());
}

TEST(FigureEffects, RoomRulesHoldOnlyTheOpponent) {
  BareStage t({.roomFeatures = {RoomFeature::opponentInvisible, RoomFeature::opponentBig}});
  for (int index : {0, 1}) {
    PlayerActor* figure = addPlayer(t, index);
    figure->sizeUp(1);
    figure->goInvisible(false, 1);
    figure->moveReverse(9);
    figure->setGoalAreaScale(1.5f);
    countDown(figure, 2);
    figure->normal();  // before the fade has run
    t.wait(.5f);
    const bool held = index == 1;
    EXPECT_EQ(figure->isSizeUp(), held);
    EXPECT_EQ(figure->headSprite()->opacity(), held ? 0 : 255);
    EXPECT_EQ(figure->getGoalAreaScale(), held ? 1.5f : 1);
    EXPECT_FLOAT_EQ(figure->scale().x, .4_u * (held ? 2.5f : 1));
    EXPECT_FALSE(figure->isMoveReverse());
  }
}

TEST(SpeechBubble, OpensTowardsTheMiddleAndClosesByItself) {
  BareStage t;
  PlayerActor* figure = addPlayer(t);
  const auto opensOnTheLeft = [&](float x, bool asked) {
    figure->body.x = x;
    figure->setSmiley(2);
    figure->showSmiley(asked, 1.5f, true, true);
    t.wait(.3f);
    return figure->child("bubble")->familyBox().center().x < 0;
  };
  EXPECT_TRUE(opensOnTheLeft(-50, true));
  EXPECT_FALSE(opensOnTheLeft(-150, true));
  EXPECT_EQ(timesPlayed(t, "smileyOpen.wav"), 1);
  EXPECT_TRUE(opensOnTheLeft(150, false));
  EXPECT_EQ(timesPlayed(t, "smileyOpen.wav"), 2);
  t.wait(1.7f);
  EXPECT_FALSE(figure->hasSmiley());

  figure->setChatTyping();
  figure->showSmiley(false, -1, false, false);
  t.wait(30);
  figure->hideSmiley();
  figure->setChatText("hello");  // comes while the bubble with the dots is closing
  figure->showSmiley(false, 2, false, false);
  t.wait(1);
  EXPECT_TRUE(t.findText("hello"));
  EXPECT_FALSE(figure->typingBubble);
}

TEST(SpeechBubble, KeepsAwayFromTheEdgeAtEveryFrameRate) {
  BareStage t;
  std::vector<float> places;
  for (int fps : {30, 144}) {
    PlayerActor* figure = addPlayer(t);
    figure->setSmiley(0);
    figure->showSmiley(false, -1, false, false);
    figure->body.x = 200;
    figure->body.nextPlacementJumps = true;
    for (int i = 0; i < fps / 6; ++i) {
      t.step(1, 1.f / float(fps));
      figure->setPosition({200_u, 0});
    }
    places.push_back(figure->child("bubble")->pos().x * figure->scale().x);
  }
  EXPECT_NEAR(places[0], -70_u, 9_u);
  EXPECT_NEAR(places[0], places[1], 1);
}

TEST(FigureStates, AllAreDrawnFacingBothWays) {
  BareStage t;
  t.centre->add<Box>({.anchor = engine::corner::center}, Color{96, 176, 120}, engine::frame());
  const auto say = [](PlayerActor* f) { f->showSmiley(f->body.side == 2, -1, false, false); };
  const std::function<void(PlayerActor*)> states[] = {
      [](PlayerActor* f) { f->freeze(9); },
      [](PlayerActor* f) { f->comaIn(); },
      [](PlayerActor* f) { f->goInvisible(true, 9); },
      [](PlayerActor* f) { f->sizeUp(9); },
      [](PlayerActor* f) { f->animateForSkill(SkillType::kick); },
      [&](PlayerActor* f) { f->setSmiley(8), say(f); },
      [&](PlayerActor* f) { f->setChatText("What a goal, well played!"), say(f); },
      [&](PlayerActor* f) { f->setChatTyping(), say(f); },
      [](PlayerActor* f) { f->animateForStore(false); },
      [](PlayerActor* f) { f->animateForSkill(SkillType::move); },
  };
  for (int i = 0; i < 20; ++i) {
    PlayerActor* figure = addPlayer(t, i / 10);
    figure->setPosition({float(i % 5 - 2) * .19_w, .33_h - float(i / 5) * .27_h});
    states[i % 10](figure);
  }
  t.wait(1.95f);
  t.keepPicture("states");

  t.centre->removeChildren();
  t.centre->add<Box>({.anchor = engine::corner::center}, Color{96, 176, 220}, engine::frame());
  UserSettings::getInstance()->setUsername("a_very_long_name");
  t.centre->add<PlayerActorPlatform>({.at = {0, -.3_h}})->figure->animateForStore(false);
  t.centre->add<ZeplinNode>();
  t.centre->add<Box>({.at = {.3_w, 0}, .anchor = engine::corner::center}, Color{20, 60, 120}, Vec2{.2_h, .2_h});
  addHeadFigure(t.centre, nullptr, .2_h, {.3_w, 0}, true, "4711");
  t.wait(1);
  t.keepPicture("podium");
}

TEST(Airship, CrossesAgainAfterItHasLeft) {
  BareStage t({}, {.pictures = false});
  Node* ship = t.centre->add<ZeplinNode>()->children().at(0);
  int frames = 0;
  for (; std::abs(ship->scale().y - 1.2f) < .001f && frames < 2000; ++frames) t.step(1, .1f);
  EXPECT_LT(frames, 2000);
  const Rect box = ship->familyBox();
  EXPECT_NEAR(std::min(std::abs(box.x), std::abs(box.right())), .5_w, 5) << "it starts just beyond an edge";
}

}  // namespace
