#include "platform/SecureStore.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/Files.h"
#include "engine/Testing.h"

namespace fs = std::filesystem;
using namespace platform;
using namespace std::string_literals;

namespace {

struct Secrets : testing::Test {
  engine::TestApp t;

  std::vector<fs::path> files() {
    std::vector<fs::path> all;
    for (auto& entry : fs::recursive_directory_iterator(engine::saveFolder()))
      if (entry.is_regular_file()) all.push_back(entry);
    return all;
  }
};

}  // namespace

TEST_F(Secrets, ComeBackAndAreForgotten) {
  const std::string password = "pass:wörd\0 with a zero"s;
  EXPECT_EQ(secretGet("login/a/password"), "");
  EXPECT_TRUE(secretPut("login/a/password", password));
  EXPECT_TRUE(secretPut("login/b/password", ""));
  EXPECT_TRUE(secretPut("login/b/password", "other"));
  EXPECT_EQ(secretGet("login/a/password"), password);
  secretErase("login/a/password");
  EXPECT_EQ(secretGet("login/a/password"), "");
  EXPECT_EQ(secretGet("login/b/password"), "other");
}

TEST_F(Secrets, RestInNoFileInTheClearOrOpenToOthers) {
  secretPut("login/password", "correct horse");
  ASSERT_FALSE(files().empty());
  for (auto& file : files()) {
    std::string bytes = engine::readPath(file);
    EXPECT_EQ(bytes.find("horse"), bytes.npos) << file;
    EXPECT_EQ(bytes.find("login"), bytes.npos) << file;
    EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write) << file;
  }
}

TEST_F(Secrets, AreSetAsideRatherThanWrongWhenAFileWasChanged) {
  const std::string folder = engine::saveFolder() + "/secrets/";
  for (const char* name : {"key", "sealed"}) {
    secretPut("password", "correct horse");
    std::string bytes = engine::readPath(folder + name);
    bytes[bytes.size() / 2] ^= 1;
    std::ofstream(folder + name, std::ios::binary) << bytes;
    const std::string damaged = engine::readPath(folder + "sealed");
    EXPECT_EQ(secretGet("password"), "") << name;
    EXPECT_TRUE(secretPut("password", "new"));
    EXPECT_EQ(secretGet("password"), "new");
    EXPECT_TRUE(std::ranges::any_of(files(), [&](auto& file) { return engine::readPath(file) == damaged; })) << name;
  }
}

TEST_F(Secrets, AreNotWrittenOverWhileTheyCannotBeRead) {
  secretPut("a", "correct horse");
  for (const char* name : {"key", "sealed"}) {
    const std::string file = engine::saveFolder() + "/secrets/" + name;
    fs::rename(file, file + ".away");
    fs::create_symlink(file, file);  // which nobody can open, whatever his rights
    EXPECT_FALSE(secretPut("b", "other")) << name;
    fs::rename(file + ".away", file);
    EXPECT_EQ(secretGet("a"), "correct horse") << name;
  }
}
