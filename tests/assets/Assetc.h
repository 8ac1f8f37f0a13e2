#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <string>

#include "Shell.h"

namespace fs = std::filesystem;

// A set of packaged files small enough to see what happens to each.
class Assetc : public testing::Test {
 protected:
  void SetUp() override {
    fs::remove_all(root_);
    for (const auto* folder :
         {"source/fonts", "source/plain/data", "source/art/tpl", "source/art/pictures", "source/audio", "source/texts"})
      fs::create_directories(root_ / folder);
    write("audio/recipes.txt", "");
    write("assets.tsv",
          "red.png\tpicture\t20x10\tA red box\town\t\n"
          "blue{1..2}.png\tpicture\t~8x8\tBlue boxes\town\tsame size as red.png\n"
          "later.png\tpicture\t12x12\tNot drawn yet\tother\t\n");
    write("art/tpl/missing.svg", "<svg><rect width='${w}' height='${h}' fill='#fff'/></svg>");
    write("art/tpl/box.svg", "<svg defaults='x=2'><rect x='${x}' y='2' width='${w-x*2}' height='${h-4}' fill='${fill}'/></svg>");
    write("art/pictures/own.tsv", "red.png box fill=#f00\nblue{1..2}.png box fill=#00f,#00c\n");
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
