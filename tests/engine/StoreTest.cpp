#include "engine/Store.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>

#include "engine/Files.h"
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
  fs::path root = fs::temp_directory_path() / ("store 100%25 #1? " + std::to_string(getpid()));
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
      close(told[0]);  // so that its next write ends it once the test is over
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

struct DamagedStore : Store {
  DamagedStore() {
    for (int i = 0; i < rows; ++i) store().set(std::to_string(first + i), value);
    closeStore();
    sound = readPath(file);
  }
  void damage(size_t firstPage, size_t pages) const {
    std::string bytes = sound;
    bytes.replace(firstPage * page, pages * page, pages * page, '\x7f');
    std::ofstream(file) << bytes;
  }
  bool has(int key) const { return store().get(std::to_string(key), std::string()) == value; }
  int left() const {
    int found = 0;
    for (int i = 0; i < rows; ++i) found += has(first + i);
    return found;
  }
  static constexpr int first = 100, rows = 40;
  static constexpr size_t page = 4096;
  const std::string file = root / "store.db", value = std::string(1000, 'v');
  std::string sound;
};

TEST_F(DamagedStore, LosesNothingByABadPage) {
  for (size_t bad = 0; bad < sound.size() / page; ++bad) {
    SCOPED_TRACE(bad);
    damage(bad, 1);
    EXPECT_EQ(left(), rows);
    store().set("new", 1);
    closeStore();
    EXPECT_EQ(left(), rows);
    EXPECT_EQ(store().get("new", 0), 1);
    closeStore();
  }
}

// From now on the disk fails to read what is damaged.
void breakDisk() {
  auto* files = sqlite3_vfs_find(nullptr);
  using Read = ssize_t (*)(int, void*, size_t, off_t);
  static const auto really = Read(files->xGetSystemCall(files, "pread64"));
  const Read read = [](int file, void* into, size_t size, off_t at) {
    const ssize_t got = really(file, into, size, at);
    if (got <= 0 || *static_cast<const char*>(into) != '\x7f') return got;
    errno = EIO;
    return ssize_t(-1);
  };
  files->xSetSystemCall(files, "pread64", sqlite3_syscall_ptr(read));
}

TEST_F(DamagedStore, LosesNothingByAPageThatTheDiskCannotRead) {
  breakDisk();
  for (size_t bad = 0; bad < sound.size() / page; ++bad) {
    SCOPED_TRACE(bad);
    damage(bad, 1);
    EXPECT_EQ(left(), rows);
    closeStore();
  }
}

TEST_F(DamagedStore, IsLeftForTheNextStartWhenTheDiskReadsNothingOfIt) {
  breakDisk();
  for (const std::string later : {"well again", "as bad", "reads zeros"}) {
    SCOPED_TRACE(later);
    const bool forGood = later != "well again";
    damage(1, sound.size() / page - 1);
    const std::string before = readPath(file);
    EXPECT_EQ(left(), 0);
    EXPECT_EQ(store().get("new", 0), 0);
    store().set("new", 1);
    store().flush();
    EXPECT_TRUE(readPath(file) == before);
    if (!forGood) damage(0, 0);
    if (later == "reads zeros") std::ofstream(file) << std::string(sound.size(), '\0');  // its bad sectors were replaced
    closeStore();
    EXPECT_EQ(left(), forGood ? 0 : rows);
    EXPECT_EQ(store().get("new", 0), forGood) << "only what the disk never reads again gives way to it";
    store().set("new", 2);
    closeStore();
    EXPECT_EQ(store().get("new", 0), 2);
    closeStore();
  }
}

TEST_F(DamagedStore, KeepsWhatIsSoundOnEitherSideOfTheDamage) {
  damage(sound.size() / page / 2, 5);
  for (int start = 0; start < 2; ++start, closeStore()) EXPECT_TRUE(has(first) && has(first + rows - 1));
}

TEST_F(DamagedStore, OutlivesAKillAmidItsRescue) {
  for (const size_t pages : {0, 1, 4, 16, 64}) {
    SCOPED_TRACE(pages);
    damage(1, 1);
    const pid_t child = fork();
    if (child == 0) {
      const rlimit deadly{pages * page, pages * page};  // the write that goes beyond it kills the process
      setrlimit(RLIMIT_FSIZE, &deadly);
      store().has("");
      _exit(0);
    }
    waitpid(child, nullptr, 0);
    EXPECT_EQ(left(), rows);
    closeStore();
  }
}

TEST_F(Store, BeginsAnewWhenTheFileIsNoDatabase) {
  std::ofstream(root / "store.db") << std::string(5000, '?');
  EXPECT_EQ(store().get("a", 5), 5);
  store().set("a", 1);
  closeStore();
  EXPECT_EQ(store().get("a", 5), 1);
}

TEST_F(Store, WorksInMemoryUntilTheFileCanBeWritten) {
  store().set("kept", 1);
  closeStore();
  signal(SIGXFSZ, SIG_IGN);
  rlimit before;
  getrlimit(RLIMIT_FSIZE, &before);
  const rlimit full{0, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  EXPECT_EQ(store().get("kept", 0), 1);
  store().set("a", 1);
  store().flush();
  setrlimit(RLIMIT_FSIZE, &before);
  EXPECT_EQ(store().get("a", 0), 1);
  closeStore();
  EXPECT_EQ(store().get("a", 0), 1);
}

// After a disk error the system may make the disk read-only.
TEST_F(Store, CanBeReadWhereNothingCanBeWritten) {
  constexpr uid_t player = 65534;  // not root, whom permissions don't stop
  if (getuid() == 0) { ASSERT_EQ(chown(root.c_str(), player, player), 0); }
  const auto inChild = [](const std::function<void()>& play) {
    const pid_t child = fork();
    if (child == 0) {
      if (getuid() == 0) { EXPECT_EQ(setuid(player), 0); }
      play();
      _exit(HasFailure());
    }
    int status = -1;
    waitpid(child, &status, 0);
    return status == 0;
  };
  const auto allowWriting = [&](bool allowed) {
    for (const auto& file : fs::directory_iterator(root)) fs::permissions(file, fs::perms(allowed ? 0644 : 0444));
    fs::permissions(root, fs::perms(allowed ? 0755 : 0555));
  };
  for (const int run : {1, 2}) {
    SCOPED_TRACE(run);
    EXPECT_TRUE(inChild([&] {
      store().set("kept", run);
      store().flush();
      if (run == 2) closeStore();  // the first one was killed, and its log is still there
    }));
    allowWriting(false);
    EXPECT_TRUE(inChild([&] {
      EXPECT_EQ(store().get("kept", 0), run);
      store().set("later", run);
      store().flush();
      allowWriting(true);
      store().flush();
    }));
    EXPECT_EQ(store().get("later", 0), run);
    closeStore();
  }
}

TEST_F(Store, KeepsWhatItCouldNotReadAtFirst) {
  for (const char* key : {"kept", "replaced", "erased"}) store().set(key, 1);
  closeStore();
  const fs::path away = root.string() + "-away";
  fs::rename(root, away);
  testing::internal::CaptureStderr();
  EXPECT_EQ(store().get("kept", 5), 5);
  store().set("replaced", 2);
  store().erase("erased");
  for (int i = 0; i < 3; ++i) store().flush();
  const std::string told = testing::internal::GetCapturedStderr();
  EXPECT_EQ(std::ranges::count(told, '\n'), 1) << told;
  fs::rename(away, root);
  store().flush();
  EXPECT_EQ(store().get("kept", 5), 1);
  closeStore();
  EXPECT_EQ(store().get("kept", 5), 1);
  EXPECT_EQ(store().get("replaced", 5), 2);
  EXPECT_EQ(store().get("erased", 5), 5);
}

TEST_F(Store, WaitsForAnotherProgramAtTheStart) {
  store().set("a", 1);
  closeStore();
  int told[2];
  ASSERT_EQ(pipe(told), 0);
  const pid_t other = fork();
  if (other == 0) {
    const int file = open((root / "store.db").c_str(), O_RDWR);
    _exit(lockf(file, F_LOCK, 0) || write(told[1], "!", 1) != 1 || usleep(2'500'000));
  }
  char held = 0;
  ASSERT_EQ(read(told[0], &held, 1), 1);
  EXPECT_EQ(store().get("a", 5), 1);
  waitpid(other, nullptr, 0);
}

TEST_F(Store, LeavesNoTraceOfASecret) {
  const std::string secret = "correct horse battery staple";
  const auto found = [&] {
    return std::ranges::any_of(fs::directory_iterator(root),
                               [&](const auto& e) { return readPath(e.path()).find(secret) != std::string::npos; });
  };
  std::ofstream(root / "store.db") << secret;  // damaged, and set aside
  store().set("password", secret);
  store().flush();
  EXPECT_TRUE(found());
  store().eraseSecret("password");
  store().flush();
  EXPECT_FALSE(found());
}

}  // namespace
