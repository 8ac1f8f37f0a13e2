#include "platform/SecureStore.h"

#include <gtest/gtest.h>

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

TEST_F(Secrets, AreGoneRatherThanWrongWhenAFileWasChanged) {
  for (size_t i = 0; i < 2; ++i) {
    secretPut("password", "correct horse");
    auto file = files().at(i);
    std::string bytes = engine::readPath(file);
    bytes[bytes.size() / 2] ^= 1;
    std::ofstream(file, std::ios::binary) << bytes;
    EXPECT_EQ(secretGet("password"), "") << file;
    EXPECT_TRUE(secretPut("password", "new"));
    EXPECT_EQ(secretGet("password"), "new");
  }
}
