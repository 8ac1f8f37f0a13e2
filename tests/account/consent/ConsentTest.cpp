#include "Startup.h"
#include "account/consent/UserConsentManager.h"
#include "core/Stored.h"
#include "engine/Files.h"
#include "engine/Keys.h"
#include "platform/Activity.h"

namespace {

struct Consent : Startup {
  void beginIn(const char* country) {
    platform::activity().answer("getCountryCode", [country](auto&) { return country; });
    begin();
  }
  // What the advertisers' software was told: in Europe, and allowed.
  std::vector<platform::Value> told() {
    for (auto& call : platform::activity().calls)
      if (call.name == "initAdvertisement") return call.args;
    return {};
  }
  const Stored<int> answer{"consentState"};
};

TEST_F(Consent, IsAskedForOnceInEurope) {
  beginIn("DE");
  tap("Accept");
  t->key(engine::keycode::back, true);
  t->key(engine::keycode::back, false);
  ASSERT_TRUE(see("Consent Notice"));  // which the back key does not close
  tap("Deny");
  ASSERT_TRUE(arrive("Splash"));
  EXPECT_EQ(answer, 1);
  EXPECT_EQ(told(), (std::vector<platform::Value>{1, 0}));

  delegate()->page("Intro");  // a second run, as after a clash of two devices
  ASSERT_TRUE(see("Play Offline"));

  int asked = 0;  // the friends screen asks again
  UserConsentManager::getInstance()->showPermissionPopup([&] { ++asked; });
  tap("Accept");
  ASSERT_TRUE(see("Consent Notice"));
  tap("Accept");
  EXPECT_EQ(asked, 1);
  EXPECT_EQ(answer, 2);
}

TEST_F(Consent, IsTakenForGrantedElsewhere) {
  beginIn("de");
  ASSERT_TRUE(arrive("Splash"));
  EXPECT_EQ(answer, 2);
  EXPECT_EQ(told(), (std::vector<platform::Value>{0, 1}));
}

TEST_F(Consent, LinksLeadToThePagesThatAreSet) {
  beginIn("FR");
  tap("Privacy Policy");
  ASSERT_TRUE(see("This page is not available."));
  tap("Okay");
  engine::writeFile("legal.json", R"({"terms":"https://example.org/terms"})");
  t->tap(t->find("terms"));
  EXPECT_TRUE(see("https://example.org/terms"));
}

}  // namespace
