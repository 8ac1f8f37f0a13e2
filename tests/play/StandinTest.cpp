#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "Shell.h"
#include "standin/Ports.h"

namespace fs = std::filesystem;

// A script takes the game's place. Asked to end, it waits a little, and only then connects to the server.
TEST(StandinProgram, HearsTheLastWordsOfItsGames) {
  const fs::path programs = fs::read_symlink("/proc/self/exe").parent_path();
  const fs::path folder = fs::temp_directory_path() / ("standin-" + std::to_string(getpid()));
  fs::create_directories(folder);
  fs::copy(programs / "standin", folder / "standin");
  std::ofstream(folder / "online-brisko") << R"(#!/bin/bash
trap 'sleep .5; exec 3<>/dev/tcp/$BRISKO_SERVER/1433 && head -c 1 <&3 >heard; exit' TERM
touch started
while :; do sleep .05; done
)";
  fs::permissions(folder / "online-brisko", fs::perms::owner_all);
  const std::string address = standin::Ports("").address;  // a free one
  const Answer answer =
      run("cd " + folder.string() + " && export LD_LIBRARY_PATH=\"" + programs.string() + "\" BRISKO_SERVER=" + address +
          "; ./standin --data . & until [ -e started ] || ! kill -0 $!; do sleep .05; done; kill -PIPE $!; kill $! && wait $!");
  EXPECT_EQ(answer.status, 0) << answer.said;
  EXPECT_TRUE(fs::exists(folder / "heard") && fs::file_size(folder / "heard") == 1) << answer.said;
  fs::remove_all(folder);
}
