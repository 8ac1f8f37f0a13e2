#include "Assetc.h"

#include <sys/wait.h>

#include <csignal>
#include <iterator>

namespace {

std::string bytesOf(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

}  // namespace

TEST_F(Assetc, MakesEveryListedPictureAndThenOnlyWhatChanged) {
  ASSERT_EQ(tool("build").status, 0);
  const auto first = files();
  EXPECT_EQ(first.size(), 4u * 2 + 1);
  EXPECT_TRUE(first.contains("texture-sd/later.png"));
  EXPECT_EQ(tool("build").said, "");

  write("art/pictures/own.tsv", "red.png box fill=#f00\nblue{1..2}.png box fill=#00f,#00a\n");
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

TEST_F(Assetc, LeavesNothingWrongWhenItIsKilledAndTheSourcesPutBack) {
  write("assets.tsv", "box{1..300}.png\tpicture\t99x99\tA box\town\t\n");
  const auto paintThem = [&](const std::string& color) { write("art/pictures/own.tsv", "box{1..300}.png box fill=" + color + "\n"); };
  const auto contents = [&] {
    std::map<std::string, std::string> all;
    for (const auto& [file, time] : files()) all[file] = bytesOf(target() / file);
    return all;
  };
  paintThem("#f00");
  ASSERT_EQ(tool("build").status, 0);
  const auto red = contents();

  paintThem("#00f");
  const auto started = fs::file_time_type::clock::now();
  const pid_t build = fork();
  if (build == 0) _exit(execl("./assetc", "assetc", "build", (root_ / "source").c_str(), target().c_str(), nullptr));
  while (fs::last_write_time(target() / "texture/box9.png") < started && waitpid(build, nullptr, WNOHANG) == 0) usleep(1000);
  kill(build, SIGKILL);
  waitpid(build, nullptr, 0);
  EXPECT_TRUE(contents() != red);

  paintThem("#f00");
  ASSERT_EQ(tool("build").status, 0);
  EXPECT_TRUE(contents() == red);
}

TEST_F(Assetc, TellsTheLineOfAFaultAndMakesTheRest) {
  write("art/pictures/own.tsv", "red.png box fill=#f00\nblue{1..2}.png box\n");
  const auto answer = tool("build");
  EXPECT_NE(answer.status, 0);
  EXPECT_NE(answer.said.find("own.tsv:2"), std::string::npos) << answer.said;
  EXPECT_TRUE(fs::exists(target() / "texture/red.png"));

  write("art/tpl/box.svg", "<svg><g fill='#f00'><rect width='9' height='9' outline='2'/></g></svg>");
  EXPECT_NE(tool("build").said.find("own.tsv:1: box: the border of <rect> would get lost"), std::string::npos);

  write("art/tpl/missing.svg", "<svg><rect");
  EXPECT_NE(tool("build").said.find("later.png: " + (root_ / "source/art/tpl/missing.svg").string()), std::string::npos);
  write("art/pictures/own.tsv", "");
  write("assets.tsv", "{red,red}.png\tpicture\t9x9\tTwo boxes\town\t\n");
  EXPECT_NE(tool("build").said.find("texture/red.png is listed twice"), std::string::npos);
}

TEST_F(Assetc, LetsSeveralBuildsRunAtOnce) {
  const auto one = "./assetc build " + (root_ / "source").string() + " " + target().string();
  const auto answer = run("sh -c '" + one + " & a=$!; " + one + " & b=$!; " + one + " && wait $a && wait $b'");
  EXPECT_EQ(answer.status, 0) << answer.said;
  EXPECT_EQ(files().size(), 9u);
}

TEST_F(Assetc, ChecksForPlatesAndForWhatIsCutOffOrBlank) {
  write("art/pictures/own.tsv", "red.png box fill=#f00 x=0\nblue1.png box fill=none\n");
  ASSERT_EQ(tool("build").status, 0);
  fs::resize_file(target() / "texture-sd/red.png", 50);
  const auto answer = tool("check");
  EXPECT_NE(answer.status, 0);
  for (const auto* fault : {"red.png: is cut off", "blue1.png: is blank", "blue2.png: has no drawing in art/pictures/",
                            "texture-sd/red.png: can't be read", "blue1.png: differs in size from red.png"})
    EXPECT_NE(answer.said.find(fault), std::string::npos) << fault << " in:\n" << answer.said;
}
