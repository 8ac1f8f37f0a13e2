#include <gtest/gtest.h>

#include <filesystem>

#include "Shell.h"

TEST(AloneScript, ReadsOnceWhatDiffersFromMain) {
  const std::string folder = std::filesystem::temp_directory_path() / ("alone-" + std::to_string(getpid()));
  const std::string tools = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../../tools/";
  const Answer answer = run("mkdir " + folder + " && cd " + folder + " && mkdir tools src tests && cp " + tools + "*.sh tools" + R"( && {
    keep() { git add . && git -c user.name=a -c user.email=a commit -qm "$1"; }
    found() { tools/alone.sh --changed 2>&1 | grep -oE '^[^:]+:1:.*error' | sort -u; echo; }
    git init -qb main
    echo 'std::string old;' >src/Old.cpp
    keep old
    git checkout -qb mine
    echo 'std::string kept;' >src/Kept.cpp
    keep new
    echo 'inline std::string open;' >tests/Open.h
    found
    sed -i '1i #include <string>' src/Kept.cpp tests/Open.h
    found
    echo 'std::string;' >src/Kept.cpp
    touch -d yesterday src/Kept.cpp
    found; })");
  EXPECT_EQ(answer.said, "src/Kept.cpp:1:1: error\ntests/Open.h:1:8: error\n\n\n\n");
  std::filesystem::remove_all(folder);
}
