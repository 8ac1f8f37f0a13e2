// Whose reply is it? Each body carries a number, and the server repeats it.
#include "core/Ask.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "FakeServer.h"
#include "engine/Testing.h"
#include "net/ServerSettings.h"
#include "net/SocketTCP.h"
#include "net/TestController.h"
#include "standin/Lockstep.h"

namespace {

using testing::ElementsAre;

class AskThreads : public testing::Test {
 protected:
  static constexpr int numbered = 9990, other = 9991;
  AskThreads() {
    server.lockstep = false;
    controller.lobby = &socket;
    socket.init(true);
    socket.listenConnection(SocketTCP::Lost, "System", [this] { ++losses; });
    server.answer(numbered, [this](const Json& body) {
      booked.push_back(body.number("n"));
      return lostReplies.contains(booked.size()) ? "" : Body{{"status", "ok"}, {"result", body.number("n")}}.text();
    });
    answerJoins("ok");
    socket.connectSocket(server.address(), FakeServer::port);
    EXPECT_TRUE(t.waitFor([&] { return socket.connected(); }));
    bool joined = false;
    socket.connectToLobby([&] { joined = true; });
    EXPECT_TRUE(t.waitFor([&] { return joined; }));
  }
  void answerJoins(std::string status) {
    server.answer(Session::JoinLobby, [status](const Json&) { return Body{{"status", status}}.text(); });
  }
  // Runs faster than real time, but lets the line's threads keep up.
  bool comes(const std::function<bool()>& what, double seconds = 20) {
    for (const double end = engine::seconds() + seconds; !what() && engine::seconds() < end;) {
      standin::awaitOtherThreads();
      t.step(1, .05f);
    }
    return what();
  }
  void pass(double seconds) {
    comes([] { return false; }, seconds);
  }
  bool endsAre(size_t count, double seconds = 20) {
    return comes([&] { return ends.size() >= count; }, seconds);
  }
  void breakLine() {
    const int resumes = server.times(Session::Resume);
    server.drop();
    ASSERT_TRUE(comes([&] { return server.times(Session::Resume) > resumes && socket.connected(); }));
  }
  // Notes "3=3" when request 3 gets its own reply, or "3 silent".
  void askFor(int n, AskRules rules = {}) {
    rules.via = &socket;
    auto done = [this, n](const Reply& reply) {
      ends.push_back(std::to_string(n) + (reply.silent ? " silent" : "=" + reply.result.dump()));
    };
    ask(owner, numbered, {{"n", n}}, done, rules);
  }

  EmptyApp program;
  engine::TestApp t{program, {.pictures = false}};
  FakeServer server;
  TestController controller;
  SocketTCP socket{controller};
  engine::Alive owner;
  std::set<size_t> lostReplies;  // the first, the second, ...
  std::vector<int> booked;
  std::vector<std::string> ends;
  int losses = 0;
};

}  // namespace

TEST_F(AskThreads, ARetryIsAnsweredAtOnceAfterALostReply) {
  lostReplies = {1};
  for (size_t i = 1; i <= 3; ++i) {
    askFor(7, {.secret = true});
    ASSERT_TRUE(endsAre(i));
  }
  EXPECT_THAT(ends, ElementsAre("7 silent", "7=7", "7=7"));
  EXPECT_EQ(server.connects, 1);
}

TEST_F(AskThreads, APollGoesOnAfterALostReply) {
  lostReplies = {1};
  int answers = 0;
  poll(owner, 3, numbered, {{"n", 7}}, [&](const Reply&) { ++answers; }, {.via = &socket});
  EXPECT_TRUE(comes([&] { return answers == 2; }, 25));
}

TEST_F(AskThreads, ALateReplyGoesToNoOtherBodyAndToNothingThatSpends) {
  struct {
    int second;
    bool once;
  } cases[] = {{2, false}, {1, true}};
  for (auto [second, once] : cases) {
    ends.clear();
    booked.clear();
    server.delay(numbered, 50);
    askFor(1, {.once = once});
    ASSERT_TRUE(endsAre(1));
    pass(32);
    server.delay(numbered, 5);  // a late reply to the first request would come sooner
    const double askedAt = engine::seconds();
    askFor(second, {.once = once});
    ASSERT_TRUE(endsAre(2));
    EXPECT_THAT(ends, ElementsAre("1 silent", once ? "1=1" : "2=2"));
    EXPECT_GT(engine::seconds() - askedAt, 4.9);
    EXPECT_THAT(booked, ElementsAre(1, second));
  }
  EXPECT_EQ(losses, 0);
}

TEST_F(AskThreads, PurchasesBehindALostReplyGetTheirOwn) {
  lostReplies = {1};
  askFor(1, {.once = true});
  pass(8);
  for (int n : {2, 3, 4}) askFor(n, {.once = true});
  ASSERT_TRUE(endsAre(4, 15));
  EXPECT_THAT(ends, ElementsAre("1 silent", "2=2", "3=3", "4=4"));
  EXPECT_THAT(booked, ElementsAre(1, 2, 3, 4));
}

TEST_F(AskThreads, ASlowPurchaseKeepsItsLineThoughAnotherWaits) {
  server.delay(numbered, 12);
  for (int n : {1, 2}) askFor(n, {.once = true});
  ASSERT_TRUE(comes([&] { return !booked.empty(); }));
  server.delay(numbered, 0);
  ASSERT_TRUE(endsAre(2));
  EXPECT_THAT(ends, ElementsAre("1=1", "2=2"));
}

TEST_F(AskThreads, WhatIsToldIsToldAgainOnlyIfItMayBeLost) {
  server.mute(other);
  auto timesTold = [&](const std::function<void()>& beforeTheBreak) {
    const int before = server.times(other);
    tell(other, {}, {.via = &socket});
    EXPECT_TRUE(comes([&] { return server.times(other) > before; }));
    beforeTheBreak();
    breakLine();
    pass(1);
    return server.times(other) - before;
  };
  EXPECT_EQ(timesTold([] {}), 2);
  EXPECT_EQ(timesTold([&] { pass(7); }), 1);
  EXPECT_EQ(timesTold([&] {
              askFor(1);
              EXPECT_TRUE(endsAre(1));
            }),
            1);
}

TEST_F(AskThreads, TheLineIsNotDroppedUnderAnotherPurchase) {
  lostReplies = {1};
  askFor(1);
  ASSERT_TRUE(endsAre(1));
  server.answer(other, [](const Json&) { return R"({"status":"ok"})"; });
  server.delay(other, 4);
  ask(owner, other, {}, [&](const Reply& reply) { ends.push_back(reply.ok ? "bought" : "lost"); }, {.once = true, .via = &socket});
  askFor(2);
  ASSERT_TRUE(endsAre(3));
  EXPECT_THAT(ends, ElementsAre("1 silent", "bought", "2=2"));
}

TEST_F(AskThreads, AResumeEndsWhatItDoesNotSendAgain) {
  lostReplies = {1};
  askFor(1, {.once = true});
  ASSERT_TRUE(comes([&] { return !booked.empty(); }));
  breakLine();
  EXPECT_TRUE(endsAre(1, .2));
  for (int n : {2, 3}) {
    askFor(n, {.once = true});
    ASSERT_TRUE(endsAre(size_t(n)));
  }
  EXPECT_THAT(ends, ElementsAre("1 silent", "2=2", "3=3"));
  EXPECT_EQ(server.connects, 2);
}

TEST_F(AskThreads, ASecondBreakLeavesNoRejoinBehind) {
  auto breakTwice = [&](std::string status) {
    server.mute(Session::JoinLobby);
    const int joins = server.times(Session::JoinLobby);
    breakLine();
    ASSERT_TRUE(comes([&] { return server.times(Session::JoinLobby) > joins; }));
    server.mute(Session::JoinLobby, false);
    answerJoins(status);
    server.drop();
    ASSERT_TRUE(comes([&] { return server.times(Session::JoinLobby) > joins + 1; }));
  };
  breakTwice("ok");
  askFor(1, {.joinLobby = true});
  ASSERT_TRUE(endsAre(1));
  EXPECT_THAT(ends, ElementsAre("1=1"));
  breakTwice("error");
  EXPECT_TRUE(comes([&] { return losses == 1; }, 5));
}

TEST_F(AskThreads, ARefusedJoinCountsTowardsTheLimit) {
  answerJoins("error");
  askFor(1, {.joinLobby = true, .limit = 5});
  EXPECT_TRUE(endsAre(1, 5.5));
  EXPECT_THAT(ends, ElementsAre("1 silent"));
  const int joins = server.times(Session::JoinLobby);
  answerJoins("ok");
  pass(10);
  EXPECT_EQ(server.times(Session::JoinLobby), joins);
  EXPECT_THAT(booked, ElementsAre());
}

TEST_F(AskThreads, NothingIsSentForAnOwnerWhoHasGone) {
  server.delay(Session::JoinLobby, 1);
  askFor(1, {.once = true, .joinLobby = true});  // behind the join
  owner.renew();
  pass(3);

  server.delay(numbered, 1);
  askFor(2);
  askFor(3);  // behind another body
  owner.renew();
  pass(3);

  server.drop();
  ASSERT_TRUE(comes([&] { return socket.reconnecting(); }));
  askFor(4);  // behind a broken line
  owner.renew();
  ASSERT_TRUE(comes([&] { return socket.connected(); }));
  askFor(5);
  ASSERT_TRUE(endsAre(1));
  EXPECT_THAT(booked, ElementsAre(2, 5));
  EXPECT_THAT(ends, ElementsAre("5=5"));
}

TEST_F(AskThreads, AMatchLineComesBackToItsMatch) {
  SocketTCP match(controller);
  controller.match = &match;
  match.init(false);
  match.connectSocket(server.address(), FakeServer::port);
  ASSERT_TRUE(t.waitFor([&] { return match.connected(); }));
  socket.closeSocket();  // what is heard from now on came by the match's line
  const Body join{{"id", "the-match"}};
  server.answer(Session::JoinMatch, [](const Json&) { return R"({"status":"ok"})"; });
  ask(owner, Session::JoinMatch, join, [&](const Reply&) { ends.push_back("joined"); }, {.via = &match});
  ASSERT_TRUE(endsAre(1));

  server.answer(Session::JoinLobby, [&](const Json& body) {
    ends.push_back(body.dump());
    return R"({"status":"ok"})";
  });
  lostReplies = {1};
  ask(owner, numbered, {{"n", 1}}, [&](const Reply& reply) { ends.push_back(reply.result.dump()); }, {.via = &match});
  server.mute(other);
  tellBytes(other, "\3", {.once = true, .via = &match});
  ASSERT_TRUE(comes([&] { return server.times(other) == 1; }));
  server.drop();
  ASSERT_TRUE(endsAre(3));
  EXPECT_THAT(ends, ElementsAre("joined", join.text(), "1"));
  EXPECT_EQ(server.times(other), 1);

  server.forgetSessions();
  server.drop();
  EXPECT_TRUE(comes([&] { return controller.matchFailures == 1; }));
}

TEST_F(AskThreads, AMissingOrWrongKeyIsNamed) {
  const std::string right = serverSettings().key;
  for (auto [key, words] : {std::pair("", "is missing"), {"0123456789abcdef", "may not be this server's"}}) {
    ends.clear();
    serverSettings().key = key;
    socket.connectSocket(server.address(), FakeServer::port);
    serverSettings().key = right;
    ASSERT_TRUE(t.waitFor([&] { return socket.connected(); }));
    if (!*key) serverSettings().key.clear();
    testing::internal::CaptureStderr();
    askFor(1, {.secret = true});
    endsAre(1);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr(words));
  }
}

TEST(JoinedFetch, IsStartedOnceAndHeardByAll) {
  engine::Alive owner;
  JoinedFetch<int> fetch;
  std::vector<int> heard;
  bool again = false;
  EXPECT_TRUE(fetch.join(owner, [&](int n) {
    heard.push_back(n);
    again = fetch.join(owner, [&](int next) { heard.push_back(next); });
  }));
  EXPECT_FALSE(fetch.join(owner, {}));
  EXPECT_FALSE(fetch.join(owner, [&](int n) { heard.push_back(n); }));
  fetch.end(1);
  EXPECT_TRUE(again) << "who asks at the end of one starts the next";
  fetch.end(2);
  EXPECT_THAT(heard, ElementsAre(1, 1, 2));

  EXPECT_TRUE(fetch.join(owner, [&](int) { FAIL() << "has gone with the owner"; }));
  owner.renew();
  EXPECT_TRUE(fetch.join(owner, [&](int n) { heard.push_back(n); })) << "or nobody could ever fetch again";
  fetch.end(3);
  EXPECT_THAT(heard, ElementsAre(1, 1, 2, 3));
}
