#include "Startup.h"
#include "account/consent/UserConsentManager.h"
#include "core/Stored.h"
#include "engine/Files.h"
#include "platform/Activity.h"

namespace {

struct PhoneIn {
  explicit PhoneIn(const char* country) {
    platform::activity().answer("getCountryCode", [country](auto&) { return country; });
  }
};

struct Newcomer : PhoneIn, OwnServer, Startup {
  explicit Newcomer(const char* country) : PhoneIn(country), Startup(server) {}

  // What the advertisers' software was told: whether the player is in Europe, and whether he has allowed it.
  static std::vector<platform::Value> told() {
    for (auto& call : platform::activity().calls)
      if (call.name == "initAdvertisement") return call.args;
    return {};
  }
  const Stored<int> answer{"consentState"};
};

TEST(Consent, IsAskedForOnceInEurope) {
  Newcomer t("DE");
  t.tap("Accept");
  t.back();
  ASSERT_TRUE(t.sees("Consent Notice"));  // which the back key does not close
  t.tap("Deny");
  ASSERT_TRUE(t.arrivesOn(pages::Splash));
  EXPECT_EQ(t.answer, 1);
  EXPECT_EQ(t.told(), (std::vector<platform::Value>{1, 0}));

  delegate()->page("Intro");  // a second run, as after a clash of two devices
  ASSERT_TRUE(t.sees("Play Offline"));

  int asked = 0;  // the friends screen asks again
  UserConsentManager::getInstance()->showPermissionPopup([&] { ++asked; });
  t.tap("Accept");
  ASSERT_TRUE(t.sees("Consent Notice"));
  t.tap("Accept");
  EXPECT_EQ(asked, 1);
  EXPECT_EQ(t.answer, 2);
}

TEST(Consent, IsTakenForGrantedElsewhere) {
  Newcomer t("de");
  ASSERT_TRUE(t.arrivesOn(pages::Splash));
  EXPECT_EQ(t.answer, 2);
  EXPECT_EQ(t.told(), (std::vector<platform::Value>{0, 1}));
}

TEST(Consent, LinksLeadToThePagesThatAreSet) {
  Newcomer t("FR");
  t.tap("Privacy Policy");
  t.dismiss("This page is not available.");
  engine::writeFile("legal.json", R"({"terms":"https://example.org/terms"})");
  t.tap("terms");
  EXPECT_TRUE(t.sees("https://example.org/terms"));
}

}  // namespace
