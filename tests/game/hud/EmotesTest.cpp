#include "core/Stored.h"
#include "game/BareStage.h"
#include "game/hud/SmileyNode.h"
#include "game/hud/SmileyScrollNode.h"
#include "ui/ClipShape.h"

namespace {

struct EmotePanel {
  explicit EmotePanel(BareStage& stage) : t(stage), node(t.centre->add<SmileyNode>()) {
    node->onSelect([this](int emote) { sent += to_string(emote); });
    node->run(engine::eachFrame([this](float dt) { node->scrollUpdate(dt); }));
    node->buttonToLeft();
  }
  void open() {
    t.wait(.2f);
    t.tap(t.find("emotes"));
    t.wait(1);
  }

  BareStage& t;
  SmileyNode* node;
  std::string sent;
};

TEST(Emotes, TheMostUsedComeFirstAndEachSendIsCounted) {
  BareStage t;
  Stored<std::string> counts("SmileyUseCounts");
  counts = "3/x/12/0/-4/0/0/0/0/1/";
  EmotePanel panel(t);
  for (int position : {0, 1, 2, 3}) {
    panel.open();
    panel.node->sendAt(position);
    panel.node->sendAt(position);  // the panel is closing
  }
  EXPECT_EQ(panel.sent, "2091");
  EXPECT_EQ(counts.get(), "4/1/13/0/0/0/0/0/0/2/");
}

TEST(Emotes, ArabicHasNine) {
  BareStage t({}, {.language = "ar"});
  EmotePanel panel(t);
  panel.open();
  panel.node->sendAt(9);
  panel.node->send(9);
  panel.node->sendAt(8);
  EXPECT_EQ(panel.sent, "8");
}

TEST(Emotes, ADragSendsNothingAndACancelledOneDoesNotBlockTheNext) {
  BareStage t;
  EmotePanel panel(t);
  panel.open();
  const auto dragLeft = [&] {
    t.press(Vec2{.7_w, .92_h});
    t.step();
    for (int i = 1; i <= 10; ++i) {
      t.drag(Vec2{.7_w - float(i) * .05_w, .92_h});
      t.step();
    }
  };
  t.press(t.find("emote1"));
  t.step();
  t.cancelTouches();
  t.wait(.2f);
  dragLeft();
  t.release();
  t.wait(2);
  EXPECT_EQ(panel.sent, "");
  t.tap(t.find("emote9"));
  EXPECT_EQ(panel.sent, "9");
}

TEST(Emotes, TheWheelMovesTheirRow) {
  BareStage t;
  EmotePanel panel(t);
  panel.open();
  t.wait(2);
  const Node* emote = t.find("emote3");
  const auto slidBy = [&, before = emote->toScreen({}).x](float notches, float y) {
    t.wheel(notches, {.5_w, y});
    t.wait(2);
    return emote->toScreen({}).x - before;
  };
  EXPECT_EQ(slidBy(1, .5_h), 0);
  EXPECT_LT(slidBy(1, .92_h), -.1_h);
  EXPECT_NEAR(slidBy(-100, .92_h), 0, 1);
}

TEST(Emotes, OnlyATouchAboveTheControlsCloses) {
  BareStage t;
  EmotePanel panel(t);
  panel.open();
  t.tap(Vec2{.5_w, .2_h});
  EXPECT_TRUE(panel.node->panelOpen);
  t.wait(.2f);
  t.tap(t.find("emotes"));
  t.wait(.3f);
  EXPECT_FALSE(panel.node->panelOpen);
}

TEST(Emotes, InACupNothingHappens) {
  BareStage t({.cupMatch = true});
  EmotePanel panel(t);
  panel.node->showButton();
  panel.node->toggle();
  t.wait(1);
  EXPECT_FALSE(panel.node->panelOpen);
  panel.node->send(1);
  panel.node->closeSmileyPanel();
  panel.node->hideButton();
  t.wait(1);
  EXPECT_EQ(panel.sent, "");
}

TEST(TeamEmotes, APickComesFirstNextTime) {
  BareStage t;
  int picked = 0;
  const auto openList = [&] {
    t.centre->removeChildren();
    auto* list = t.centre->add<SmileyScrollNode>()->init(clipShape(1.4_h, .8_h));
    list->addItems();
    list->onPick = [&](int id) { picked = id; };
    t.wait(.2f);
  };
  openList();
  const Vec2 first = t.find("teamEmote1")->toScreen({});
  t.keepPicture("team-emotes");
  t.tap(t.find("teamEmote6"));
  EXPECT_EQ(Stored<int>("teamSmileyUseCounts5").get(), 1);
  openList();
  picked = 0;
  t.tap(first);
  EXPECT_EQ(picked, 6);
}

}  // namespace
