#include "Lockstep.h"

#include <dirent.h>
#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

#include <chrono>
#include <memory>
#include <string>
#include <string_view>
#include <thread>

#include "engine/Testing.h"

namespace standin {
namespace {

constexpr std::chrono::seconds longestWait{3};
constexpr std::chrono::microseconds betweenLooks{50};

// The file begins like "4711 (name) R". R: the thread runs, or is ready to. D: it waits for the disk.
bool isBusy(int tasks, const std::string& thread) {
  const int fd = ::openat(tasks, (thread + "/stat").c_str(), O_RDONLY | O_CLOEXEC);
  if (fd < 0) return false;
  char start[48];
  const ssize_t count = ::read(fd, start, sizeof start);
  ::close(fd);
  const std::string_view text(start, count > 0 ? size_t(count) : 0);
  return text.find(") R") != text.npos || text.find(") D") != text.npos;
}

bool anotherIsBusy() {
  const std::unique_ptr<DIR, int (*)(DIR*)> tasks(::opendir("/proc/self/task"), ::closedir);
  if (!tasks) return false;
  const std::string own = std::to_string(::gettid());
  while (const dirent* entry = ::readdir(tasks.get()))
    if (entry->d_name[0] != '.' && entry->d_name != own && isBusy(::dirfd(tasks.get()), entry->d_name)) return true;
  return false;
}

long timesFallenAsleep() {
  rusage all{};
  ::getrusage(RUSAGE_SELF, &all);
  return all.ru_nvcsw;
}

// Also counts how often threads fell asleep meanwhile, because one that did may have woken another that was looked at already.
bool allAsleep() {
  const long before = timesFallenAsleep();
  return !anotherIsBusy() && timesFallenAsleep() == before;
}

}  // namespace

void awaitOtherThreads() {
  const auto end = std::chrono::steady_clock::now() + longestWait;
  while (!allAsleep()) {
    if (std::chrono::steady_clock::now() > end) return engine::TestApp::note("a thread does not rest: the same seed may play another run");
    std::this_thread::sleep_for(betweenLooks);
  }
}

}  // namespace standin
