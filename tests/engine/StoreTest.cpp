#include "engine/Store.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/loop/TestRig.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

struct Store : testing::Test {
  Store() { saveFolder(root); }
  ~Store() override {
    closeStore();
    fs::remove_all(root);
  }
  fs::path root = fs::temp_directory_path() / ("store-" + std::to_string(getpid()));
};

TEST_F(Store, ConvertsByValue) {
  auto& s = store();
  s.set("date", 1.7e9);
  s.set("id", std::string("9007199254740993"));
  s.set("level", std::string("12. level"));
  s.set("word", std::string("nancy"));
  s.set("big", int64_t(1) << 40);
  s.set("half", .5f);
  s.set("on", true);
  for (int opened = 0; opened < 2; ++opened, closeStore()) {
    EXPECT_EQ(s.get("date", 0), 1700000000);
    EXPECT_EQ(s.get("date", std::string()), "1700000000");
    EXPECT_EQ(s.get("id", int64_t(0)), 9007199254740993);
    EXPECT_EQ(s.get("level", 0), 12);
    EXPECT_EQ(s.get("word", 7.), 0);
    EXPECT_EQ(s.get("big", 0), 2147483647);
    EXPECT_EQ(s.get("half", std::string()), "0.5");
    EXPECT_EQ(s.get("half", 3), 0);
    EXPECT_TRUE(s.get("half", false) && s.get("on", false));
    EXPECT_EQ(s.get("none", 3), 3);
  }
}

TEST_F(Store, KeepsAnyBytesAndForgetsTheErased) {
  const std::string key("k\0\xff'", 4), value = std::string(3 << 20, 'x') + std::string("\0\xfe", 2);
  store().set(key, value);
  store().set("gone", 1);
  store().flush();
  store().erase("gone");
  closeStore();
  EXPECT_EQ(store().get(key, std::string()), value);
  EXPECT_EQ(store().get("k", 5), 5);
  EXPECT_EQ(store().get("gone", 5), 5);
}

// Two values that always belong together are flushed again and again until the program is killed.
TEST_F(Store, LosesNothingFlushedWhenKilled) {
  int reached = 0;
  for (int round = 0; round < 8; ++round) {
    int told[2];
    ASSERT_EQ(pipe(told), 0);
    const pid_t child = fork();
    if (child == 0) {
      for (int n = reached + 1;; ++n) {
        store().set("n", n);
        store().set("text", std::string(5000, 'a') + std::to_string(n));
        store().flush();
        if (write(told[1], &n, sizeof n) < 0) _exit(1);
      }
    }
    close(told[1]);
    int n = 0;
    while (n < reached + 20 * (round + 1) && read(told[0], &n, sizeof n) > 0) continue;
    kill(child, SIGKILL);
    while (read(told[0], &n, sizeof n) > 0) continue;
    close(told[0]);
    waitpid(child, nullptr, 0);
    reached = store().get("n", 0);
    EXPECT_GE(reached, n);
    EXPECT_GT(n, 0);
    EXPECT_EQ(store().get("text", std::string()), std::string(5000, 'a') + std::to_string(reached));
    closeStore();
  }
}

TEST_F(Store, SavesWhatItCanOfADamagedFile) {
  for (int i = 0; i < 200; ++i) store().set("key" + std::to_string(i), std::string(1000, 'v'));
  closeStore();
  std::fstream file(root / "store.db", std::ios::in | std::ios::out);
  file.seekp(fs::file_size(root / "store.db") / 2);
  file << std::string(20000, '\x7f');
  file.close();
  EXPECT_EQ(store().get("key0", std::string()), std::string(1000, 'v'));
  store().set("new", 1);
  closeStore();
  EXPECT_EQ(store().get("new", 0), 1);
  EXPECT_EQ(store().get("key0", std::string()), std::string(1000, 'v'));
}

TEST_F(Store, BeginsAnewWhenTheFileIsNoDatabase) {
  std::ofstream(root / "store.db") << std::string(5000, '?');
  EXPECT_EQ(store().get("a", 5), 5);
  store().set("a", 1);
  closeStore();
  EXPECT_EQ(store().get("a", 5), 1);
}

TEST_F(Store, WorksInMemoryUntilTheFileCanBeWritten) {
  fs::remove_all(root);
  std::ofstream(root) << "no folder";
  store().set("a", 1);
  store().flush();
  EXPECT_EQ(store().get("a", 0), 1);
  fs::remove(root);
  fs::create_directory(root);
  closeStore();
  EXPECT_EQ(store().get("a", 0), 1);
}

}  // namespace
