#include <stdexcept>

#include "Job.h"

// What needs no building stands in plain/ as it is packaged; links give one file several names.
std::vector<Job> plainJobs(const fs::path& source) {
  std::vector<Job> jobs;
  const auto folder = source / "plain";
  for (const auto& entry : fs::recursive_directory_iterator(folder, fs::directory_options::follow_directory_symlink)) {
    if (!entry.is_regular_file()) continue;
    auto content = readFile(entry.path());
    if (!content) throw std::runtime_error("can't read " + entry.path().string());
    const auto key = digest(*content);
    jobs.push_back(
        {{entry.path().lexically_relative(folder).string()}, key, [content = std::move(*content)] { return std::vector{content}; }});
  }
  return jobs;
}
