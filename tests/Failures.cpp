#include <gtest/gtest.h>
#include <sanitizer/common_interface_defs.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <utility>

#include "engine/Testing.h"
#include "platform/Activity.h"
#include "standin/World.h"

namespace {

namespace fs = std::filesystem;

std::string nameOf(const testing::TestInfo& test) { return std::string(test.test_suite_name()) + "." + test.name(); }

// A failed test leaves its picture, log and seed in build/check/failed, as they were at the first failure.
// FAILED_TESTS in the environment names another folder.
class FailedTest : public testing::EmptyTestEventListener {
 public:
  static void leaveTrace() {
    if (std::exchange(failed_, true)) return;  // first, since drawing may fail the test once more
    fs::create_directories(fs::path(base_).parent_path());
    engine::TestApp::leaveTrace(base_);
  }

 private:
  static fs::path folder() {
    const char* named = std::getenv("FAILED_TESTS");
    return named ? named : fs::read_symlink("/proc/self/exe").parent_path() / "../check/failed";
  }
  void OnTestStart(const testing::TestInfo& test) override {
    std::string name = nameOf(test);
    std::replace(name.begin(), name.end(), '/', '-');
    base_ = (folder() / name).lexically_normal();
    failed_ = false;
    std::error_code none;
    for (auto* kind : {".png", ".log"}) fs::remove(base_ + kind, none);
  }
  void OnTestPartResult(const testing::TestPartResult& result) override {
    if (!result.failed()) return;
    leaveTrace();
    std::ofstream(base_ + ".log", std::ios::app) << "\n"
                                                 << (result.file_name() ? result.file_name() : "?") << ":" << result.line_number() << "\n"
                                                 << result.message() << "\n";
  }
  static inline std::string base_{};
  static inline bool failed_ = true;  // true at first, because outside a test there is nothing to leave
};

// Fails a test that names a picture or sound that isn't packaged, unless it has called `TestApp::missing()` since.
class MissingFiles : public testing::EmptyTestEventListener {
  void OnTestEnd(const testing::TestInfo&) override {
    for (const std::string& file : engine::TestApp::missing()) ADD_FAILURE() << "There is no packaged file " << file;
  }
};

// Fails a test whose game sends a command that no subject of the stand-in server has registered.
class UnansweredCommands : public testing::EmptyTestEventListener {
  void OnTestEnd(const testing::TestInfo&) override {
    for (int command : standin::World::takeUnanswered())
      ADD_FAILURE() << "The stand-in server has no answer to " << command << " (tests/standin/README.md)";
  }
};

// Runs several tests in a process each, because the game's state outlasts a test. ctest starts them one by one anyway.
class OwnProcesses : public testing::EmptyTestEventListener {
  void OnTestProgramStart(const testing::UnitTest& program) override {
    if (program.test_to_run_count() < 2) return;
    std::string failed;
    for (int i = 0; i < program.total_test_suite_count(); ++i) {
      const testing::TestSuite& suite = *program.GetTestSuite(i);
      for (int j = 0; j < suite.total_test_count(); ++j)
        if (const testing::TestInfo& test = *suite.GetTestInfo(j); test.should_run() && !passes(test)) failed += "\n" + nameOf(test);
    }
    if (!failed.empty()) std::printf("\nFailed:%s\n", failed.c_str());
    std::fflush(nullptr);
    _exit(failed.empty() ? 0 : 1);
  }
  static bool passes(const testing::TestInfo& test) {
    std::fflush(nullptr);
    const pid_t child = fork();
    if (child == 0) {
      GTEST_FLAG_SET(filter, nameOf(test));
      std::exit(RUN_ALL_TESTS());
    }
    int status = -1;
    waitpid(child, &status, 0);
    return status == 0;
  }
};

[[maybe_unused]] const bool listening = [] {
  // The same country on every machine, and the same hour, on which the sky depends.
  setenv("TZ", "UTC", true);
  setenv("LC_ALL", "C", true);
#ifdef __SANITIZE_ADDRESS__
  // Runs after the sanitizer's report. By then it may hang, so only tools/monkey.sh asks for it, which has a timeout.
  if (std::getenv("FAILED_TESTS")) __sanitizer_set_death_callback(FailedTest::leaveTrace);
#endif
  platform::activity().recording = true;
  auto& listeners = testing::UnitTest::GetInstance()->listeners();
  listeners.Append(new OwnProcesses);
  listeners.Append(new FailedTest);
  listeners.Append(new MissingFiles);
  listeners.Append(new UnansweredCommands);
  return true;
}();

}  // namespace
