#include <gtest/gtest.h>

#include "FakeServer.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/GameApp.h"
#include "engine/Testing.h"
#include "net/ServerManager.h"

// The way of a new player, request by request.
TEST(StandInThreads, LetsAPlayerSignUpLogInAndStart) {
  GameApp game;
  engine::TestApp app(game, {.pictures = false});
  FakeServer server;
  bool connected = false;
  ServerManager::getInstance()->makeConnection([&] { connected = true; });
  ASSERT_TRUE(app.waitFor([&] { return connected; }));

  auto answerTo = [&](int command, const Body& body, AskRules rules = {}) {
    std::optional<Reply> answer;
    ask(
        ::app, command, body, [&](const Reply& reply) { answer = reply; }, rules);
    EXPECT_TRUE(app.waitFor([&] { return answer.has_value(); }));
    return answer.value_or(Reply{});
  };
  Json account = answerTo(101, {{"username", "ada"}}, {.secret = true}).whole;
  EXPECT_EQ(account.text("username"), "ada");
  Body login{{"username", "ada"}, {"password", account.text("password")}, {"lobby", "app"}};
  EXPECT_EQ(answerTo(100, {{"username", "ada"}, {"password", "x"}}, {.secret = true}).error, "Wrong password.");
  EXPECT_TRUE(answerTo(100, login, {.secret = true}).ok);
  for (int command : {106, 6100, 150, 7643, 7203, 5001, 8003, 6021, 7510})
    EXPECT_TRUE(answerTo(command, {}, {.joinLobby = true}).ok) << command;
  tell(5602, {{"headId", 7}});
  Json profile = answerTo(5601, {}).result;
  EXPECT_EQ(profile.text("user.username"), "ada");
  EXPECT_EQ(profile.number("preferences.headid"), 7);
  EXPECT_EQ(answerTo(5613, {}, {.raw = true}).bytes.size(), 4u);
}
