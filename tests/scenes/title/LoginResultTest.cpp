#include "scenes/title/LoginResult.h"

#include "Startup.h"
#include "core/Commands.h"
#include "core/Stored.h"
#include "scenes/title/Splash.h"
#include "social/friends/Api.h"

namespace {

struct LoginResult : StartupAtServer {
  void take(const char* result) { takeLoginResult(Json::parse(result)); }
};

TEST_F(LoginResult, GoesWhereItBelongs) {
  auto& d = *delegate();
  auto bonusDue = [](int type) { return Stored<int>(sformat("comeBackStatus_%i_claim", type)).get(); };
  date(1'800'000'000);
  take(R"({"serverCountry":"DK","kurbanBundleRemainingTime":60,"daysSinceLastLogin":4,"usernameChangePrice":50,
           "usernameChangeCurrency":"gold","debugball":true,"debughead":1})");
  EXPECT_EQ(UserSettings::getInstance()->getCountry(), "DK");
  EXPECT_EQ(UserSettings::getInstance()->serverCountry, "DK");
  EXPECT_TRUE(d.specialBundleActive);
  EXPECT_EQ(d.specialBundleEndTime, 1'800'000'060);
  EXPECT_TRUE(Stored<bool>("specialThemeActive"));
  EXPECT_EQ(bonusDue(1), 1);
  EXPECT_EQ(d.number("usernameChangePrice"), 50);
  EXPECT_EQ(d.number("usernameChangeGold"), 1);
  EXPECT_TRUE(d.debugBall);
  EXPECT_FALSE(d.debugHead);

  d.justLoggedIn = true;
  take(R"({"daysSinceLastLogin":7,"usernameChangeCurrency":"Gold"})");
  EXPECT_EQ(UserSettings::getInstance()->getCountry(), "DK");
  EXPECT_FALSE(d.specialBundleActive);
  EXPECT_FALSE(Stored<bool>("specialThemeActive"));
  EXPECT_EQ(bonusDue(2), 0);
  EXPECT_EQ(d.number("usernameChangeGold"), 0);
  EXPECT_FALSE(d.debugBall);
}

TEST_F(LoginResult, IsFollowedByTheDownloadWhichTellsHowFarItIs) {
  UserSettings::getInstance()->setLoggedIn(true, "ada", "Secret7");
  server.mute(command::catalogue);
  enter();
  ASSERT_TRUE(comes([&] { return server.times(command::catalogue) > 0; }));
  const std::pair<float, const char*> cases[] = {{-3, "%0"}, {0, "%0"}, {37.9f, "%37"}, {100, "%100"}, {250, "%100"}};
  for (auto [percent, shown] : cases) {
    dynamic_cast<Splash&>(*Page::current()).showDownload(percent);
    EXPECT_TRUE(findText(std::string("Downloading ") + shown)) << percent;
  }
}

}  // namespace
