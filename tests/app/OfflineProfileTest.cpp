#include "core/OfflineProfile.h"

#include <gtest/gtest.h>

#include "engine/Files.h"
#include "engine/Testing.h"
#include "net/SocketTCP.h"
#include "net/TestController.h"

namespace {

// In offline play, with defaults of the test's own.
class OfflinePlay : public testing::Test {
 protected:
  struct Offline : TestController {
    bool answerOffline(SocketTCP& socket, int command, std::string_view body) override {
      return OfflineProfile::getInstance()->answer(socket, command, body);
    }
  };
  OfflinePlay() {
    controller.lobby = &socket;
    controller.offline = true;
    engine::searchPaths({});
    begin(R"({"config":{"features":{"skills":false,"news":false},"skillLevels":{"move":0,"jump":15,"kick":7}},
              "store":{"head":{"3":"","8":"","12":5},"gozluk":{"100":""},"available":{}},
              "products":[1,2],"powerups":["freeze","bomb"]})");
  }
  void begin(std::string defaults) {
    engine::writeFile("offline.json", defaults);
    OfflineProfile::getInstance()->load();
  }
  std::string ask(int command, std::string body = "") {
    std::string answer = "silence";
    socket.request({.id = command,
                    .body = std::move(body),
                    .reply = [&](int, const char* text) { answer = text; },
                    .onSilence = [&] { answer = "none"; }});
    app.step(2);
    return answer;
  }
  Json result(int command, std::string body = "") { return Json::parse(ask(command, std::move(body))).object("result"); }

  EmptyApp program;
  engine::TestApp app{program, {.pictures = false}};
  Offline controller;
  SocketTCP socket{controller};
};

}  // namespace

TEST_F(OfflinePlay, AnswersWhatTheGameNeedsToRun) {
  EXPECT_EQ(result(106).dump(), R"({"skillLevels":{"move":0,"jump":15,"kick":7},"features":{"news":false,"skills":true}})");
  EXPECT_EQ(result(150).object("head").dump(), R"({"3":"","8":"","12":5})");
  Json profile = result(5601);
  EXPECT_EQ(profile.text("user.username"), "Player");
  EXPECT_EQ(profile.text("user.gold"), "100000");
  EXPECT_EQ(profile.object("skill").dump(), R"({"move":{"level":1},"jump":{"level":10},"kick":{"level":7},"scale":{"level":1}})");
  EXPECT_EQ(result(6020).number("permanent.stadiumFlag", -1), -1);
  EXPECT_TRUE(result(6020).flag("permanent.stadiumFlag"));
  EXPECT_EQ(result(6020).number("x2_gold"), 315360000);
  EXPECT_EQ(result(6100).array("purchases")[0].dump(), R"({"object":"head","purchase":[3,8,12]})");
  EXPECT_EQ(result(6100).array("purchases").size(), 7u);
  EXPECT_EQ(result(7000).dump(), R"({"freeze":99,"bomb":99})");
  EXPECT_EQ(result(151, "not JSON").dump(), R"({"products":[{"id":1,"diamond":0},{"id":2,"diamond":0}]})");
  EXPECT_EQ(result(7510).number("userCharData.kick.level"), 7);
  EXPECT_EQ(result(7510).number("config.scale.9.price", -1), 0);
  for (int refused : {6101, 7517, 7511, 7512, 7514}) EXPECT_EQ(Json::parse(ask(refused)).text("status"), "error") << refused;
  for (int unanswered : {9100, 5613, 7109, 5602}) EXPECT_EQ(ask(unanswered), "none") << unanswered;
}

TEST_F(OfflinePlay, KeepsWhatThePlayerChanges) {
  const auto restart = [this] { begin(""); };  // without the defaults; after each change, because the next one would save it, too
  socket.cmdJSON(5602, R"({"headId":8,"yakaId":4,"gozlukId":100})");
  EXPECT_EQ(result(5601).number("preferences.headid"), 8);
  socket.cmdJSON(5602, R"({"headId":12,"yakaId":0})");  // not the player's
  restart();
  EXPECT_EQ(ask(7519, R"({"skill":"kick","level":25})"), R"({"status":"ok","result":{"level":10,"maxLevel":10}})");
  restart();
  EXPECT_EQ(Json::parse(ask(7519, R"({"skill":"fly","level":2})")).text("error"), "unknown skill");
  ask(151, R"({"productID":"stadiumJersey","color":3})");
  restart();
  OfflineProfile::getInstance()->setUsername("Ada");
  restart();

  Json profile = result(5601);
  EXPECT_EQ(profile.text("user.username"), "Ada");
  EXPECT_EQ(profile.object("preferences").dump(),
            R"({"headid":8,"yakaid":0,"kramponid":0,"sapkaid":0,"gozlukid":0,"kuyrukid":0,"kombinid":0})");
  EXPECT_EQ(profile.number("skill.kick.level"), 10);
  EXPECT_EQ(result(6020).number("stadiumJersey_color"), 3);
  EXPECT_EQ(result(106).dump(), R"({"features":{"skills":true}})");
  EXPECT_EQ(result(6100).array("purchases")[0].dump(), R"({"object":"head","purchase":[]})");
}

TEST_F(OfflinePlay, TakesOnlyWholeNumbers) {
  socket.cmdJSON(5602, R"({"headId":3})");
  for (std::string other : {R"("8")", "8.5", "true", "null"}) {
    EXPECT_EQ(Json::parse(ask(7519, R"({"skill":"kick","level":)" + other + "}")).text("error"), "unknown skill") << other;
    socket.cmdJSON(5602, R"({"headId":)" + other + "}");
    ask(151, R"({"productID":"stadiumJersey","color":)" + other + "}");
    EXPECT_EQ(result(5601).number("preferences.headid"), 3) << other;
    EXPECT_EQ(result(6020).number("stadiumJersey_color"), 1) << other;
  }
}
