#include <gtest/gtest.h>

#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <string>

namespace fs = std::filesystem;

namespace {

struct Answer {
  int status;
  std::string said;
};

Answer run(const std::string& command) {
  Answer answer{0, ""};
  FILE* pipe = popen((command + " 2>&1").c_str(), "r");
  std::array<char, 512> part;
  while (fgets(part.data(), part.size(), pipe)) answer.said += part.data();
  answer.status = pclose(pipe);
  return answer;
}

// A set of packaged files small enough to see what happens to each.
class Assetc : public testing::Test {
 protected:
  void SetUp() override {
    fs::remove_all(root_);
    for (const auto* folder : {"source/fonts", "source/plain/data", "source/art/tpl"}) fs::create_directories(root_ / folder);
    write("assets.tsv",
          "# done: own\n"
          "red.png\tpicture\t20x10\tA red box\town\t\n"
          "blue{1..2}.png\tpicture\t~8x8\tBlue boxes\town\tsame size as red.png\n"
          "later.png\tpicture\t12x12\tNot drawn yet\tother\t\n");
    write("art/tpl/missing.svg", "<svg><rect width='${w}' height='${h}' fill='#fff'/></svg>");
    write("art/tpl/box.svg", "<svg defaults='x=2'><rect x='${x}' y='2' width='${w-x*2}' height='${h-4}' fill='${fill}'/></svg>");
    write("art/pictures.tsv", "red.png box fill=#f00\nblue{1..2}.png box fill=#00f,#00c\n");
    write("plain/data/words.txt", "as it is");
  }
  void TearDown() override { fs::remove_all(root_); }

  void write(const std::string& file, const std::string& text) { std::ofstream(root_ / "source" / file) << text; }
  Answer tool(const std::string& command) {
    return run("./assetc " + command + " " + (root_ / "source").string() + " " + target().string());
  }
  fs::path target() const { return root_ / "target"; }

  std::map<std::string, fs::file_time_type> files() const {
    std::map<std::string, fs::file_time_type> all;
    for (const auto& entry : fs::recursive_directory_iterator(target()))
      if (entry.is_regular_file() && entry.path().filename().string()[0] != '.')
        all[fs::relative(entry.path(), target())] = entry.last_write_time();
    return all;
  }

  const fs::path root_ = fs::temp_directory_path() / ("assetc-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(Assetc, MakesEveryListedPictureAndThenOnlyWhatChanged) {
  ASSERT_EQ(tool("build").status, 0);
  const auto first = files();
  EXPECT_EQ(first.size(), 4u * 2 + 1);
  EXPECT_TRUE(first.contains("texture-sd/later.png"));
  EXPECT_EQ(tool("build").said, "");

  write("art/pictures.tsv", "red.png box fill=#f00\nblue{1..2}.png box fill=#00f,#00a\n");
  fs::remove(target() / "texture/red.png");
  ASSERT_EQ(tool("build").status, 0);
  for (const auto& [file, time] : files()) {
    const bool touched = file.ends_with("blue2.png") || file.ends_with("red.png");
    EXPECT_EQ(time != first.at(file), touched) << file;
  }

  fs::remove(root_ / "source/plain/data/words.txt");
  ASSERT_EQ(tool("build").status, 0);
  EXPECT_FALSE(fs::exists(target() / "data/words.txt"));
}

TEST_F(Assetc, TellsTheLineOfAFaultAndMakesTheRest) {
  write("art/pictures.tsv", "red.png box fill=#f00\nblue{1..2}.png box\n");
  const auto answer = tool("build");
  EXPECT_NE(answer.status, 0);
  EXPECT_NE(answer.said.find("pictures.tsv:2"), std::string::npos) << answer.said;
  EXPECT_TRUE(fs::exists(target() / "texture/red.png"));
}

TEST_F(Assetc, LetsSeveralBuildsRunAtOnce) {
  const auto one = "./assetc build " + (root_ / "source").string() + " " + target().string();
  const auto answer = run("sh -c '" + one + " & a=$!; " + one + " & b=$!; " + one + " && wait $a && wait $b'");
  EXPECT_EQ(answer.status, 0) << answer.said;
  EXPECT_EQ(files().size(), 9u);
}

TEST_F(Assetc, ChecksForPlatesAndForWhatIsCutOffOrBlank) {
  write("art/pictures.tsv", "red.png box fill=#f00 x=0\nblue1.png box fill=none\n");
  ASSERT_EQ(tool("build").status, 0);
  const auto answer = tool("check");
  EXPECT_NE(answer.status, 0);
  for (const auto* fault :
       {"red.png: is cut off", "blue1.png: is blank", "blue2.png: is still a plate", "blue1.png: differs in size from red.png"})
    EXPECT_NE(answer.said.find(fault), std::string::npos) << fault << " in:\n" << answer.said;
  EXPECT_EQ(answer.said.find("later.png"), std::string::npos) << answer.said;
}
