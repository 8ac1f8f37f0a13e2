#include <gtest/gtest.h>

#include "Monkey.h"
#include "Sight.h"
#include "Sounds.h"
#include "WallWorld.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "game/request/Api.h"
#include "game/request/MatchWish.h"
#include "standin/Matches.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "store/offers/Api.h"
#include "store/offers/CornerOffer.h"
#include "teams/cards/MessageNodeBase.h"
#include "teams/wall/Api.h"
#include "ui/popups/PopupManager.h"

namespace {

// The numbers in the staged messages from top to bottom; the test fails where two overlap or leave a gap.
std::vector<int> stagedNumbers(WallNode& list) {
  // The sort works on a copy, so the list keeps its own order of children. The greatest y comes
  // first because y grows upwards.
  std::vector<Node*> cards = list.content->children();
  std::ranges::sort(cards, std::greater(), [](Node* card) { return card->pos().y; });
  std::vector<int> numbers;
  const MessageNodeBase* above = nullptr;
  for (Node* node : cards) {
    const auto* card = static_cast<MessageNodeBase*>(node);
    // A card's position is its top edge, so its y less its height is its bottom. The next card has
    // to begin .015_h below that, give or take half a unit.
    if (above) { EXPECT_NEAR(above->pos().y - above->getMaxHeight() - card->pos().y, .015_h, .5); }
    above = card;
    // Only labels that start with '#' count. For "#7.xxxx" the substring is "7.xxxx", and stoi
    // stops at the dot and yields 7, which is why the staged texts put a dot after the number.
    for (Node* part : card->getContainer()->children().front()->children())
      if (auto* label = dynamic_cast<Label*>(part); label && label->text().starts_with('#'))
        numbers.push_back(std::stoi(label->text().substr(1)));
  }
  return numbers;
}

// Climbs from any node inside a card to the card itself and returns one of its two buttons. The
// node must lie within a card, because the climb otherwise ends at null and the result is used
// without a check.
Node* buttonOfCard(Node* part, bool second = false) {
  while (part && !dynamic_cast<MessageNodeBase*>(part)) part = part->parent();
  const auto* card = static_cast<MessageNodeBase*>(part);
  return second ? card->secondButton() : card->firstButton();
}

// Reports one ranked win for each member of the team without playing a match. Winner 0 is an index
// into the players, so it names the member and not eve.
void fillBronzeBag(WallWorld& t) {
  for (const standin::Player* member : t.clubs.members(t.club))
    t.server.matches().ended.emit({.plan = {.players = {member->id, t.server.player("eve").id}, .ranked = true}, .winner = 0});
}

// The visible "Cancel" proves that the invitation has come back as a card on the wall. A failed
// ASSERT leaves only this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE to stop as well.
void inviteTheTeam(WallWorld& t) {
  ASSERT_TRUE(t.openWall());
  t.tap("invitation");
  t.tap("Request");
  ASSERT_TRUE(t.sees("Cancel"));
}

}  // namespace

TEST(WallList, StaysInOrderAndSmallWhileMessagesComeAndGoFarBelow) {
  WallWorld t({.pictures = false});
  std::vector<double> ids;
  // The tails of 0, 40 or 80 letters give cards of different heights, so a misjudged height would
  // show as a gap or an overlap. The ids are kept to take single messages back later.
  for (int i = 0; i < 120; ++i) ids.push_back(t.walls.say(t.bob, sformat("#%i.%s", i, std::string(size_t(i % 3 * 40), 'x'))));
  ASSERT_TRUE(t.openWall());
  auto scrollTo = [&](const char* text, float speed) {
    return t.until(
        [&] {
          // The speed is set anew at each try, so the scroll does not run down before the text is
          // reached. The checks below thus run on many positions along the way.
          t.list().velocity = speed;
          const std::vector<int> numbers = stagedNumbers(t.list());
          // Of about 120 messages fewer than 25 may have a card at a time; the list has to drop
          // cards that are far from the view.
          EXPECT_LT(numbers.size(), 25u);
          // Message 117 is taken back before the first scroll, so 118 follows 116 with a
          // difference of 2. Every other pair of neighbours differs by 1.
          for (size_t i = 1; i < numbers.size(); ++i) EXPECT_EQ(numbers[i] - numbers[i - 1], numbers[i] == 118 ? 2 : 1);
          return t.findText(text);
        },
        60);
  };
  // A body with "r" takes back the message of that id. Number 117 lies near the newest end, where
  // the wall opens, so its card is staged and the count of cards has to fall.
  t.walls.store(t.club.id, {{"r", ids[117]}});
  const size_t staged = t.list().content->children().size();
  ASSERT_TRUE(t.comes([&] { return t.list().content->children().size() < staged; }));
  t.step(60);
  ASSERT_TRUE(scrollTo("#0.", -2_h));
  t.step(60);

  // With the view at the oldest message, the new one has no card that could be waited for. The
  // sound tells that it has arrived, and only then is it worth checking that the view stayed.
  const int sounds = timesPlayed(t, "smileyOpen.wav");
  t.walls.store(t.club.id, {{"r", ids[119]}});
  // The new message reuses number 119, whose first bearer was just taken back, so the numbers
  // still run on without a gap after 118.
  t.walls.say(t.bob, "#119. again");
  ASSERT_TRUE(t.comes([&] { return timesPlayed(t, "smileyOpen.wav") > sounds; }));
  t.step(30);
  EXPECT_TRUE(t.findText("#0.")) << "another's message leaves the view where it is";
  ASSERT_TRUE(scrollTo("#119. again", 2_h));

  ASSERT_TRUE(scrollTo("#40.", -2_h));
  // The finger moves down the screen, from .7_h to .3_h, and pulls older messages into view.
  t.press(Vec2{.1_w, .7_h});
  t.drag(Vec2{.1_w, .3_h});
  t.step(2);
  t.release();
  t.step(60);
  EXPECT_FALSE(t.find("send")) << "the entry row makes way";
  t.tap("toNewest");
  t.step(60);
  EXPECT_TRUE(t.find("send"));
  EXPECT_TRUE(t.findText("#119. again"));
  EXPECT_FALSE(t.find("toNewest"));
}

TEST(WallList, TheEntryRowMakesWayForWhoLooksBackAndReturnsWithTheNextMessage) {
  for (const bool wheel : {false, true}) {
    SCOPED_TRACE(wheel);
    WallWorld t({.pictures = false});
    for (int i = 0; i < 12; ++i) t.walls.say(t.bob, sformat("#%i.", i));
    ASSERT_TRUE(t.openWall());
    if (wheel) {
      t.wheel(-1, {.1_w, .5_h});
    } else {
      t.press(Vec2{.1_w, .6_h});
      t.drag(Vec2{.1_w, .4_h});
      t.step(10);
      t.release();
    }
    t.step(60);
    EXPECT_FALSE(t.find("send"));
    // This reader is only a little way from the newest message and is carried along to it, unlike
    // the one far up in the list above, whose view stays.
    t.walls.say(t.bob, "Newcomer");
    ASSERT_TRUE(t.sees("Newcomer"));
    t.step(60);
    EXPECT_TRUE(t.find("send"));
  }
}

TEST(WallList, TheWheelLooksBackWhileOneTypesAndTheNextLetterReturns) {
  WallWorld t({.pictures = false});
  // Without an on-screen keyboard the text field can stay in use while the wheel scrolls the list.
  engine::keyboardOnScreen = false;
  for (int i = 0; i < 12; ++i) t.walls.say(t.bob, sformat("#%i.", i));
  ASSERT_TRUE(t.openWall());
  t.write("Hel");
  t.wheel(-1, {.1_w, .5_h});
  t.step(60);
  EXPECT_FALSE(t.find("send"));
  // These letters are typed without tapping the field again. "Hello" appears only if the field
  // kept both its focus and its first three letters while the row was away.
  t.type("lo");
  t.step(60);
  EXPECT_TRUE(t.find("send"));
  EXPECT_TRUE(t.findText("Hello"));
}

// While a finger is down, arrivals and removals must not shift the cards, or the release would hit
// something else. They are made up for once the finger lifts.
TEST(WallList, NothingMovesUnderAFinger) {
  for (const bool typing : {false, true}) {
    SCOPED_TRACE(typing);
    WallWorld t;
    t.walls.post(t.club, MessageKind::matchRequest, MatchInviteStruct::key, {{"goldValue", 0}}, &t.bob);
    const double doomed = t.walls.say(t.bob, "Taken back");
    ASSERT_TRUE(t.openWall());
    if (typing) t.write("Hello");
    Node* join = t.findText("Join");
    const Vec2 at = join->parent()->toScreen({});
    t.press(join);
    // Both changes would move the pressed card if they were applied at once: the long text takes
    // up several lines below it, and the message taken back leaves a hole.
    t.walls.say(t.bob, "Newcomer, longer than what goes" + std::string(80, '.'));
    t.walls.store(t.club.id, {{"r", doomed}});
    t.pass(1);
    EXPECT_EQ(join->parent()->toScreen({}), at);
    t.release();
    EXPECT_TRUE(t.hears(command::acceptMatchRequest));
    EXPECT_TRUE(t.sees("Newcomer"));
    EXPECT_TRUE(t.gone("Taken back"));
  }
}

TEST(WallList, LeavesOutOldInvitationsOlderReportsAndAnothersWelcome) {
  WallWorld t;
  t.club.roles[t.ada.id] = "assistant";
  auto report = [](const char* name) { return Body{{"users", std::vector{Body{{"userName", name}}}}}; };
  t.walls.post(t.club, MessageKind::teamMatchReport, TeamMatchReportBody::key, report("older"));
  t.walls.post(t.club, MessageKind::teamMatchReport, TeamMatchReportBody::key, report("newer"));
  t.walls.post(t.club, MessageKind::announcement, AnnouncementStruct::key, {{"type", 1}});
  t.walls.post(t.club, MessageKind::matchRequest, MatchInviteStruct::key, {{"goldValue", 2500}}, &t.bob);
  // Puts 301 seconds, just over five minutes, between the posting and the opening, so the
  // invitation is an old one when the wall loads.
  t.server.world.shift(301);
  ASSERT_TRUE(t.openWall());
  // Four messages were posted, and only the newer of the two reports may remain.
  EXPECT_EQ(t.list().content->children().size(), 1u);
  EXPECT_TRUE(t.findText("newer"));
}

TEST(WallButtons, ARewardIsCollectedOnTheSecondTryAndTakesOnlyItsOwnRow) {
  WallWorld t;
  // Alters what the server tells of the team: a chest with one collected and one open reward, and
  // no bags, so that no bag adds a row of its own.
  t.clubs.ownTeamAsked.connect(app, [](auto&, auto&, standin::World::Members& result) {
    auto gold = [](bool collected, int value) { return Body{{"collected", collected}, {"reward", "gold"}, {"value", value}}; };
    result.insert_or_assign("warschest", Body{{"rewards", std::vector{gold(true, 111), gold(false, 222)}}});
    result.erase("bag");
    result.erase("multibag");
  });
  t.server.world.shiftToWeekend();
  ASSERT_TRUE(t.openWall());
  // One row is for the open reward of 222 and one for the weekend's team matches. The collected
  // 111 gets none.
  EXPECT_EQ(t.list().content->children().size(), 2u);

  t.server.refuse(command::teamReward);
  // The delay of a second keeps the first request under way during the second click, which must
  // not send another. The count of 1 below checks this.
  t.server.delay(command::teamReward, 1);
  auto* button = static_cast<ButtonImage*>(buttonOfCard(t.findText("222")));
  t.click(button);
  t.click(button);
  // Full opacity shows that the refusal has been dealt with and the button can be used again.
  ASSERT_TRUE(t.comes([&] { return button->getOpacity() == 255; }));
  EXPECT_EQ(t.server.times(command::teamReward), 1);
  t.server.answer(command::teamReward, [](const Json&) { return standin::ok().payload; });
  t.click(button);
  ASSERT_TRUE(t.gone("222"));
  EXPECT_TRUE(t.findText("Team Matches are on going!"));
}

TEST(WallButtons, ABagThatIsFilledAtAnOpenWallIsCollectedThere) {
  WallWorld t;
  ASSERT_TRUE(t.openWall());
  // The bag is filled only after the wall has loaded, so its row has to appear through an update
  // and not through the opening.
  fillBronzeBag(t);
  ASSERT_TRUE(t.sees("Bronze Bag is completed!"));
  t.tap("Get Reward");
  EXPECT_TRUE(t.gone("Get Reward"));
  EXPECT_EQ(t.server.times(command::teamReward), 1);
}

TEST(WallButtons, ABagThatLapsesAtAnOpenWallIsOfferedNoMore) {
  constexpr int soon = 100;
  WallWorld t;
  fillBronzeBag(t);
  // Moves the clock to 100 seconds before the bag's deadline: with 5000 seconds left it would
  // shift by 4900. The sleep below then crosses the deadline while the wall is open.
  t.server.world.shift(t.teams.getBagDataNew().timeLeftNextWeek.left() - soon);
  ASSERT_TRUE(t.openWall());
  ASSERT_TRUE(t.sees("Get Reward"));
  t.sleep(soon);
  EXPECT_TRUE(t.gone("Get Reward"));
}

TEST(WallButtons, AChestThatIsHandedOutWholeLeavesNoRow) {
  for (const bool answered : {true, false}) {
    WallWorld t;
    std::vector<Body> chest{{{"reward", "gold"}, {"value", 333}}, {{"reward", "diamond"}, {"value", 444}}};
    // The chest is captured by reference, so once the claim below has emptied it, the next answer
    // about the team carries no rewards.
    t.clubs.ownTeamAsked.connect(app, [&](auto&, auto&, standin::World::Members& result) {
      result.insert_or_assign("warschest", Body{{"rewards", chest}});
    });
    ASSERT_TRUE(t.openWall());
    ASSERT_TRUE(t.findText("333"));
    // The chest is emptied in both runs, whether or not the claim is answered with an ok. A click
    // on one reward hands out the whole chest, so the row of 333 has to go along with that of 444.
    t.server.answer(command::teamReward, [&](const Json&) {
      chest.clear();
      return answered ? standin::ok().payload : "";
    });
    t.click(buttonOfCard(t.findText("444")));
    EXPECT_TRUE(t.gone("444")) << answered;
    EXPECT_TRUE(t.gone("333")) << answered;
  }
}

TEST(WallButtons, AnInvitationNeedsItsBetAndStartsTheMatchOrSaysWhyNot) {
  WallWorld t;
  ASSERT_TRUE(t.openWall());
  // Bob needs both halves: the request that the server can match with an acceptance, and the card
  // that the team sees. The button shows the bet, as in 90.000.000, or "Join" where the bet is 0.
  auto invite = [&](int bet) {
    t.bob.give({.gold = bet});
    EXPECT_TRUE(t.server.as("bob").ask(command::requestMatch, {{"fid", 0}, {"goldValue", bet}}).ok);
    const double id = t.walls.post(t.club, MessageKind::matchRequest, MatchInviteStruct::key, {{"goldValue", bet}}, &t.bob);
    EXPECT_TRUE(t.sees(bet ? intFormat(bet) : "Join"));
    t.step(30);
    return id;
  };
  invite(90'000'000);
  // The player cannot pay this bet, so the tap must end in a popup, which is closed below, and no
  // acceptance may be sent.
  t.tap("90.000.000");
  t.step(30);
  EXPECT_EQ(t.server.times(command::acceptMatchRequest), 0);
  t.back();

  invite(0);
  // Silence and refusal are told apart. After silence nothing is decided and the card stays for
  // another try; after a refusal the invitation is void and its card goes.
  t.server.mute(command::acceptMatchRequest);
  t.tap("Join");
  EXPECT_TRUE(t.sees("loading")) << "nobody joins a second meanwhile";
  t.dismiss("Game is not available.");
  EXPECT_TRUE(t.findText("Join"));
  t.server.mute(command::acceptMatchRequest, false);
  t.server.refuse(command::acceptMatchRequest);
  t.tap("Join");
  t.dismiss("Game is not available.");
  EXPECT_TRUE(t.gone("Join"));
  // An empty handler brings back the server's ordinary answer.
  t.server.answer(command::acceptMatchRequest, {});

  const double id = invite(0);
  t.tap("Join");
  ASSERT_TRUE(t.comes([] { return delegate()->pageState == pages::Game; }));
  EXPECT_TRUE(delegate()->match.teamWallMatch);
  // Taking up an invitation also takes its card off the wall, and bob's line hears of that with
  // the id of this very message.
  EXPECT_EQ(t.bobsChat().latest(command::wallChanged).real("r"), id);
}

TEST(WallButtons, AnOwnInvitationIsWithdrawnWithTheWall) {
  WallWorld t;
  ASSERT_NO_FATAL_FAILURE(inviteTheTeam(t));
  // The id is read from bob's line, since the player's own client wrote the card and the test has
  // no other hold on it.
  const double id = t.bobsChat().latest(command::wallChanged).real("messageDetail.messageId");
  closeTeamWall();
  // Closing the wall has to undo both halves of the invitation: the card, by its id, and the
  // request at the server.
  ASSERT_TRUE(t.comes([&] { return t.bobsChat().latest(command::wallChanged).real("r") == id; }));
  EXPECT_TRUE(t.comes([&] { return t.server.times(command::cancelMatchRequest) == 1; }));
}

TEST(WallButtons, AnInvitationThatIsTakenUpIsNotWithdrawn) {
  WallWorld t;
  ASSERT_NO_FATAL_FAILURE(inviteTheTeam(t));
  ASSERT_TRUE(t.server.as("bob").ask(command::acceptMatchRequest, {{"userid", t.server.player().id}}).ok);
  // The switch to the game has to be complete before the count below is taken, or a cancel sent on
  // leaving the wall could be missed.
  ASSERT_TRUE(t.comes([] { return delegate()->pageState == pages::Game && !delegate()->pageSwitching; }));
  EXPECT_TRUE(delegate()->match.teamWallMatch);
  EXPECT_EQ(t.server.times(command::cancelMatchRequest), 0);
}

TEST(WallButtons, AnInvitationTakesThePlaceOfTheLast) {
  WallWorld t;
  for (standin::Player* other : t.server.world.residents()) other->presence = standin::Presence::Away;  // or one would play
  ASSERT_NO_FATAL_FAILURE(inviteTheTeam(t));
  t.pass(11);
  t.tap("invitation");
  t.tap("Request");
  ASSERT_TRUE(t.hears(command::writeOnWall, 3)) << "two cards, and the removal of one";
  t.pass(1);
  EXPECT_EQ(t.list().content->children().size(), 1u);
}

TEST(WallButtons, AnInvitationGoesWhenAFriendIsAskedInstead) {
  WallWorld t;
  ASSERT_NO_FATAL_FAILURE(inviteTheTeam(t));
  openMatchRequest(t.bob.idText());
  t.tap("Request");
  EXPECT_TRUE(t.comes([&] { return t.bobsChat().latest(command::wallChanged).has("r"); }));
  // The card is taken back, yet no cancel may go out while the request to the friend stands.
  EXPECT_EQ(t.server.times(command::cancelMatchRequest), 0);
}

TEST(WallButtons, AnInvitationThatNobodyCanSeeIsWithdrawnAtOnce) {
  WallWorld t;
  ASSERT_TRUE(t.openWall());
  t.tap("invitation");
  t.step(20);
  // The chat line may not join again, so after the drop it stays down and the card cannot be
  // written, while the match request itself still gets through.
  t.server.mute(Session::JoinMatch, true, chatLine);
  t.server.drop(chatLine);
  // The client has to notice the loss first; otherwise the tap would still count on a working
  // line.
  ASSERT_TRUE(t.comes([&] { return !t.chat.ready(); }));
  t.tap("Request");
  ASSERT_TRUE(t.sees("Connection Error"));
  EXPECT_TRUE(t.comes([&] { return t.server.times(command::cancelMatchRequest) == 1; }));
}

TEST(WallButtons, AnInvitationWhoseLineBreaksIsWithdrawnWhetherItsCardArrivedOrNot) {
  for (const bool arrived : {false, true}) {
    SCOPED_TRACE(arrived);
    WallWorld t;
    ASSERT_TRUE(t.openWall());
    // Stands between client and server for this one command. With `arrived` the honest handler
    // runs for its effect, so the card is stored, but the client gets an empty answer in either
    // run and cannot tell the two apart.
    t.server.meddler = [&](int number, const std::function<standin::Answer()>& honest) {
      if (number != command::writeOnWall) return honest();
      if (arrived) honest();
      return standin::Answer{};
    };
    t.tap("invitation");
    t.tap("Request");
    ASSERT_TRUE(t.hears(command::writeOnWall));
    t.server.drop(chatLine);
    // From here on the server answers honestly again, so that the wall can load anew after the
    // break.
    t.server.meddler = {};
    t.dismiss("Connection Error");
    EXPECT_TRUE(t.hears(command::cancelMatchRequest));
    ASSERT_TRUE(t.loaded());
    // If the card had been stored, it has to be removed after the reconnection, or the team would
    // see an invitation that nobody stands behind.
    EXPECT_TRUE(t.gone("Cancel"));
  }
}

TEST(WallButtons, AnInvitationIsWithdrawnWithAWallThatClosesBeforeItsCardIsThere) {
  WallWorld t;
  ASSERT_TRUE(t.openWall());
  t.tap("invitation");
  // With the chat line deaf the request reaches the server but the card does not, which holds the
  // invitation half made while the wall closes.
  t.server.deafen(chatLine);
  t.tap("Request");
  ASSERT_TRUE(t.hears(command::requestMatch));
  t.tap("closeWall");
  EXPECT_TRUE(t.hears(command::cancelMatchRequest));
  t.server.deafen(chatLine, false);
  // Once the line hears again, the late card must be followed by its removal.
  EXPECT_TRUE(t.comes([&] { return t.bobsChat().latest(command::wallChanged).has("r"); }));
}

TEST(WallButtons, CardsLeadToProfilesAndReports) {
  WallWorld t;
  const standin::Player& eve = t.server.player("eve");
  t.walls.post(t.club, MessageKind::endOfDay, EndOfDayStruct::key,
               {{"users", std::vector<Body>{{{"userName", "a"}}, {{"userName", "b"}}, {{"userName", "c"}}, {{"userName", "fourth"}}}}});
  t.walls.post(t.club, MessageKind::matchResult, MatchResultInfoStruct::key,
               {{"opponentInfo", Body{{"userName", "eve"}, {"userId", eve.id}}}}, &t.bob);
  ASSERT_TRUE(t.openWall());
  // The card names only the first three of the four users; the fourth appears in the report behind
  // its button.
  EXPECT_FALSE(t.findText("fourth"));
  t.click(buttonOfCard(t.findText("Tap to see details")));
  ASSERT_TRUE(t.sees("fourth"));
  t.back();
  t.click(buttonOfCard(t.findText("eve"), true));
  EXPECT_TRUE(t.comes([&] { return t.server.latest(command::playerData).number("id") == eve.id; }));
}

TEST(WallScreen, TheHeaderLeadsEverywhereAndBack) {
  WallWorld t;
  t.server.world.shiftToWeekend();
  ASSERT_TRUE(t.openWall());
  // Without this the one-time explanation would lie over the team matches screen, and closing the
  // last popup would close the wrong one.
  UserSettings::getInstance()->sawInfoTeamMatch = true;
  auto* popups = PopupManager::getInstance();
  // The depth of the stack with only the wall open is the measure for each way back. The entry row
  // must be there too, as a sign that the wall is in use again.
  const size_t open = popups->openStack().size();
  const std::pair<const char*, const char*> ways[] = {{"bannerTitle", "Players"},   {"teamBags", "Bag"},
                                                      {"teamFans", "Leaderboard"},  {"teamSettings", "Settings"},
                                                      {"joinRequests", "Requests"}, {"teamMatches", "Play Match"}};
  for (const auto& [button, text] : ways) {
    t.tap(button);
    ASSERT_TRUE(t.sees(text)) << button;
    t.step(30);
    popups->closeLastPopup();
    ASSERT_TRUE(t.comes([&] { return popups->openStack().size() == open && t.find("send"); })) << button;
  }
}

TEST(WallScreen, ItsHeaderCountsWhoAsksToJoin) {
  WallWorld t;
  const auto asking = [&](const char* count) {
    // The button is looked up at each try, as it may be missing at first. The text has to equal
    // the count exactly, so "2" is not found in "12".
    return t.comes([&] {
      const Node* button = t.find("joinRequests");
      return button && std::ranges::count(sight::texts(button), count);
    });
  };
  ASSERT_TRUE(t.openWall());
  EXPECT_TRUE(t.sees(" Online"));
  ASSERT_TRUE(asking("2"));
  t.tap("joinRequests");
  t.tap("reject");
  t.tap("Yes");
  t.back();
  EXPECT_TRUE(asking("1"));
}

TEST(WallScreen, ASilentServerMeansNotThatNobodyIsOnline) {
  WallWorld t;
  t.server.mute(command::presence);
  ASSERT_TRUE(t.openWall());
  // After twenty seconds without an answer there must be no count at all, rather than a zero. The
  // first answer that does come then fills it in.
  t.pass(20);
  EXPECT_FALSE(t.findText(" Online"));
  t.server.mute(command::presence, false);
  EXPECT_TRUE(t.sees(" Online"));
}

TEST(WallScreen, ASloganOfOneLongWordLeavesTheCountOnTheBanner) {
  std::vector<float> heights;
  for (const char* slogan : {"We play", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWW"}) {  // the second is drawn smaller, in one line as well
    WallWorld t;
    t.club.slogan = slogan;
    ASSERT_TRUE(t.openWall());
    ASSERT_TRUE(t.sees(" Online"));
    heights.push_back(t.findText(" Online")->toScreen({}).y);
  }
  // As y grows upwards, a smaller value would mean that the long slogan pushed the count down the
  // banner.
  EXPECT_GE(heights[1], heights[0]);
}

TEST(WallScreen, GivesMusicAndOffersBack) {
  WallWorld t;
  // A reference to the manager's own slot, so that the wall finds this button there when it hides
  // and restores the offer.
  engine::Weak<ButtonImage>& offer = BundleOfferManager::getInstance()->minimizedOfferButton;
  offer = addCornerOffer(Corner::left, "popup/bundleoffer/offer-icon.png", 3600, {});
  ASSERT_TRUE(t.openWall());
  EXPECT_FALSE(offer->shown());
  const auto songs = [&] { return std::ranges::count(t.played(), "music.mp3"); };
  // Counted while the wall is open, so only a new start of the music after the closing can exceed
  // it.
  const auto before = songs();
  t.tap("closeWall");
  EXPECT_TRUE(t.comes([&] { return offer->shown() && songs() > before; }));
}

TEST(WallScreen, WhatIsSaidBehindTheTeamMatchesIsCountedThere) {
  WallWorld t;
  t.server.world.shiftToWeekend();
  UserSettings::getInstance()->sawInfoTeamMatch = true;
  ASSERT_TRUE(t.openWall());
  t.tap("teamMatches");
  ASSERT_TRUE(t.sees("Play Match"));
  t.walls.say(t.bob, "Who plays?");
  EXPECT_TRUE(t.sees("chatBadge"));
}

TEST(WallScreen, TheHeadersButtonsFollowThePlayersRole) {
  WallWorld t;
  // Bob has to be the captain here, since it is he who raises and lowers the player's role below.
  ASSERT_TRUE(t.openWallUnderBob());
  for (const bool leads : {true, false}) {
    const Body change{{"clanid", t.club.id}, {"userid2", t.ada.id}, {"action", leads ? "upgrade" : "downgrade"}};
    ASSERT_TRUE(t.server.as("bob").ask(command::teamMembership, change).ok);
    EXPECT_TRUE(t.comes([&] { return bool(t.find("joinRequests")) == leads; }));
  }
  t.tap("bannerTitle");
  EXPECT_TRUE(t.sees("Players"));
}

TEST(WallScreen, ALinksBackdropIgnoresTheBackKeyAndGivesWayToTheWall) {
  WallWorld t;
  auto* popups = PopupManager::getInstance();
  // Goes to the page with the parameter of a team link. The backdrop covers the screen until the
  // wall has loaded.
  delegate()->page("Modes", {{"openTeam", "OK"}}, false);
  ASSERT_TRUE(t.until([&] { return popups->hasActiveFullscreenPopup(); }));
  popups->closeLastPopup();
  t.step(20);
  EXPECT_TRUE(popups->hasActiveFullscreenPopup());
  // The wall must not be there yet, or the check above would have been about the wall and not
  // about its backdrop.
  EXPECT_FALSE(t.find("wall"));

  ASSERT_TRUE(t.loaded());
  t.tap("closeWall");
  EXPECT_TRUE(t.comes([&] { return !popups->hasActiveFullscreenPopup(); }));
}

TEST(WallScreen, SurvivesTheMonkey) {
  WallWorld t;
  // Fills the wall, which starts out empty, so that the monkey has cards to hit.
  t.server.world.seed<standin::Walls>();
  letMonkeyLoose(t, {.server = &t.server, .open = [&] { t.teams.openTeamPopup(); }});
}
