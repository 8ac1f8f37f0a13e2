#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Text.h"

// Makes some packaged files. Runs again only if one is missing, or if the digest of all that they are made from has changed.
struct Job {
  std::vector<std::string> files;  // below the target folder
  std::uint64_t digest = 0;
  std::function<std::vector<std::string>()> make;  // their contents, in the same order
};

std::vector<Job> pictureJobs(const fs::path& source);
std::vector<Job> plainJobs(const fs::path& source);
std::vector<Job> soundJobs(const fs::path& source);
std::vector<Job> textJobs(const fs::path& source);

// Several builds may be started at once; the later ones wait, and find the work done.
class Turn {
 public:
  explicit Turn(const fs::path& target);
  ~Turn();
  Turn(const Turn&) = delete;
  Turn& operator=(const Turn&) = delete;

 private:
  int file_;
};

// Eight at a time. Files that no job makes any more are removed. Returns whether all went well.
bool run(const std::vector<Job>& jobs, const fs::path& target);

// A digest of the sources' names, sizes and dates. While it is the same and no packaged file is missing, no source has to be read.
std::uint64_t stampOf(const fs::path& source);
bool isComplete(const fs::path& target, std::uint64_t stamp);
void setComplete(const fs::path& target, std::uint64_t stamp);

void eachInThreads(size_t count, const std::function<void(size_t)>& work);
