#include "core/UserSettings.h"

#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <limits>
#include <random>
#include <thread>

#include "account/login/Login.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/Json.h"
#include "core/Stored.h"
#include "engine/Files.h"
#include "engine/Testing.h"
#include "net/ServerSettings.h"
#include "platform/SecureStore.h"

namespace {

struct Silent : engine::App {
  bool onStart() override { return true; }
};

struct Settings : testing::Test {
  Silent app;
  engine::TestApp t{app, {.pictures = false}};
  UserSettings* user = UserSettings::getInstance();
};

std::string contentsOf(const std::string& folder) {
  std::string all;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    std::ifstream in(file.path(), std::ios::binary);
    if (file.is_regular_file()) all.append(std::istreambuf_iterator<char>(in), {});
  }
  return all;
}

}  // namespace

TEST_F(Settings, TakeTheValueOfAnother) {
  Stored<int> best("best"), latest("latest", 7);
  best = latest;
  EXPECT_EQ(Stored<int>("best"), 7);
}

TEST_F(Settings, GiveBackWhatTheyTake) {
  for (int n : {0, 1, -7, 999, std::numeric_limits<int>::max(), std::numeric_limits<int>::min()}) {
    user->setGold(n);
    user->setDiamond(n);
    EXPECT_EQ(user->getGold(), n);
    EXPECT_EQ(user->getDiamond(), n);
  }
  user->setStyle({.head = 1, .yaka = 2, .krampon = 3, .sapka = 4, .gozluk = 105, .kuyruk = 6, .kombin = 0});
  EXPECT_EQ(user->getStyle(), (FPlayerStyle{.head = 1, .yaka = 2, .krampon = 3, .sapka = 4, .gozluk = 105, .kuyruk = 6}));
  user->setKombin(7);
  EXPECT_EQ(user->getStyle(), (FPlayerStyle{.sapka = -1, .gozluk = -1, .kuyruk = -1, .kombin = 7}));
  for (int days : {1, 2, 3, 4, 1}) {
    user->setSpecialBundleNextShowTime();
    EXPECT_EQ(user->getSpecialBundleNextShowTime(), days * 86400);
  }
  Stored<double>("specialBundleNextShowTime") = engine::wholeEpochSeconds() + 5 * 86400;  // longer than any pause
  EXPECT_EQ(user->getSpecialBundleNextShowTime(), 0);
  EXPECT_TRUE(user->canShowFreeGoldAfterNotEnoughGold());
  delegate()->pageState = pages::Game;
  EXPECT_FALSE(user->canShowFreeGoldAfterNotEnoughGold());
}

TEST_F(Settings, TakeOfAProfileWhatItTells) {
  const auto take = [&](const char* result) { user->applyProfile(Json::parse(result)); };
  take(R"({"stats":{"win":4,"average":2},"user":{"id":"12","gold":"12abc","diamond":"","supporters":"7","specialBundle":3},
           "preferences":{"headid":5,"kombinid":9}})");
  EXPECT_EQ(user->getWin(), 4);
  EXPECT_EQ(user->getUserID(), "12");
  EXPECT_EQ(user->getGold(), 12);
  EXPECT_EQ(user->getHead(), 5);
  EXPECT_EQ(user->getKombin(), 9);
  EXPECT_TRUE(delegate()->specialBundleOwned);
  take("{}");
  EXPECT_EQ(user->getGold(), 12);
  EXPECT_EQ(user->getUserID(), "12");
  EXPECT_FALSE(delegate()->specialBundleOwned);
}

TEST_F(Settings, KeepALoginForEachServer) {
  Stored<std::string> host("serverHost");
  Stored<int> port("serverPort");
  const auto choose = [&](const char* name, int number) {
    host = name;
    port = number;
    user->loadLogin();
  };
  choose("a.example", 1433);
  user->setLoggedIn(true, "ada", "Open Sesame");
  EXPECT_TRUE(user->passwordMatches("Open Sesame"));
  EXPECT_FALSE(user->passwordMatches("open sesame") || user->passwordMatches(""));
  askedNames().add("grace");
  choose("a.example", 1434);
  EXPECT_FALSE(user->loggedIn || user->passwordMatches("Open Sesame"));
  user->setLoggedIn(true, "ada", "another");
  EXPECT_TRUE(askedNames().all().empty());
  choose("wss://b.example", 1);
  user->setLoggedIn(true, "bob", "b0b");
  choose("wss://b.example", 2);  // its port stands in the address
  EXPECT_EQ(user->username + user->password, "bobb0b");
  choose("a.example", 1433);
  EXPECT_EQ(user->username + user->password, "adaOpen Sesame");
  user->resetDefaults();
  choose("wss://b.example", 1);
  EXPECT_TRUE(user->loggedIn);
  choose("a.example", 1433);
  EXPECT_FALSE(user->loggedIn);
}

TEST(OldSettings, MoveTheLoginOfAllServersToTheFirst) {
  const std::string folder = std::filesystem::temp_directory_path() / ("old-" + std::to_string(getpid()));
  Silent app;
  {
    engine::TestApp before(app, {.pictures = false, .data = folder});
    Stored<bool>("loggedIn") = true;
    Stored<std::string>("username") = "ada";
    Stored<std::string>("password") = "Open Sesame";
  }
  EXPECT_NE(contentsOf(folder).find("Open Sesame"), std::string::npos);
  engine::TestApp t(app, {.pictures = false, .data = folder});
  const auto* user = UserSettings::getInstance();
  EXPECT_EQ(user->username, "ada");
  EXPECT_TRUE(user->passwordMatches("Open Sesame"));
  EXPECT_FALSE(Stored<bool>("loggedIn"));
  EXPECT_EQ(contentsOf(folder).find("Open Sesame"), std::string::npos);
  std::filesystem::remove_all(folder);
}

TEST(OldSettings, TellTheNameOfALoginAndWhoseTheyAre) {
  Silent app;
  engine::TestApp t(app, {.pictures = false});
  auto* user = UserSettings::getInstance();
  user->setLoggedIn(true, "ada", "Open Sesame");
  const std::string place = "login/" + chosenServer() + "/";
  std::string kept = platform::secretGet(place + "password");
  kept.erase(kept.find(std::string("ada\0", 4)), 4);
  platform::secretPut(place + "password", kept);
  Stored<bool>(place + "loggedIn") = true;
  Stored<std::string>(place + "username") = "Ada";
  Stored<int>("winseries") = 3;

  user->loadLogin();
  EXPECT_EQ(user->username + user->password, "AdaOpen Sesame");
  EXPECT_TRUE(user->passwordMatches("Open Sesame"));
  Stored<int> wins(Of::Account, "winseries");
  EXPECT_EQ(wins, 3);
  user->resetDefaults();
  EXPECT_EQ(wins, 0);
  EXPECT_FALSE(user->loggedIn);
  EXPECT_EQ(engine::store().keys(place), std::vector<std::string>());
}

TEST(OldSettings, KeepALoginThatCannotBeMoved) {
  Silent app;
  engine::TestApp t(app, {.pictures = false});
  Stored<bool>("loggedIn") = true;
  Stored<std::string>("username") = "ada";
  Stored<std::string>("password") = "Open Sesame";
  engine::writeFile("secrets", "in the way of the folder");
  auto* user = UserSettings::getInstance();
  EXPECT_EQ(user->username + user->password, "adaOpen Sesame");
  EXPECT_EQ(Stored<std::string>("password").get(), "Open Sesame");
  user->resetDefaults();
  EXPECT_EQ(Stored<std::string>("password").get(), "");
}

// A child takes one reply after the other until it is killed; the next one finds the last of them, whole. A hundred times, in
// four processes side by side.
struct KilledSettings : testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(, KilledSettings, testing::Range(0, 4));

TEST_P(KilledSettings, HoldTheLastReplyAndNoSecret) {
  const std::string folder = std::filesystem::temp_directory_path() / ("killed-" + std::to_string(getpid()));
  auto* taken = static_cast<std::atomic<int>*>(mmap(nullptr, 4096, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  auto play = [&] {
    std::filesystem::create_directories(folder);
    if (!freopen((folder + "/log").c_str(), "a", stdout) || dup2(fileno(stdout), STDERR_FILENO) < 0) return 1;
    Silent app;
    engine::TestApp t(app, {.pictures = false, .data = folder});
    auto* user = UserSettings::getInstance();
    int n = user->getGold();
    if (n < taken[0] || n > taken[0] + 1) return 2;
    if (n > 0 && (user->getDiamond() != 2 * n || user->getWin() != n || user->getHead() != n || user->getUserID() != std::to_string(n)))
      return 3;
    if (n > 0 && user->username + user->password != "adaOpen Sesame") return 4;
    if (n == 0) user->setLoggedIn(true, "ada", "Open Sesame");
    taken[0] = n;
    for (taken[1] = 1;; taken[0] = n) {
      const std::string text = std::to_string(++n);
      user->applyProfile(Json::parse(R"({"stats":{"win":)" + text + R"(},"user":{"id":")" + text + R"(","gold":")" + text +
                                     R"(","diamond":")" + std::to_string(2 * n) + R"("},"preferences":{"headid":)" + text + "}}"));
      AudioManager::getInstance()->setVolume(float(n % 10) / 10);
    }
  };
  std::mt19937 chance(GetParam());
  for (int i = 0; i < 25 || (taken[0] == 0 && i < 500); ++i) {  // on a busy machine many die before their first reply
    taken[1] = 0;
    const pid_t child = fork();
    if (child == 0) {
      prctl(PR_SET_PDEATHSIG, SIGKILL);  // or it would play on after a test that was stopped
      _exit(play());
    }
    int status = 0;
    while (!taken[1] && waitpid(child, &status, WNOHANG) == 0) usleep(500);
    ASSERT_TRUE(taken[1]) << "child " << i << " ended with " << WEXITSTATUS(status) << " after reply " << taken[0];
    usleep(chance() % 30'000);
    kill(child, SIGKILL);
    waitpid(child, &status, 0);
  }
  EXPECT_GT(taken[0], 0);
  const std::string all = contentsOf(folder);
  EXPECT_NE(all.find("settings/user/usernid"), all.npos);
  for (const char* secret :
       {"Open Sesame", "settings/user/gold", "settings/user/diamond", "settings/user/supporters", "settings/user/rank"})
    EXPECT_EQ(all.find(secret), all.npos) << secret;
  std::filesystem::remove_all(folder);
}
