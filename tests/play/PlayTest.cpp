// ./play as strangers use it, with a program that is built in no time.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "Shell.h"

namespace {

namespace fs = std::filesystem;

constexpr const char* tinyProject = R"(
cmake_minimum_required(VERSION 3.25)
project(Tiny LANGUAGES NONE)
add_custom_target(both ALL COMMAND sh ${CMAKE_SOURCE_DIR}/make.sh)
)";
constexpr const char* make = R"(
mkdir under-way || exit 1  # two at once would spoil each other's files
mkdir -p "${CCACHE_DIR:-$HOME/.cache/ccache}" || exit 1  # as the compiler's cache does
sleep $(cat ../../pause)
echo '#!/bin/sh
echo "$(basename "$0") $* in $(cd "$(dirname "$0")/../.." && pwd), process $$"' >online-brisko
chmod +x online-brisko
cp online-brisko standin
rmdir under-way
)";

struct PlayScript : testing::Test {
  PlayScript() {
    const fs::path house = fs::read_symlink("/proc/self/exe").parent_path().parent_path().parent_path();
    fs::create_directories(root / "tools");
    for (const char* script : {"play", "README.md", "tools/setup.sh"}) fs::copy(house / script, root / script);
    write("CMakeLists.txt", tinyProject);
    write("make.sh", make);
    write("pause", ".1");
  }
  ~PlayScript() override { fs::remove_all(scratch); }

  void write(const std::string& file, const std::string& text) const { std::ofstream(root / file) << text; }
  static std::string startedIn(const fs::path& folder, const std::string& switches = "") {  // the last line of what it says
    const Answer answer = run("cd / && '" + (folder / "play").string() + "' " + switches);
    EXPECT_EQ(answer.status, 0) << answer.said;
    const size_t begin = answer.said.rfind('\n', answer.said.size() - 2) + 1;
    return answer.said.substr(begin, answer.said.rfind(", process") - begin);
  }

  const fs::path scratch = fs::temp_directory_path() / ("play-" + std::to_string(getpid())), root = scratch / "my game";
};

}  // namespace

TEST_F(PlayScript, TakesItsSwitchAnywhereAndLeavesTheOthers) {
  EXPECT_EQ(startedIn(root, "--lang tr --with-server --data 'a b'"), "standin --lang tr --data a b in " + root.string());
  fs::create_symlink(root / "play", scratch / "play");
  EXPECT_EQ(startedIn(scratch, "--lang tr"), "online-brisko --lang tr in " + root.string());
}

TEST_F(PlayScript, ListsItsSwitchesWithoutABuild) {
  for (const auto& [switches, status, first] : {std::tuple{"--help", 0, "--with-server\n"},
                                                {"--with-server --lang tr -h", 0, "--with-server\n"},
                                                {"--lang tr --size=9x9", 2, "No such switch: --size=9x9. There are:\n--with-server\n"},
                                                {"--with server", 2, "No such switch: --with. There are:\n--with-server\n"}}) {
    const Answer answer = run("cd '" + root.string() + "' && ./play " + switches);
    EXPECT_EQ(WEXITSTATUS(answer.status), status) << switches;
    EXPECT_TRUE(answer.said.starts_with(first)) << answer.said;
    EXPECT_NE(answer.said.find("\n--shot FILE --after SECONDS\n"), answer.said.npos) << answer.said;
  }
  EXPECT_FALSE(fs::exists(root / "build"));
}

TEST_F(PlayScript, BuildsWhereItStandsAlsoOnceRenamedOrCopied) {
  startedIn(root);
  const fs::path renamed = scratch / "renamed", copy = scratch / "copy";
  fs::rename(root, renamed);
  EXPECT_EQ(startedIn(renamed), "online-brisko  in " + renamed.string());
  EXPECT_FALSE(fs::exists(root));
  fs::copy(renamed, copy, fs::copy_options::recursive);
  fs::remove(renamed / "build/play/online-brisko");
  EXPECT_EQ(startedIn(copy), "online-brisko  in " + copy.string());
  EXPECT_FALSE(fs::exists(renamed / "build/play/online-brisko"));
}

TEST_F(PlayScript, BuildsWithoutAHomeFolder) {
  setenv("HOME", "/proc/nobody", 1);
  EXPECT_EQ(startedIn(root), "online-brisko  in " + root.string());
}

TEST_F(PlayScript, BuildsOnceAtATimeAndSaysWhenItTakesAWhile) {
  startedIn(root);
  write("pause", "2");
  const Answer two = run("cd '" + root.string() + "' && { ./play & ./play && wait $!; }");
  EXPECT_EQ(two.status, 0) << two.said;
  EXPECT_NE(two.said.find("Building what has changed."), two.said.npos) << two.said;
}

TEST_F(PlayScript, EachOfTwoAtOnceSaysWhyItsBuildFailed) {
  startedIn(root);
  write("make.sh", "sleep .5; echo out of luck; exit 1");
  const Answer two = run("cd '" + root.string() + R"(' && { ./play >first 2>&1 & ./play >second 2>&1; echo $?; wait $!; echo $?
    cat first second | grep -aoE 'Waiting for another build|out of luck' | sort; })");
  EXPECT_EQ(two.said, "1\n1\nWaiting for another build\nout of luck\nout of luck\n");
}

TEST_F(PlayScript, DoesNotWaitForTheBuildOfTheTests) {
  const Answer answer = run("cd '" + root.string() + R"(' && rm pause && mkfifo pause
    bash -c '. tools/setup.sh; build check both' &
    exec 8>pause  # from here on the other build is under way, and ends when it hears of it
    rm pause; echo 0 >pause
    timeout 30 ./play
    echo 0 >&8; exec 8>&-; wait)");
  EXPECT_NE(answer.said.find("online-brisko"), answer.said.npos) << answer.said;
}

// A signal to the script is to reach the game; but --stats counts from the start of the game's own process.
TEST_F(PlayScript, BecomesTheGameUnlessItsStartIsMeasured) {
  auto becomesTheGame = [this](const std::string& switches) {
    const std::string said = run("cd '" + root.string() + "' && sh -c 'echo $$; exec ./play " + switches + "'").said;
    return said.ends_with("process " + said.substr(0, said.find('\n') + 1));
  };
  EXPECT_TRUE(becomesTheGame("--lang tr"));
  EXPECT_FALSE(becomesTheGame("--stats"));
}
