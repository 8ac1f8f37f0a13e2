// One device and one server through several starts of the game, each in a process of its own, where nothing is left in memory.
#pragma once

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "Play.h"
#include "engine/Files.h"
#include "net/ServerSettings.h"

class Restarts {
 public:
  Restarts() { EXPECT_TRUE(mkdtemp(folder_.data())); }
  ~Restarts() { std::filesystem::remove_all(folder_); }

  // Create game and server inside `play`, with the members below. True if `play` ended in `kill`.
  bool run(const std::function<void()>& play) const {
    std::fflush(nullptr);
    const pid_t child = fork();
    if (child == 0) {
      serverSettings().address = address;
      play();
      std::fflush(nullptr);
      _exit(testing::Test::HasFailure());
    }
    int status = -1;
    waitpid(child, &status, 0);
    const bool killed = WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
    EXPECT_TRUE(killed || status == 0) << "status " << status;
    return killed;
  }

  const std::string address = standin::Ports("").address;  // the same for every start, because the device stores logins by server
  Play::Options device() const { return {.pictures = false, .data = folder_ + "/device"}; }
  std::string savedWorld() const { return engine::readPath(folder_ + "/world"); }  // as the last `kill` left it

  // The game gets no chance to tidy up.
  void kill(FakeServer* server = nullptr) const {
    if (server) std::ofstream(folder_ + "/world") << server->world.saved();
    std::fflush(nullptr);
    if (testing::Test::HasFailure()) _exit(1);
    raise(SIGKILL);
  }

 private:
  std::string folder_ = std::filesystem::temp_directory_path() / "brisko-XXXXXX";
};
