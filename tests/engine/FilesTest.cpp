#include "engine/Files.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/Switches.h"
#include "engine/loop/TestRig.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

struct Files : testing::Test {
  Files() { saveFolder(root / "save"); }
  ~Files() override { fs::remove_all(root); }
  fs::path root = fs::temp_directory_path() / ("files-" + std::to_string(getpid()));
};

TEST_F(Files, WritesWholeFilesAndReadsThemBack) {
  const std::string bytes("\0\xff\r\n", 4);
  EXPECT_TRUE(writeFile("cards/7/wall.jpg", "an older and longer one"));
  EXPECT_TRUE(writeFile("cards/7/wall.jpg", bytes));
  EXPECT_EQ(readFile("cards/7/wall.jpg"), bytes);
  EXPECT_EQ(std::distance(fs::directory_iterator(root / "save/cards/7"), {}), 1);
  EXPECT_EQ(readFile("none"), "");
  EXPECT_EQ(findFile("cards"), "");
  EXPECT_FALSE(writeFile("cards/7/wall.jpg/below", "x"));
  EXPECT_FALSE(writeFile("cards/7", "x"));
}

TEST_F(Files, LeadNowhereElse) {
  std::ofstream(root / "secret") << "secret";
  const std::string outside = root / "secret", back = (root / "save/../secret").string();
  for (const auto& name : {std::string("../secret"), outside, back, std::string("a/../../secret"), std::string(".."), std::string(),
                           std::string("folder/"), std::string("cut\0short", 9)}) {
    EXPECT_FALSE(writeFile(name, "changed")) << name;
    EXPECT_EQ(readFile(name), "") << name;
  }
  std::ifstream in(outside);
  EXPECT_EQ(std::string(std::istreambuf_iterator(in), {}), "secret");
  EXPECT_EQ(std::distance(fs::recursive_directory_iterator(root), {}), 2);
}

TEST_F(Files, SearchPathsComeInOrderAndBeforeTheSaveFolder) {
  const auto packaged = fs::read_symlink("/proc/self/exe").parent_path() / "assets/files-test";
  for (const char* folder : {"sd", "hd"}) {
    fs::create_directories(packaged / folder);
    std::ofstream(packaged / folder / "a.txt") << folder;
  }
  writeFile("a.txt", "saved");
  EXPECT_EQ(readFile("a.txt"), "saved");
  searchPaths({"", "files-test/hd", "files-test/sd"});
  EXPECT_EQ(readFile("a.txt"), "hd");
  searchPaths({"", "files-test/sd", "files-test/hd"});
  EXPECT_EQ(readFile("a.txt"), "sd");
  fs::remove_all(packaged);
}

TEST_F(Files, SaveFolderIsTheUsersUnlessOneIsChosen) {
  setenv("XDG_DATA_HOME", root.c_str(), 1);
  saveFolder("");
  EXPECT_EQ(saveFolder(), root / "online-brisko");
  EXPECT_EQ(fs::status(saveFolder()).permissions(), fs::perms::owner_all);
  launchOption("data", (root / "chosen/").string());
  saveFolder("");
  EXPECT_EQ(saveFolder(), root / "chosen");
  launchOption("data", "");
}

TEST_F(Files, AreNotSavedWhereverTheGameIsStartedThoughHomeIsUnknown) {
  fs::create_directories(root / "here");
  fs::current_path(root / "here");
  unsetenv("XDG_DATA_HOME");
  unsetenv("HOME");
  saveFolder("");
  const fs::path own = saveFolder();
  EXPECT_TRUE(fs::is_empty(root / "here")) << own;
  std::error_code inUse;
  fs::remove(own, inUse);
}

}  // namespace
