#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "engine/App.h"

using namespace engine;

namespace {

// The desktop program in processes of their own, all on one folder, in windows that nobody sees.
class Desktops : public testing::Test {
 protected:
  Desktops() { setenv("SDL_VIDEODRIVER", "offscreen", 1); }
  ~Desktops() override { std::filesystem::remove_all(folder_); }

  struct Started {
    pid_t id;
    FILE* says;
    std::string line() const {
      char text[200] = "";
      return std::fgets(text, sizeof text, says) ? text : "";
    }
    int end(int signal) const {
      if (signal) kill(id, signal);
      int status = 0;
      waitpid(id, &status, 0);
      return status;
    }
  };
  Started start() const {
    int ends[2];
    EXPECT_EQ(pipe(ends), 0);
    const pid_t id = fork();
    if (id == 0) {
      dup2(ends[1], STDERR_FILENO);
      std::string words[] = {"game", "--data", folder_};
      char* given[] = {words[0].data(), words[1].data(), words[2].data()};
      static Talker app;
      quit(run(app, 3, given));
    }
    close(ends[1]);
    return {id, fdopen(ends[0], "r")};
  }

 private:
  struct Talker : App {
    bool onStart() override { return std::fputs("started\n", stderr) >= 0; }
    void onBackground() override { std::fputs("saved\n", stderr); }
    void onQuit() override { std::fputs("goodbye\n", stderr); }
  };
  const std::string folder_ = std::filesystem::temp_directory_path() / ("desktops-" + std::to_string(getpid()));
};

TEST_F(Desktops, SaveAndSayGoodbyeWhenTheirTerminalCloses) {
  const Started game = start();
  ASSERT_EQ(game.line(), "started\n");
  kill(game.id, SIGPIPE);  // the reader of its log may have closed the pipe
  EXPECT_EQ(game.end(SIGHUP), 0);
  EXPECT_EQ(game.line(), "saved\n");
  EXPECT_EQ(game.line(), "goodbye\n");
}

TEST_F(Desktops, TakeAFolderOnlyOneAtATime) {
  const Started first = start();
  ASSERT_EQ(first.line(), "started\n");
  const Started second = start();
  EXPECT_EQ(second.line(), "It is running already.\n");
  EXPECT_EQ(WEXITSTATUS(second.end(0)), 3);
  const Started third = start();  // at once, while the first is being killed
  first.end(SIGKILL);
  EXPECT_EQ(third.line(), "started\n");
  third.end(SIGKILL);
}

}  // namespace
