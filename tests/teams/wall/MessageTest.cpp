/*
 * Checks how wall messages are read from JSON and written to it. The reading tests pass in
 * hand-made texts, while the last one shares a match result through the server and then looks for
 * it on the opened wall.
 */
#include <gtest/gtest.h>

#include "WallWorld.h"
#include "core/UserSettings.h"

TEST(WallMessage, ReadsOnlyKnownKindsWithTheirBodiesAndSidesThemByTheSender) {
  Play t(nullptr, {.pictures = false});
  UserSettings::getInstance()->setUserID("7");
  using enum MessageAlignment;
  // The user is "7". For chat the sender decides the side, whether the id is a number or a string,
  // but 3 stays in the centre even for an own message. A chat without its own body and the kinds 9
  // and 15 read as nothing, while kind 5 needs no body.
  const struct {
    const char *header, *body;
    std::optional<MessageAlignment> read;
  } cases[] = {
      {R"("messageType":1,"alignment":1,"playerInfo":{"userId":7})", "chatDetail", own},
      {R"("messageType":1,"alignment":2,"playerInfo":{"userId":"8"})", "chatDetail", left},
      {R"("messageType":1,"alignment":3,"playerInfo":{"userId":"7"})", "chatDetail", centre},
      {R"("messageType":1,"alignment":2)", "chatDetail", own},
      {R"("messageType":1,"alignment":1)", "infoDetail", {}},
      {R"("messageType":5,"alignment":3)", "other", centre},
      {R"("messageType":9,"alignment":3)", "bagResultDetail", {}},
      {R"("messageType":15,"alignment":3)", "chatDetail", {}},
  };
  for (const auto& c : cases) {
    const auto item = readMessage({12, sformat(R"({"messageDetail":{%s},"%s":{}})", c.header, c.body)});
    EXPECT_EQ(item ? std::optional(item->detail.alignment) : std::nullopt, c.read) << c.header;
  }
}

TEST(WallMessage, AnAnnouncementFallsBackFromTheDevicesLanguage) {
  Play t(nullptr, {.pictures = false, .language = "de"});
  // The device's language wins, then English, then whatever text there is.
  for (const auto& [texts, chosen] : {std::pair{R"({"en":"E","de":"D"})", "D"}, {R"({"tr":"T","en":"E"})", "E"}, {R"({"tr":"T"})", "T"}}) {
    GlobalAnnouncementStruct body;
    body.fromJson(Json::parse(sformat(R"({"text":%s})", texts)));
    EXPECT_EQ(body.text, chosen);
  }
}

TEST(WallMessage, ASharedResultGoesByTheLobbyInTheFormThatOtherDevicesRead) {
  WallWorld t;
  // The quarter second must survive as 250 milliseconds at the end of the message id.
  t.date(1'800'000'000.25);
  bool done = false;
  t.teams.shareMatchResult({.userId = "9", .userName = "eve", .score = 1, .fans = 40}, {.userId = t.ada.idText(), .score = 3}, false,
                           [&] { done = true; });
  ASSERT_TRUE(t.comes([&] { return done; }));
  const Json sent = t.server.latest(command::writeOnWallByLobby), message = Json::parse(sent.text("message"));
  EXPECT_EQ(sent.text("clan"), t.ada.idText() + "_" + std::to_string(t.club.id));
  EXPECT_EQ(message.id("messageDetail.messageId"), 1'800'000'000'250);
  // The order of the keys is compared too.
  EXPECT_EQ(message.object("matchResult").keys(), (std::vector<std::string>{"opponentInfo", "myScore", "opponentScore", "isClanMatch"}));
  ASSERT_TRUE(t.openWall());
  EXPECT_TRUE(t.findText("ada shared a match result"));
  EXPECT_TRUE(t.findText("eve"));
}
