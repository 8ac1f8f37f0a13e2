#include <netinet/in.h>
#include <unistd.h>

#include "engine/Files.h"
#include "engine/loop/TestRig.h"
#include "standin/answers/Progress.h"
#include "store/Customer.h"
#include "store/campaigns/Api.h"
#include "store/campaigns/Commands.h"

namespace {

TEST(Campaign, ShowsItsPictureOrGoesWithoutAWord) {
  Customer t;
  t.web = [](const std::string& url) -> engine::HttpReply {
    if (url.ends_with("good")) return {true, 200, engine::readFile("VARNHOLT/varnholt2.jpg")};
    return url.ends_with("garbled") ? engine::HttpReply{true, 200, "no picture"} : engine::HttpReply{false, 404};
  };
  const std::pair<const char*, bool> cases[] = {{"https://example.org/good", true},
                                                {"https://example.org/gone", false},
                                                {"https://example.org/garbled", false},
                                                {"VARNHOLT/varnholt4.jpg", true},
                                                {"htt.png", false}};
  for (const auto& [picture, shows] : cases) {
    int closed = 0;
    openCampaign(false, picture, CampaignMode::plain, [&] { ++closed; });
    ASSERT_TRUE(t.comes([&] { return closed || t.find("campaign"); })) << picture;
    EXPECT_EQ(closed, !shows) << picture;
    if (shows) t.tap("close");
    EXPECT_TRUE(t.popups() == 0 && closed == 1) << picture;
  }
  t.missing();
}

TEST(Campaign, GivesTheScreenBackWhenItsPictureNeverComes) {
  Customer t;
  const int silent = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{};
  socklen_t size = sizeof address;
  ASSERT_EQ(listen(silent, 1) | getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size), 0);
  engine::testWeb({});
  int closed = 0;
  openCampaign(false, "https://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/", CampaignMode::plain, [&] { ++closed; });
  t.pass(8);
  EXPECT_TRUE(t.find("loading"));
  t.pass(3);
  EXPECT_TRUE(t.popups() == 0 && closed == 1);
  close(silent);
}

TEST(Campaign, TheSponsorsInvitationLeadsToTheRooms) {
  Customer t;
  openCampaign(true, "", CampaignMode::sponsor);
  t.tap("Hemen Katıl");
  EXPECT_EQ(delegate()->pageState, pages::Menu);
}

TEST(Campaign, FollowsTheRewardOfAnEventThatIsComplete) {
  Customer t;
  auto& events = t.server.world.subject<standin::Events>();
  events.announce({.type = "openBag"});
  events.advance(t.server.player(), "openBag");
  openCampaign(true, "campaign/event.jpg");
  ASSERT_TRUE(t.sees("Get Reward"));
  EXPECT_FALSE(t.find("campaign") || t.find("loading"));
  t.tap("Get Reward");
  ASSERT_TRUE(t.comes([&] { return t.find("campaign"); }));
  t.tap("close");
  EXPECT_TRUE(t.rests());
}

TEST(Campaign, ClosesWhenItsEventIsOver) {
  Customer t;
  t.server.world.subject<standin::Events>().announce({.type = "openBag", .steps = 3, .seconds = 600});
  openCampaign(true, "campaign/event.jpg");
  ASSERT_TRUE(t.sees("Remaining Time"));
  EXPECT_TRUE(t.findText("Progress"));
  t.sleep(600);
  EXPECT_TRUE(t.rests());
}

TEST(Promotion, PaysOnceOrSaysWhyNot) {
  Customer t;
  auto enter = [&](const std::string& code) {
    t.tap("Promotion Code");
    t.type(code);
    t.tap("Submit");
  };
  const int gold = t.money().gold;
  openPromotion();
  t.tap("Submit");
  t.server.mute(command::promotionCode);
  enter("a\"b");
  t.tap("Okay");
  EXPECT_EQ(t.server.times(command::promotionCode), 1);
  EXPECT_EQ(t.server.latest(command::promotionCode).text("code"), "a\"b");
  t.server.mute(command::promotionCode, false);
  t.tap("Submit");
  ASSERT_TRUE(t.sees("That code is not valid."));
  t.tap("Okay");

  for (const char* answer : {"Success!", "You have used that code already."}) {
    EXPECT_TRUE(t.popups() == 0);
    openPromotion();
    t.server.delay(command::promotionCode, 1);
    enter("WELCOME");
    t.tap(t.findText("Submit"));  // an impatient player
    ASSERT_TRUE(t.sees(answer));
    t.tap("Okay");
  }
  t.pass(1);
  EXPECT_EQ(t.server.times(command::promotionCode), 4);
  EXPECT_TRUE(t.comes([&] { return t.user().getGold() == gold + 2500; }));
}

}  // namespace
