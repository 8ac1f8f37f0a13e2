#include <iostream>

#include "Job.h"
#include "Review.h"

namespace {

bool build(const fs::path& source, const fs::path& target) {
  const Turn turn(target);
  const auto stamp = stampOf(source);
  if (isComplete(target, stamp)) return true;
  std::vector<Job> jobs;
  for (auto* part : {pictureJobs, plainJobs, soundJobs, textJobs})
    for (auto& job : part(source)) jobs.push_back(std::move(job));
  if (!run(jobs, target)) return false;
  setComplete(target, stamp);
  return true;
}

}  // namespace

int main(int count, char** words) {
  const std::vector<std::string> given(words + 1, words + count);
  try {
    if (given.size() == 3 && given[0] == "build") return build(given[1], given[2]) ? 0 : 1;
    if (given.size() == 3 && given[0] == "check") return check(given[1], given[2]) ? 0 : 1;
    if (given.size() == 3 && given[0] == "sounds") return printSounds(given[1], given[2]), 0;
    if (given.size() >= 3 && given[0] == "sheet") return drawSheets(given[1], given[2], {given.begin() + 3, given.end()}), 0;
  } catch (const std::exception& e) {
    std::cerr << "assetc: " << e.what() << "\n";
    return 1;
  }
  std::cerr
      << "assetc build SOURCE TARGET           makes the packaged files, as far as something changed\n"
         "assetc check SOURCE TARGET           looks for missing, cut off and unreadable ones, and for texts without translation\n"
         "assetc sounds SOURCE TARGET          lists how loud and long the sounds are\n"
         "assetc sheet SOURCE TARGET [PATH..]  draws contact sheets to TARGET/../sheets, or one of the files whose names hold a PATH\n";
  return 2;
}
