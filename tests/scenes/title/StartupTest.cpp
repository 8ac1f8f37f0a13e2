// The road from the icon to the home page, tap by tap.
#include "Startup.h"

#include "Restarts.h"
#include "platform/Activity.h"

namespace {

// In each shape of frame, and in several languages.
struct Road : testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(Language, Road, testing::Values("en", "de", "tr", "ru", "ar"), [](auto& info) { return info.param; });

TEST_P(Road, LeadsAFreshInstallToTheHomePage) {
  const std::map<std::string, float> widths{{"de", 960}, {"tr", 1600}};
  platform::activity().answer("getCountryCode", [](auto&) { return "DE"; });  // where the player is asked first
  FakeServer server;
  Startup t(server, {.size = {widths.contains(GetParam()) ? widths.at(GetParam()) : 1280, 720}, .language = GetParam()});
  const auto expect = [&](const char* text, const char* picture) {
    EXPECT_TRUE(t.sees(text)) << text;
    t.step(20);  // it springs open
    t.keepPicture(GetParam() + "-" + picture);
  };
  expect("Terms of Service", "01-terms");
  t.tap("Accept");
  expect("Consent Notice", "02-consent");
  t.tap("Deny");
  expect("Stand-in", "03-servers");
  t.tap("IP:Port");
  expect("Server Address", "04-address");
  t.tap("Connect");
  expect("Tap to play", "05-title");
  t.tap("Tap to play");
  expect("New Player", "06-register");
  t.tap("Log In");
  expect("Sign In", "07-login");
  t.tap("Password");
  t.type("Secret");
  expect("Sign In", "07b-login");
  t.back();
  t.tap("New Player");
  expect("Enter Your Username", "08-signup");
  t.tap("Username");
  t.type("Grace");
  expect("Grace", "08b-signup");
  t.tap("Okay");
  t.keepPicture(GetParam() + "-09-login");
  ASSERT_TRUE(t.arrivesOn(pages::Modes));
  t.keepPicture(GetParam() + "-10-home");
}

TEST(NextStart, AsksForNeitherNameNorPassword) {
  const Restarts game;
  const auto visit = [&](const std::function<void(Startup&)>& play) {
    game.run([&] {
      FakeServer server(game.address);
      Startup t(server, game.device());
      t.enter();
      play(t);
      EXPECT_TRUE(t.arrivesOn(pages::Modes));
    });
  };
  visit([](Startup& t) {
    t.tap("New Player");
    t.fill("Username", "Grace");
    t.tap("Okay");
  });
  visit([](Startup&) {});
}

}  // namespace
