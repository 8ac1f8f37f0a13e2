/*
 * Plays the team wall as ada sees it while bob, other members and the server act around her.
 * Messages reach her by the live chat line or by fetching the whole wall, and the tests break
 * either way at awkward moments: lines drop, answers are refused or never come, and teams change.
 * The wall is expected to show its loading sign, recover by itself and lose nothing. Unread counts
 * rest on a stored stamp of the last message seen, which several tests set or read directly.
 */
#include <gtest/gtest.h>

#include "WallWorld.h"
#include "core/Delegate.h"
#include "core/Signals.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "teams/chat/Api.h"
#include "teams/wall/Api.h"
#include "ui/fields/GenericTextField.h"

namespace {
// Needs an open wall, since the field is used without checking that it was found.
std::string typedText(WallWorld& t) { return static_cast<GenericTextField*>(t.find("messageField"))->getText(); }
}  // namespace

TEST(WallChat, TwoMembersTalkInFilteredWordsAndSmileys) {
  WallWorld t;
  t.walls.say(t.bob, "Anybody there?");
  ASSERT_TRUE(t.openWall());
  EXPECT_TRUE(t.findText("Anybody there?"));

  // The space at the end is missing from the text expected below, so the wall trims as well as
  // masks.
  t.write("Grüße, shit happens. ");
  t.tap(t.find("send"));
  t.tap(t.find("send"));  // an impatient player
  ASSERT_TRUE(t.sees("Grüße, **** happens."));
  // The hint shows again only in an empty field, so this waits until the sent text has been
  // cleared. The count after it proves that the second tap sent nothing.
  ASSERT_TRUE(t.sees("Enter Your Message"));
  EXPECT_EQ(t.server.times(command::writeOnWall), 1);
  // What bob receives is compared too, as masking on ada's screen alone would not protect the
  // others.
  const Json heard = t.bobsChat().latest(command::wallChanged);
  EXPECT_EQ(heard.text("chatDetail.value"), "Grüße, **** happens.");
  EXPECT_EQ(heard.text("messageDetail.playerInfo.userId"), t.ada.idText());
  EXPECT_EQ(heard.text("messageDetail.ip"), "127.0.0.1");

  t.walls.say(t.bob, "Language!");
  ASSERT_TRUE(t.sees("Language!"));
  // Lets the list come to rest before positions are measured: others' messages stand on the left,
  // own ones on the right.
  t.step(60);
  EXPECT_LT(t.findText("Language!")->toScreen({}).x, .3_w);
  EXPECT_GT(t.findText("happens")->toScreen({}).x, .5_w);

  t.tap("smileys");
  t.tap("teamEmote2");
  // Tapped right after a smiley was sent, when the button must not open the choice again.
  t.tap("smileys");
  t.step(20);
  EXPECT_FALSE(t.find("teamEmote2")) << "the button rests";
  ASSERT_TRUE(t.comes([&] { return t.find("smiley"); }));
  EXPECT_EQ(t.bobsChat().latest(command::wallChanged).text("chatDetail.value"), "2");
}

TEST(WallChat, ATeammatesPurchaseBringsItsDiamondsAtOnce) {
  WallWorld t;
  ASSERT_TRUE(t.openWall());
  // The diamonds are added on the server only, so the purchase message has to make the program
  // fetch the balance.
  t.ada.give({.diamonds = 7});
  t.walls.post(t.club, MessageKind::purchase, PurchaseInfoStruct::key, {{"packetName", "Diamond"}, {"diamondEarned", 7}}, &t.bob);
  EXPECT_TRUE(t.comes([&] { return UserSettings::getInstance()->getDiamond() == t.ada.money().diamonds; }, 10));
}

TEST(WallChat, ATextThatDidNotArriveStaysInTheFieldForAnotherTry) {
  WallWorld t;
  ASSERT_TRUE(t.openWall());
  t.write("Hello team");
  // The refusal comes back as an answer, while silence has to be noticed by waiting, hence the
  // long limit of 40 below.
  const std::pair<const char*, Fn> faults[] = {
      {"refused", [&] { t.server.refuse(command::writeOnWall); }},
      {"silence", [&] { t.server.mute(command::writeOnWall); }},
  };
  for (const auto& [name, fault] : faults) {
    SCOPED_TRACE(name);
    fault();
    t.tap("send");
    ASSERT_TRUE(t.comes([&] { return t.find("wallLoading"); }, 40));
    ASSERT_TRUE(t.loaded());
    EXPECT_EQ(typedText(t), "Hello team");
  }
  t.tap("send");
  // The third attempt after the two faults. It is still muted, so the line drops while the text is
  // under way.
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::writeOnWall) == 3; }));
  t.server.drop(chatLine);
  ASSERT_TRUE(t.comes([&] { return t.find("wallLoading"); }));
  ASSERT_TRUE(t.loaded());

  // Both faults have to be lifted, the silence here and the refusal by restoring the usual answer.
  t.server.mute(command::writeOnWall, false);
  t.server.answer(command::writeOnWall, {});
  t.tap("send");
  ASSERT_TRUE(t.sees("Enter Your Message"));
  EXPECT_EQ(t.bobsChat().latest(command::wallChanged).text("chatDetail.value"), "Hello team");
}

TEST(WallChat, ARefusedFetchIsRepeatedSlowlyAndNothingIsLostBeforeTheDrawing) {
  WallWorld t;
  // Keeps the message's stamp, by which it is withdrawn further down.
  const double doomed = t.walls.say(t.bob, "Taken back");
  t.server.refuse(command::fetchWall);
  t.teams.getChatHandler()->getNumberOfNewMessages({});  // a count that is connecting must not swallow the wall
  openTeamWall(false);
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::fetchWall) == 1; }));
  const double first = engine::seconds();
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::fetchWall) == 3; }));
  // Two repeats lie between the first and third fetch, so more than 2.3 seconds means well over
  // one second each on average. A refusing server must not be flooded.
  EXPECT_GT(engine::seconds() - first, 2.3);

  t.server.answer(command::fetchWall, {});
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::fetchWall) == 4; }));
  // The fourth fetch has been heard but the wall is not drawn yet. A message and a withdrawal that
  // arrive in this gap must both be applied to it.
  t.walls.say(t.bob, "Just in between");
  t.walls.store(t.club.id, {{"r", doomed}});
  ASSERT_TRUE(t.loaded());
  EXPECT_TRUE(t.sees("Just in between"));
  EXPECT_TRUE(t.gone("Taken back"));
  // Opening again shows that the result holds beyond the first drawing.
  closeTeamWall();
  ASSERT_TRUE(t.openWall());
  EXPECT_TRUE(t.findText("Just in between"));
  EXPECT_FALSE(t.findText("Taken back"));
}

TEST(WallChat, CountsWhatCameSinceTheLastLookAndHangsUpQuietly) {
  WallWorld t;
  // Starts at -1 so that a genuine count of zero can be told from no answer yet.
  auto unread = [&] {
    int count = -1;
    countNewChatMessages([&](int n) { count = n; });
    EXPECT_TRUE(t.comes([&] { return count >= 0; }));
    return count;
  };
  t.walls.say(t.bob, "One");
  // Without a stored stamp there is nothing to count from, so the result is zero and the server is
  // not even asked.
  EXPECT_EQ(unread(), 0);
  EXPECT_EQ(t.server.times(command::countUnread), 0);

  t.server.answer(command::lastMessageTime, [](const Json&) { return R"({"status":"ok","lastMessageTime":1700000000123.75})"; });
  t.chat.setLastMessageRead();
  const Stored<std::string> stamp("lastSeenMessageStamp");
  // The fraction .75 is cut off, not rounded, and the stamp is kept as text.
  ASSERT_TRUE(t.comes([&] { return stamp.get() == "1700000000123"; }));
  t.walls.say(t.bob, "Two");
  // With the chat closed, the count has to connect by itself. Both messages are newer than the
  // stamp, which gives 2.
  closeTeamChat();
  EXPECT_EQ(unread(), 2);

  bool lost = false;
  // Going back to the title hangs up on purpose, so neither this callback nor that of the open
  // fetch may run afterwards.
  t.chat.onLostConnection([&] { lost = true; });
  t.chat.fetchAllMessages([](auto) { ADD_FAILURE(); });
  enterTitle();
  ASSERT_TRUE(t.comes([&] { return t.server.world.peersOf(t.ada, standin::Line::Chat).back()->connected == false; }));
  t.step(30);
  EXPECT_FALSE(lost);
  // The stamp belongs to the account and must not carry over to the next one.
  endAccount();
  EXPECT_EQ(stamp.get(), "");
}

TEST(WallChat, WhatAWallHasNotShownStaysUnread) {
  WallWorld t;
  t.walls.say(t.bob, "One");
  // A stamp this early makes every message on the wall unread.
  Stored<std::string>("lastSeenMessageStamp") = "1";
  int badge = 0;
  const auto count = [&](int n) { badge = n; };
  t.sleep(301);
  t.teams.getBadgeCount(count);
  ASSERT_TRUE(t.comes([&] { return badge == 1; }));
  // The failing round has to come first, because a wall that is really shown marks its messages as
  // read. With the fetch muted it only gets as far as the loading sign and the badge stays at 1.
  for (const bool shows : {false, true}) {
    if (!shows) t.server.mute(command::fetchWall);
    t.teams.openTeamPopup();
    ASSERT_TRUE(t.comes([&] { return t.find(shows ? "send" : "wallLoading"); }));
    t.step(60);
    closeTeamWall();
    t.server.mute(command::fetchWall, false);
    t.teams.getBadgeCount(count);
    EXPECT_EQ(badge, shows ? 0 : 1);
  }
}

TEST(WallChat, JoinsTheNewRoomWhenTheTeamHasChanged) {
  WallWorld t;
  bool joined = false;
  // Joins the old team's room first, so the chat holds a live connection that becomes wrong when
  // the server moves ada.
  t.chat.connect([&] { joined = true; });
  ASSERT_TRUE(t.comes([&] { return joined; }));
  standin::Club& other = t.clubs.clubs.rbegin()->second;
  t.club.roles.erase(t.ada.id);
  t.clubs.admit(other, t.ada);
  t.walls.say(t.ada, "New here");
  ASSERT_TRUE(t.openWall());
  EXPECT_TRUE(t.findText("New here"));
  // A single fetch means that the change of team was noticed before the old room's wall was asked
  // for.
  EXPECT_EQ(t.server.times(command::fetchWall), 1);
}

TEST(WallChat, AWallWhosePlayerHasChangedHisTeamMeanwhileGivesWayToTheNewOne) {
  WallWorld t;
  ASSERT_TRUE(t.openWall());
  // The line drops before the move, so the open wall finds the new team only while it tries to
  // come back.
  t.server.drop(chatLine);
  standin::Club& other = t.clubs.clubs.rbegin()->second;
  t.club.roles.erase(t.ada.id);
  t.clubs.admit(other, t.ada);
  EXPECT_TRUE(t.sees(other.name));
  ASSERT_TRUE(t.loaded());
  EXPECT_FALSE(t.find("teamSettings"));
  // The new wall replaces the old one and does not lie on top of it.
  EXPECT_EQ(t.popups(), 1u);
}

TEST(WallChat, TheMessagesOfAnOpenWallGrowOld) {
  WallWorld t;
  ASSERT_TRUE(t.openWall());
  t.walls.say(t.bob, "Early");
  ASSERT_TRUE(t.sees("Now"));
  // 130 seconds are two full minutes and ten seconds, shown as "2 min". The label has to change
  // while the wall stays open.
  t.sleep(130);
  EXPECT_TRUE(t.sees("2 min"));
  t.walls.say(t.bob, "Late");
  EXPECT_TRUE(t.sees("Now"));
}

TEST(WallChat, FindsAChatThatHasMoved) {
  WallWorld t;
  std::string port = "1";
  // While the port is set, each description of the club names a wrong one. Clearing it lets the
  // true port through again.
  t.clubs.clubDescribed.connect(app, [&](auto&, auto&, standin::World::Members& club) {
    if (!port.empty()) club.insert_or_assign("chat_port", port);
  });
  closeTeamChat();
  t.teams.openTeamPopup();
  ASSERT_TRUE(t.comes([&] { return t.find("wallLoading"); }));
  // The wall is already trying in vain, so it can succeed only by asking for the team's details
  // again and not by repeating the old address.
  port.clear();
  EXPECT_TRUE(t.loaded());
}

TEST(WallChat, AChatThatIsClosedWhileTheWallLoadsIsOpenedAgain) {
  WallWorld t;
  // The two moments at which a loading wall waits for the server: joining the room and fetching
  // the messages.
  for (const int awaited : {int(Session::JoinMatch), command::fetchWall}) {
    closeTeamChat();
    // Taken anew each round, since the earlier round has already raised the counts.
    const int before = t.server.times(awaited);
    t.server.delay(awaited, 1);
    openTeamWall(false);
    ASSERT_TRUE(t.hears(awaited, before + 1));
    closeTeamChat();
    EXPECT_TRUE(t.loaded()) << awaited;
    closeTeamWall();
  }
}

TEST(WallChat, AKickWhileTheLineIsAwayEndsTheWall) {
  WallWorld t;
  ASSERT_TRUE(t.openWallUnderBob());
  // Dropped before the kick, so ada cannot hear of it on the chat line and must find out when the
  // wall reconnects.
  t.server.drop(chatLine);
  ASSERT_TRUE(t.server.as("bob").ask(command::teamMembership, {{"clanid", t.club.id}, {"userid2", t.ada.id}, {"action", "remove"}}).ok);
  EXPECT_TRUE(t.sees("You were kicked from the team."));
}

TEST(WallChat, OnlyARealKickSendsThePlayerAway) {
  WallWorld t;
  ASSERT_TRUE(t.openWallUnderBob());
  EXPECT_FALSE(t.find("teamSettings"));
  const int asked = t.server.times(command::teamDetail);
  // Posts a notice of a kick that never happened. It may make the program ask for the team, but
  // only the answer decides, so the wall stays.
  t.walls.post(t.club, MessageKind::info, InfoMessageStruct::key, {{"userName", "ada"}, {"type", InfoMessageType::Kicked}});
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::teamDetail) > asked; }));
  ASSERT_TRUE(t.refresh());
  ASSERT_TRUE(t.find("send"));

  ASSERT_TRUE(t.server.as("bob").ask(command::teamMembership, {{"clanid", t.club.id}, {"userid2", t.ada.id}, {"action", "remove"}}).ok);
  ASSERT_TRUE(t.comes([] { return delegate()->pageState == pages::Splash; }));
  // The chat has to hang up too, or ada would go on hearing a team she no longer belongs to.
  EXPECT_TRUE(t.comes([&] { return !t.chat.ready(); }));
  ASSERT_TRUE(t.sees("You were kicked from the team."));
  EXPECT_TRUE(t.findText("Big Heads"));
  EXPECT_EQ(delegate()->pageState, pages::Modes);
}

TEST(WallChat, NothingThatAMemberWritesBreaksTheWall) {
  WallWorld t;
  const std::string huge(100'000, 'W'), broken = "\xff\xc3(\xe2\x82 \xf0\x9f", lines(500, '\n');
  const std::vector<Body::Value> values{huge,       broken, lines, "\u202eمرحبا abc %s %n", "../../x",        -1,
                                        2147483647, 1e300,  true,  Body{{"a", 1}},          std::vector{1, 2}};
  // Puts the same value under each key, so fields meant for numbers get texts, objects and lists
  // as well.
  auto everywhere = [](const Body::Value& value, std::initializer_list<const char*> keys) {
    Body body;
    for (const char* key : keys) body.add(key, value);
    return body;
  };
  // Starts with broken envelopes: an empty message, a header that is a number and a withdrawal
  // whose stamp is a word.
  std::vector<Body> hostile{Body::literal("{}"), {{"messageDetail", 5}}, {{"r", "all"}}};
  for (const Body::Value& value : values) {
    const Body member = everywhere(value, {"userName", "userId", "captainType", "supporterCount", "winCount", "gainedSupporterCount"})
                            .add("style", everywhere(value, {"headid", "yakaid", "sapkaid", "gozlukid", "kombinid"}));
    for (int kind = 0; kind <= 15; ++kind) {
      const char* keys[] = {"none",           "chatDetail",      "infoDetail",      "announcementDetail", "matchResult",
                            "matchRequest",   "purchaseDetail",  "bagResultDetail", "announcementDetail", "bagResultDetail",
                            "endOfDayDetail", "bagResultDetail", "matchesInfo",     "teamMatchReport",    "matchesInfo",
                            "chatDetail"};
      // The 500 line breaks take two characters each in JSON, 1002 with the quotes, so they count
      // as large like the huge text. Large values go only into chats and announcements, which
      // keeps the run short.
      const bool small = value.json.size() < 1000;
      Body body = everywhere(value, {"value", "userName"});
      if (small)
        body = everywhere(value, {"value", "userName", "myScore", "goldValue", "packetName", "prizeValue", "bagTypeNew", "teamRank"})
                   .add("opponentInfo", member)
                   .add("users", std::vector{member, member});
      // Chat bodies vary between types 1 and 2, so that the values are tried both as text and as
      // smileys.
      body.add("type", kind == 1 && hostile.size() % 3 == 0 ? 2 : 1).add("infoType", 3).add("prizeName", "head");
      if (kind == 8) body.add("text", Body{{"en", value}});
      const Body header{
          {"messageType", kind}, {"alignment", small ? value : 1}, {"playerInfo", small ? member : Body{{"userName", value}}}};
      if (small || kind == 1 || kind == 8) hostile.push_back({{"messageDetail", header}, {keys[kind], body}});
    }
  }
  // The bracket and the escaped quote inside a string must not disturb the nesting, which then
  // goes 99 lists deep.
  hostile.push_back(Body::literal("{\"deep\":\"]\\\"\",\"x\":" + std::string(99, '[') + std::string(99, ']') + "}"));

  ASSERT_TRUE(t.openWall());
  // Posted before the hostile messages, so it ends up at the far end of the list and serves as the
  // goal of the scrolling below.
  t.walls.post(t.club, MessageKind::chat, ChatStruct::key, {{"value", "First"}, {"type", 1}});
  t.server.push(command::wallChanged, "no json", chatLine);
  for (const Body& message : hostile) {
    ASSERT_TRUE(t.bobsChat().ask(command::writeOnWall, message).ok);
    // A step after each message lets the open wall take it in one at a time, as in live talk.
    t.step();
  }
  t.walls.say(t.bob, "Still standing");
  ASSERT_TRUE(t.sees("Still standing"));

  // The same messages are now read a second way, as one fetched wall after a reconnect.
  t.server.drop(chatLine);
  ASSERT_TRUE(t.gone("Still standing"));
  ASSERT_TRUE(t.loaded());
  EXPECT_TRUE(t.findText("Still standing"));
  // Sets the speed again on each try, so the list keeps moving past all the messages until the
  // first one is on screen.
  auto upwards = [&] {
    t.list().velocity = -3_h;
    return t.findText("First");
  };
  EXPECT_TRUE(t.until(upwards, 60));
}
