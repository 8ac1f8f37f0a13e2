#include "Monkey.h"
#include "Sounds.h"
#include "core/LocalizationManager.h"
#include "engine/Keys.h"
#include "game/figure/PlayerActor.h"
#include "rooms/RoomPlay.h"
#include "rooms/hosted/RoomState.h"
#include "ui/fields/MyTextField.h"

namespace {

struct HostedRoom : RoomPlay {
  void write(const std::string& field, const std::string& text) {
    tap(field);
    type(text);
    step(30);
  }
  void joinBobsRoom(const Body& settings = Body::literal("{}")) {
    const int id = bob.ask(command::createRoom, settings).result.number("room.id");
    PlayerRooms::getInstance()->enter(command::joinRoom, {{"id", id}, {"password", ""}}, nullptr);
    ASSERT_TRUE(comes([&] { return server.times(command::currentRoom); }));
  }
};

struct RoomOnEitherLine : HostedRoom, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(Rooms, RoomOnEitherLine, testing::Bool(), [](auto& line) { return line.param ? "Lobby" : "Own"; });

TEST_P(RoomOnEitherLine, ASeriesIsPlayedAndEachMatchEndsInTheRoom) {
  server.matches().onLobbyHost = GetParam();
  openEditor();
  chooseSetting(*this, "Match", "Series", "First to 2 wins");
  chooseSetting(*this, "Match", "Goals to win", "1");
  ASSERT_TRUE(bob.ask(command::joinRoom, {{"id", createRoom()}}).ok);

  const std::tuple<int, const char*, const char*, const char*> games[] = {
      {1, "1 match to win", "1 - 0", "ada won. Match score: ada 1-0 bob"},
      {2, "1 match to win", "1 - 1", "bob won. Match score: ada 0-1 bob"},
      {1, "You Won", "2 - 1", "ada won."}};
  for (auto [scorer, title, series, notice] : games) {
    ASSERT_NO_FATAL_FAILURE(startRoomMatch());
    ASSERT_NO_FATAL_FAILURE(kickOff());
    ASSERT_NO_FATAL_FAILURE(hostedGoalFor(scorer));
    ASSERT_TRUE(resultComes());
    EXPECT_TRUE(findText(title)) << series;
    ASSERT_NO_FATAL_FAILURE(returnToRoom());
    EXPECT_TRUE(sees(series));
    EXPECT_TRUE(sees(notice));
    EXPECT_FALSE(delegate()->match.playerRoomMatch);
  }
  EXPECT_EQ(server.player().lastMatches, "") << "room matches are not ranked";
}

TEST_F(HostedRoom, APlayerSitsThereWithHisOwnHead) {
  openEditor();
  createRoom();
  const Body owner{{"username", "ada"}, {"preferences", Body{{"headid", 9}}}};
  RoomState::held().changed(Json::parse(Body{{"room", Body{{"owner", owner}}}}.text()));
  EXPECT_EQ(static_cast<PlayerActor*>(find("ownerHead")->children().front())->getStyle().head, 9);
}

TEST_F(HostedRoom, AGuestWhoIsStillPlayingIsNotSentAway) {
  openEditor();
  createRoom();
  for (const bool playing : {false, true}) {
    const Body room{{"owner", Body{{"username", "ada"}}}, {"guest", Body{{"username", "bob"}}}, {"playing", playing}};
    RoomState::held().changed(Json::parse(Body{{"room", room}}.text()));
    EXPECT_EQ(bool(find("Kick")), !playing);
  }
}

TEST_F(HostedRoom, TheOwnerLocksChatsEditsAndKicks) {
  tap("liveBoard");
  tap("Create Room");
  write("Password", "sesame");
  const int id = createRoom();
  EXPECT_TRUE(find("lock"));
  tap("Start");
  dismiss("Your opponent is not ready.");

  EXPECT_FALSE(bob.ask(command::joinRoom, {{"id", id}, {"password", "barley"}}).ok);
  ASSERT_TRUE(bob.ask(command::joinRoom, {{"id", id}, {"password", "sesame"}}).ok);
  ASSERT_TRUE(sees("bob joined the room."));
  write("message", "Say \"hi\", böb\n");
  ASSERT_TRUE(comes([&] { return bob.times(command::saidInRoom); }));
  EXPECT_EQ(bob.latest(command::saidInRoom).text("text"), "Say \"hi\", böb");
  EXPECT_TRUE(sees(": Say \"hi\", böb"));
  type(std::string(689, 'a') + "\n");  // pasted
  EXPECT_TRUE(comes([&] { return bob.latest(command::saidInRoom).text("text").size() == 121; }));
  bob.ask(command::sayInRoom, {{"text", "مرحبا"}});
  ASSERT_TRUE(sees(": مرحبا"));
  const auto* arabic = static_cast<Label*>(findText(": مرحبا"));
  EXPECT_GT(arabic->caret(1).x, arabic->caret(10).x) << "the Latin name stands where the line begins, on its right";
  engine::attachKeyboard(nullptr);
  ASSERT_NO_FATAL_FAILURE(bobGetsReady());
  EXPECT_EQ(timesPlayed(*this, "correct.wav"), 1);
  server.refuse(command::startRoomMatch, "bob is away");
  tap("Start");
  dismiss("bob is away");
  server.answer(command::startRoomMatch, {});

  tap("Settings");
  awaitPopup();
  chooseSetting(*this, "Match", "Game Time", "No time limit");
  server.refuse(command::editRoom, "Not now");
  tap("action");
  dismiss("Not now");
  server.answer(command::editRoom, {});
  tap("action");
  ASSERT_TRUE(comes([&] { return !find("action"); }));
  EXPECT_FALSE(bob.latest(command::roomChanged).flag("room.rules.timed", true));
  EXPECT_TRUE(bob.latest(command::roomChanged).flag("room.locked"));

  tap("Kick");
  EXPECT_TRUE(sees("bob left the room."));
  EXPECT_EQ(bob.latest(command::roomChanged).text("reason"), "kicked");
  tap("Leave");
  EXPECT_TRUE(comes([&] { return bob.ask(command::liveList).result.array("rooms").empty(); }));
  step(30);
  EXPECT_FALSE(findText("no longer"));
}

TEST_F(HostedRoom, AnArabicNoticeBeginsOnTheRightWithALatinName) {
  openEditor();
  const int id = createRoom();
  auto* language = LocalizationManager::getInstance();
  language->english = !(language->arabic = true);
  language->translations["joined the room."] = "انضم إلى الغرفة.";
  ASSERT_TRUE(bob.ask(command::joinRoom, {{"id", id}}).ok);
  ASSERT_TRUE(sees("انضم"));
  const auto* notice = static_cast<Label*>(findText("انضم"));
  EXPECT_GT(notice->caret(1).x, notice->caret(10).x);
}

TEST_F(HostedRoom, BlanksStayInANameButAreNoneAndNoMessage) {
  openEditor();
  write("Room Name", " on the moon");
  ASSERT_TRUE(bob.ask(command::joinRoom, {{"id", createRoom()}}).ok);
  auto savedAs = [&](const std::string& name) {
    const int edits = server.times(command::editRoom);
    tap("action");
    return comes([&] { return server.times(command::editRoom) > edits && bob.latest(command::roomChanged).text("room.name") == name; });
  };
  tap("Settings");
  EXPECT_TRUE(savedAs("ada on the moon"));

  tap("Settings");
  tap("Room Name");
  for (int i = 0; i < 15; ++i) key(engine::keycode::backspace, true);
  type("  ");
  EXPECT_TRUE(savedAs("ada")) << "the server gives it one";

  write("message", "  \n");
  type("hi \n");
  ASSERT_TRUE(comes([&] { return bob.times(command::saidInRoom); }));
  EXPECT_EQ(server.times(command::sayInRoom), 1);
  EXPECT_EQ(bob.latest(command::saidInRoom).text("text"), "hi");
}

TEST_F(HostedRoom, AnOwnRoomIsNotOfferedToWhoHasJustLeftIt) {
  tap("liveBoard");
  tap("Create Room");
  createRoom();
  pass(3.5f);  // so that the list behind it has got the room
  tap("Leave");
  EXPECT_TRUE(find("liveList"));
  EXPECT_FALSE(findText("Join"));
}

TEST_F(HostedRoom, TheGuestGetsReadyLooksAtTheSettingsAndIsKicked) {
  ASSERT_NO_FATAL_FAILURE(joinBobsRoom({{"rules", Body{{"time", 45}}}}));
  EXPECT_FALSE(find("Kick"));
  tap("Ready");
  tap("Not Ready");
  EXPECT_TRUE(sees("Not ready"));

  tap("Settings");
  tap("tab Match");
  EXPECT_TRUE(findText("45 sec"));
  EXPECT_TRUE(findText("You are not the room owner"));
  EXPECT_FALSE(find("up"));
  bob.ask(command::kickGuest);
  dismiss("You were kicked from the room.");
  step(30);
  EXPECT_FALSE(find("tab Match") || find("message"));
}

TEST_F(HostedRoom, TheGuestPlaysOnTheRightAndInheritsTheRoom) {
  ASSERT_NO_FATAL_FAILURE(joinBobsRoom());
  tap("Ready");
  ASSERT_TRUE(comes([&] { return bob.ask(command::startRoomMatch).ok; }));
  ASSERT_TRUE(arrivesOn(pages::Game));
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  EXPECT_EQ(context().mySide, 2);
  bob.ask(command::leaveMatch);
  bob.ask(command::leaveRoom);
  dismiss("bob got scared of you");
  ASSERT_NO_FATAL_FAILURE(returnToRoom());
  EXPECT_TRUE(sees("bob left the match."));
  EXPECT_TRUE(sees("You are the room's owner now."));
}

TEST_F(HostedRoom, WhoHasLeftIsNotDrawnIntoTheMatchThatBeginsJustThen) {
  ASSERT_NO_FATAL_FAILURE(joinBobsRoom());
  tap("Ready");
  ASSERT_TRUE(comes([&] { return bob.latest(command::roomChanged).flag("room.ready"); }));
  server.mute(command::leaveRoom);  // still on its way
  tap("Leave");
  ASSERT_TRUE(bob.ask(command::startRoomMatch).ok);
  pass(2);
  EXPECT_EQ(delegate()->pageState, pages::Menu);
  server.mute(command::leaveRoom, false);
  PlayerRooms::getInstance()->leave();
  EXPECT_TRUE(comes([&] { return !server.matches().of(server.player("bob")); })) << "he waits for nobody";
}

TEST_F(HostedRoom, ADrawLeadsNowhereButBackToTheRoom) {
  ASSERT_NO_FATAL_FAILURE(joinBobsRoom({{"rules", Body{{"goldenGoal", false}}}}));
  tap("Ready");
  ASSERT_TRUE(comes([&] { return bob.ask(command::startRoomMatch).ok; }));
  ASSERT_TRUE(arrivesOn(pages::Game));
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_TRUE(find("home"));
  EXPECT_FALSE(find("nextMatch"));
  ASSERT_NO_FATAL_FAILURE(returnToRoom());
  EXPECT_TRUE(sees("It's a draw."));
}

TEST_F(HostedRoom, NobodyStartsAMatchWithAGuestWhoPlaysWithSomebodyElse) {
  ASSERT_NO_FATAL_FAILURE(joinBobsRoom());
  tap("Ready");
  const standin::Match& made = server.matches().make({.players = {server.player().id, server.player("cleo").id}});
  EXPECT_FALSE(bob.ask(command::startRoomMatch).ok);
  server.push(command::matchAgreed, server.matches().whereIs(made).add("status", "ok").text());
  ASSERT_TRUE(arrivesOn(pages::Game));
  EXPECT_FALSE(PlayerRooms::getInstance()->inRoom());
  EXPECT_TRUE(comes([&] { return !bob.latest(command::roomChanged).has("room.guest"); }));
}

// The push that tells of the seat comes before the answer.
TEST_F(HostedRoom, ASeatThatIsGrantedOnceAnotherMatchHasBegunIsLeft) {
  const int id = bob.ask(command::createRoom).result.number("room.id");
  server.delay(command::joinRoom, 4);
  PlayerRooms::getInstance()->enter(command::joinRoom, {{"id", id}}, nullptr);
  ASSERT_TRUE(comes([&] { return bob.latest(command::roomChanged).has("room.guest"); }));
  ASSERT_NO_FATAL_FAILURE(launch({.stakeMatch = true}));
  EXPECT_TRUE(comes([&] { return !bob.latest(command::roomChanged).has("room.guest"); }, 10));
  pass(5);
  EXPECT_FALSE(PlayerRooms::getInstance()->inRoom());
  EXPECT_FALSE(bob.latest(command::roomChanged).has("room.guest"));
}

TEST_F(HostedRoom, ALateReplyBringsNoRoomBackAndANewSessionHasNone) {
  server.delay(command::currentRoom, 2);
  ASSERT_NO_FATAL_FAILURE(joinBobsRoom());
  server.mute(command::leaveRoom);
  tap("Leave");
  pass(3);
  EXPECT_FALSE(PlayerRooms::getInstance()->inRoom());

  server.delay(command::currentRoom, 0);
  openEditor();
  createRoom();
  delegate()->mainSocket->triggerEventConnection(SocketTCP::Connected);
  EXPECT_TRUE(sees("You are no longer in the room."));
}

TEST_F(HostedRoom, AnAnswerThatIsOlderThanTheNewsTakesNoGuestAway) {
  server.delay(command::currentRoom, 2);
  openEditor();
  ASSERT_TRUE(bob.ask(command::joinRoom, {{"id", createRoom()}}).ok);
  ASSERT_TRUE(sees("Not ready"));
  pass(3);
  EXPECT_TRUE(findText("Not ready"));
}

TEST_F(HostedRoom, IsLeftAlsoWhereOnlyTheServerKnowsOfIt) {
  PlayerRooms::getInstance()->leave();
  EXPECT_TRUE(hears(command::leaveRoom));
}

TEST_F(HostedRoom, OpensAlsoWhenTheAnswerIsLost) {
  bool booked = true;
  server.meddler = [&](int command, const auto& honest) -> standin::Answer {
    if (command != command::createRoom && command != command::joinRoom) return honest();
    if (booked) honest();
    return {};
  };
  openEditor();
  tap("action");
  ASSERT_TRUE(sees("Waiting for an opponent", 40));
  tap("Leave");
  ASSERT_NO_FATAL_FAILURE(joinBobsRoom());
  ASSERT_TRUE(sees("Not ready", 40));
  tap("Leave");

  booked = false;
  openEditor();
  tap("action");
  dismiss("Connection Error");
  EXPECT_TRUE(find("action"));
}

TEST_F(HostedRoom, TheOwnerSaysWhoMayWatch) {
  standin::Person& cleo = server.as("cleo");
  const int id = bob.ask(command::createRoom, {{"spectate", "friends"}}).result.number("room.id");
  cleo.ask(command::joinRoom, {{"id", id}});
  cleo.ask(command::readyInRoom, {{"ready", true}});
  bob.ask(command::startRoomMatch);
  bobJoins();
  cleo.ask(Session::JoinMatch, {{"id", "game"}, {"iid", server.matches().latest()->iid}});
  cleo.ask(command::ready);
  const int64_t match = bob.ask(command::liveList).result.array("matches").at(0).id("id");

  PlayerRooms::getInstance()->watch(match);
  dismiss("can't be watched");
  server.player().friends.insert(server.player("bob").id);
  PlayerRooms::getInstance()->watch(match);
  ASSERT_TRUE(arrivesOn(pages::Game));
  EXPECT_TRUE(comes([] { return context().matchStarted && context().setup.spectating; }));
}

TEST_F(HostedRoom, ResidentsHostAndVisitInTheDemonstration) {
  server.world.seed();
  const Json list = bob.ask(command::liveList).result;
  EXPECT_FALSE(list.array("matches").empty());
  ASSERT_TRUE(bob.ask(command::joinRoom, {{"id", list.array("rooms").at(0).number("id")}}).ok);
  bob.ask(command::readyInRoom, {{"ready", true}});
  EXPECT_TRUE(comes([&] { return bob.times(command::roomMatchStarts); }));

  openEditor();
  createRoom();
  server.world.shift(30);
  EXPECT_TRUE(sees("joined the room."));
}

TEST_F(HostedRoom, SurvivesTheMonkey) {
  server.world.seed();
  letMonkeyLoose(*this, {.server = &server, .open = [] {
                           if (PlayerRooms::getInstance()->inRoom()) return openPlayerRoom();
                           openRoomSettings(RoomSettingsMode::create);
                         }});
}

}  // namespace
