// The road from the icon to the home page, tap by tap.
#include "Startup.h"

#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "Sight.h"
#include "platform/Activity.h"

namespace {

// A fresh install in Germany, where the player is asked first, up to the home page.
void play(Startup& s) {
  auto& t = *s.t;
  ASSERT_TRUE(s.see("Terms of Service"));
  s.shot("01-terms");
  s.tap("Accept");
  ASSERT_TRUE(s.see("Consent Notice"));
  s.shot("02-consent");
  s.tap("Deny");
  ASSERT_TRUE(s.see("Stand-in"));
  s.shot("03-servers");
  s.tap(tr("IP:Port"));
  ASSERT_TRUE(s.see(tr("Server Address")));
  s.shot("04-address");
  s.tap(tr("Connect"));
  ASSERT_TRUE(s.see(tr("Tap to play")));
  t.step(200);
  s.shot("05-title");
  t.tap(engine::frame() * .8f);
  ASSERT_TRUE(s.see(tr("New Player")));
  s.shot("06-register");
  s.tap(tr("Log In"));
  ASSERT_TRUE(s.see(tr("Sign In")));
  s.shot("07-login");
  t.tap(t.findText(tr("Password")));
  t.type("Secret");
  t.step(20);
  s.shot("07b-login");
  t.key(sight::backKey, true);
  t.key(sight::backKey, false);
  t.step(10);
  s.tap(tr("New Player"));
  ASSERT_TRUE(s.see(tr("Enter Your Username")));
  s.shot("08-signup");
  t.tap({engine::frame().x * .5f, engine::frame().y * .48f});
  t.type("Ada");
  t.step(20);
  s.shot("08b-signup");
  s.tap(tr("Okay"));
  s.shot("09-login");
  ASSERT_TRUE(s.arrive("Modes"));
  s.shot("10-home");
}

// In each shape of frame, and in several languages.
struct Road : Startup, testing::WithParamInterface<std::string> {};
INSTANTIATE_TEST_SUITE_P(Language, Road, testing::Values("en", "de", "tr", "ru", "ar"), [](auto& info) { return info.param; });

TEST_P(Road, LeadsAFreshInstallToTheHomePage) {
  const std::map<std::string, float> widths{{"de", 960}, {"tr", 1600}};
  prefix = GetParam() + "-";
  platform::activity().answer("getCountryCode", [](auto&) { return "DE"; });
  begin({.size = {widths.contains(GetParam()) ? widths.at(GetParam()) : 1280, 720}, .language = GetParam()});
  play(*this);
}

// One visit of the program.
struct Visit : Startup {
  explicit Visit(const std::string& folder) : Startup(address(getppid())) { begin({.data = folder}); }
  // The account belongs to the server's address, which has to stay the same.
  static std::string address(int pid) { return "127.201." + std::to_string(pid / 250 % 250) + "." + std::to_string(pid % 250); }
  void TestBody() override {}
};

TEST(NextStart, AsksForNeitherNameNorPassword) {
  char folder[] = "/tmp/brisko-XXXXXX";
  ASSERT_TRUE(mkdtemp(folder));
  auto inAProcessOfItsOwn = [&](const std::function<void(Visit&)>& play) {
    const pid_t child = fork();
    if (!child) {
      Visit visit(folder);
      play(visit);
      _exit(testing::Test::HasFailure());
    }
    int status = -1;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, 0);
  };
  inAProcessOfItsOwn([](Visit& visit) {
    visit.connect();
    visit.tapTitle();
    visit.tap("New Player");
    ASSERT_TRUE(visit.see("Username"));
    visit.t->tap(visit.t->findText("Username"));
    visit.t->type("Grace\n");
    visit.tap("Okay");
    EXPECT_TRUE(visit.arrive("Modes"));
  });
  inAProcessOfItsOwn([](Visit& visit) {
    visit.connect();
    visit.tapTitle();
    EXPECT_TRUE(visit.arrive("Modes"));
    EXPECT_EQ(UserSettings::getInstance()->username, "grace");
  });
  std::filesystem::remove_all(folder);
}

}  // namespace
