#include "OnlinePlay.h"
#include "game/figure/PlayerActor.h"
#include "game/search/PopupSearchMatch.h"

namespace {

int timesShown(const std::string& picture, const Node* in) {
  if (!in->visible()) return 0;
  const auto* sprite = dynamic_cast<const Sprite*>(in);
  int times = sprite && sprite->opacity() > 0 && sprite->picture() == engine::texture(picture);
  for (const Node* child : in->children()) times += timesShown(picture, child);
  return times;
}

struct SearchScreen : OnlinePlay {
  void lendRobot(int bonusFactor) {
    ASSERT_TRUE(comes([&] { return server.times(command::search); }));
    const std::vector<Body> users{{{"id", server.player("bob").idText()}, {"no", 1}, {"bonusmatchfactor", bonusFactor}},
                                  {{"id", server.player().idText()}, {"no", 2}, {"me", true}}};
    server.push(command::opponentToSimulate, Body{{"users", users}}.text());
    ASSERT_TRUE(comes([] { return context().allPlayersFetched; }));
  }
};

TEST_F(SearchScreen, OffersToExpandALongSearchAndAsksAgainWithIt) {
  delegate()->randomMatchmaking = false;
  server.player().supporters = 700;
  UserSettings::getInstance()->setSupporters(700);
  ASSERT_NO_FATAL_FAILURE(launch());
  EXPECT_TRUE(sees("630", 5)) << "until the server tells its own";
  EXPECT_TRUE(sees("770", 5));
  ASSERT_TRUE(comes([&] { return server.times(command::search); }));
  EXPECT_FALSE(server.latest(command::search).has("fullSearch"));
  server.push(command::searchRange, R"({"min":901,"max":1500000})");
  ASSERT_TRUE(sees("999999"));
  EXPECT_TRUE(findText("900"));

  ASSERT_TRUE(until([&] { return findText("Expand Search"); }, 30));
  step(90);  // it blinks
  tap("Expand Search");
  dismiss("without checking fan counts", "Yes");
  ASSERT_TRUE(sees("Expand Search (1"));
  tap("Expand Search");
  ASSERT_TRUE(comes([&] { return server.times(command::search) == 2; }, 30));
  EXPECT_TRUE(server.latest(command::search).flag("fullSearch"));
  EXPECT_TRUE(Stored<bool>("config/fullSearch")) << "for the next start, too";
  tap("Expand Search");
  ASSERT_TRUE(comes([&] { return server.times(command::search) == 3; }, 50));
  EXPECT_FALSE(server.latest(command::search).has("fullSearch"));
  EXPECT_TRUE(findText("Expand Search")) << "now that the search is known to be long, from its beginning";
  tap("Expand Search");
  EXPECT_TRUE(sees("Expand Search (")) << "without another question";

  UserSettings::getInstance()->setFullSearch(false);
  ASSERT_NO_FATAL_FAILURE(lendRobot(1));
  game().search.onEventStartWaiting();
  EXPECT_FALSE(sees("Expand Search", 1)) << "the next search may be short again";
}

TEST_F(SearchScreen, ShowsChangingFacesUntilItIsLeftByItsMenu) {
  ASSERT_NO_FATAL_FAILURE(launch());
  std::set<int> heads;
  ASSERT_TRUE(comes([&] {
    heads.insert(game().search.popupSearchMatch->figure(false)->getStyle().head);
    return server.times(command::search);
  }));
  EXPECT_GT(heads.size(), 3u);

  for (const char* button : {"settings", "exit"}) tap(button);
  ASSERT_TRUE(arrivesOn(pages::Menu));
  EXPECT_FALSE(delegate()->pageParams.contains("openPenalty"));
  EXPECT_TRUE(comes([&] { return !server.latest(command::search).flag("active"); }));
}

TEST_F(SearchScreen, ShowsTheOpponentsLastFiveMatches) {
  server.player("bob").lastMatches = "0002212";
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(lendRobot(1));
  const Node* card = game().search.popupSearchMatch->figure(false)->parent();
  EXPECT_TRUE(comes([&] { return timesShown("popup/searchmatch/won.png", card) == 3; }, 5));
  EXPECT_EQ(timesShown("popup/searchmatch/draw.png", card), 1);
  EXPECT_EQ(timesShown("popup/searchmatch/lost.png", card), 1);
}

TEST_F(SearchScreen, ThePotEndsExactAtAnyFrameRateAndABonusCountsOnce) {
  struct Case {
    int entry, prize, factor;
    float rate;
    const char* shown;
  };
  for (const Case c : {Case{1111, 2222, 1, 30, "2.222"}, Case{7, 13, 3, 144, "39"}, Case{0, 1001, 4, 60, "4.004"}}) {
    SCOPED_TRACE(c.shown);
    server.heard.clear();
    ASSERT_NO_FATAL_FAILURE(launch({.stakeMatch = c.entry > 0, .prize = c.prize, .entryPrice = c.entry}));
    ASSERT_NO_FATAL_FAILURE(lendRobot(c.factor));
    EXPECT_EQ(delegate()->match.prize, c.prize * c.factor) << "whatever the screen does";
    step(int(5.5f * c.rate), 1 / c.rate);
    EXPECT_TRUE(findText(c.shown));
    EXPECT_EQ(findText("Bonus Match") != nullptr, c.factor > 1);
    const Node* screen = game().search.popupSearchMatch->popup->content;
    EXPECT_TRUE(c.factor == 1 || timesShown(sformat("popup/searchmatch/times%i.png", c.factor), screen) == 1);

    game().search.onEventStartWaiting();
    EXPECT_EQ(delegate()->match.prize, c.prize);
    open("Modes");
    pass(.5f);
  }
}

TEST_F(SearchScreen, TheStakesBearTheSignOfWhatIsPaid) {
  for (bool diamonds : {false, true}) {
    ASSERT_NO_FATAL_FAILURE(launch({.stakeMatch = true, .entryInDiamonds = diamonds, .prize = 20, .entryPrice = 10}));
    server.heard.clear();
    ASSERT_NO_FATAL_FAILURE(lendRobot(1));
    const Node* screen = game().search.popupSearchMatch->popup->content;
    const char *paid = "page/main/altin.png", *other = "page/main/diamond.png";
    if (diamonds) std::swap(paid, other);
    EXPECT_TRUE(comes([&] { return timesShown(paid, screen) == 2; }, 5));
    EXPECT_EQ(timesShown(other, screen), 0);
    open("Modes");
  }
}

TEST_F(SearchScreen, AnswersOfTheWrongShapeStartNoMatch) {
  ASSERT_NO_FATAL_FAILURE(launch());
  for (const char* list : {R"({"users":[{"id":"1","no":1,"me":true}]})", R"({"users":[{"id":"1","no":1,"me":true},{"id":"2","no":1}]})",
                           R"({"users":[{"id":"1","no":1},{"id":"2","no":2}]})"}) {
    SCOPED_TRACE(list);
    server.push(command::matchServerAssigned, R"({"iid":5})");
    server.push(command::opponentToSimulate, list);
    dismiss("Opponent Left The Game");
    ASSERT_TRUE(sees("Finding An Opponent"));
  }
  EXPECT_EQ(server.times(command::playerData), 0);
}

}  // namespace
