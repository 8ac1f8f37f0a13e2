#include "net/servers/ServerBrowser.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>

#include "FakeServer.h"
#include "TestController.h"
#include "engine/Testing.h"
#include "net/servers/ServerList.h"

namespace {

sockaddr_in at(const char* host, int port) {
  sockaddr_in a{};
  a.sin_family = AF_INET;
  a.sin_port = htons(uint16_t(port));
  inet_pton(AF_INET, host, &a.sin_addr);
  return a;
}

struct ServerListTest : testing::Test {
  const sockaddr_in master = at("10.0.0.1", 27010);
  int probes = 0;
  ServerList list{[this](const sockaddr_in&, std::string_view datagram) { probes += datagram.starts_with("\xff\xff\xff\xffinfo\n"); }};
  void say(const sockaddr_in& from, const std::string& text, int64_t now = 0) { list.received("\xff\xff\xff\xff" + text, from, now); }
  std::vector<std::string> addresses() {
    std::vector<std::string> all;
    for (auto& server : list.servers()) all.push_back(server.address);
    return all;
  }
};

}  // namespace

TEST_F(ServerListTest, BelievesTheMasterAlone) {
  list.nextCycle({}, 0);
  say(master, R"(servers
{"servers":["1.2.3.4:1"]})");  // the master has not been looked up yet
  list.nextCycle(master, 0);
  for (auto& from : {at("10.0.0.1", 27011), at("10.0.0.2", 27010)}) say(from, "servers\n{\"servers\":[\"1.2.3.4:1\"]}");
  EXPECT_FALSE(list.masterReplied());
  for (auto* broken : {"servers", "servers\n", "servers\n[]", "servers\n{", "other\n{}"}) say(master, broken);
  EXPECT_FALSE(list.masterReplied());
  say(master, "servers\n{}");
  EXPECT_TRUE(list.masterReplied());
  say(master, R"(servers
{"servers":["1.2.3.4:1","1.2.3.4:1",7,"1.2.3.4","1.2.3.4:5:6","host:1","1.2.3.4:70000"]})");
  EXPECT_EQ(addresses(), (std::vector<std::string>{"1.2.3.4:1", "1.2.3.4:70000"}));
  EXPECT_EQ(list.servers()[1].port, 4464);
  EXPECT_EQ(probes, 2);
}

TEST_F(ServerListTest, TakesEachAnswerOnce) {
  list.nextCycle(master, 0);
  say(master, "servers\n{\"servers\":[\"1.2.3.4:1\"]}", 100);
  auto server = at("1.2.3.4", 1);
  for (auto* t : {"2", "\"1\"", "1.5", "null"}) say(server, "info\n{\"t\":" + std::string(t) + ",\"name\":\"no\"}", 110);
  say(at("1.2.3.4", 2), R"(info
{"t":1,"name":"no"})",
      110);
  EXPECT_EQ(list.servers()[0].ping, -1);
  say(server, "info\n{\"t\":1,\"name\":\"Alpha\",\"players\":7}", 130);
  say(server, "info\n{\"t\":1,\"name\":\"late\"}", 140);
  EXPECT_EQ(list.servers()[0].name, "Alpha");
  EXPECT_EQ(list.servers()[0].players, 7);
  EXPECT_EQ(list.servers()[0].ping, 30);
  list.nextCycle(master, 3000);
  EXPECT_EQ(list.servers()[0].ping, 30);  // while the new probe is out
  list.nextCycle(master, 6000);
  EXPECT_EQ(list.servers()[0].ping, -1);
  list.nextCycle(master, 9000);  // the master no longer lists it
  EXPECT_TRUE(list.servers().empty());
}

TEST(ServerBrowserThreads, ShowsTheMastersServersByName) {
  EmptyApp program;
  engine::TestApp app(program, {.pictures = false});
  FakeServer beta, alpha, master;  // the game asks the one that was made last
  beta.name = "beta";
  alpha.name = "Alpha";
  master.servers = {beta.servers[0], "127.0.0.1:9", alpha.servers[0]};
  auto* browser = ServerBrowser::getInstance();
  browser->start();
  auto names = [&] {
    std::vector<std::string> all;
    for (auto& server : browser->servers())
      if (server.ping >= 0 || server.name.empty()) all.push_back(server.name);
    return all;
  };
  EXPECT_TRUE(app.waitFor([&] { return names() == std::vector<std::string>{"", "Alpha", "beta"}; }));
  EXPECT_TRUE(browser->masterAnswered());
  master.servers = {alpha.servers[0]};
  EXPECT_TRUE(app.waitFor([&] { return names() == std::vector<std::string>{"Alpha"}; }));
  browser->stop();
  EXPECT_FALSE(browser->masterAnswered());
}
