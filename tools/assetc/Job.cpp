#include "Job.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <charconv>
#include <iostream>
#include <map>
#include <mutex>
#include <stdexcept>
#include <thread>

namespace {

constexpr std::string_view kJournal = ".built", kStamp = ".stamp";

using Journal = std::map<std::string, std::uint64_t>;

Journal readJournal(const fs::path& target) {
  Journal journal;
  for (const auto& line : split(readFile(target / kJournal).value_or(""), '\n')) {
    std::uint64_t digest = 0;
    const auto [end, error] = std::from_chars(line.data(), line.data() + line.size(), digest, 16);
    if (error == std::errc{} && *end == ' ') journal[end + 1] = digest;
  }
  return journal;
}

// Takes in the tool's own sources, because a change in them may change what it makes.
std::uint64_t digestOf(const Job& job) { return job.digest ^ ASSETC_SOURCES; }

void writeJournal(const fs::path& target, const Journal& journal) {
  std::string text;
  for (const auto& [file, digest] : journal) {
    char hex[20];
    text.append(hex, std::to_chars(hex, hex + sizeof hex, digest, 16).ptr).append(" ").append(file).append("\n");
  }
  writeFile(target / kJournal, text);
}

}  // namespace

Turn::Turn(const fs::path& target) {
  fs::create_directories(target);
  file_ = open((target / ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
  flock(file_, LOCK_EX);
}

Turn::~Turn() { close(file_); }

void eachInThreads(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  std::vector<std::jthread> threads;
  for (size_t i = 0; i < std::min<size_t>(8, count); ++i)
    threads.emplace_back([&] {
      for (size_t at; (at = next++) < count;) work(at);
    });
}

bool run(const std::vector<Job>& jobs, const fs::path& target) {
  fs::remove(target / kStamp);
  const Journal before = readJournal(target);
  Journal after;
  std::vector<const Job*> stale;
  for (const auto& job : jobs) {
    const bool fresh = std::ranges::all_of(job.files, [&](const std::string& file) {
      const auto known = before.find(file);
      return known != before.end() && known->second == digestOf(job) && fs::exists(target / file);
    });
    if (!fresh) stale.push_back(&job);
    for (const auto& file : job.files)
      if (!after.emplace(file, fresh ? digestOf(job) : 0).second) throw std::runtime_error(file + " is listed twice");
  }
  for (const auto& [file, digest] : before)
    if (!after.contains(file)) fs::remove(target / file);
  if (after != before) writeJournal(target, after);  // first, or an interrupted run would leave files under their old digests

  std::mutex lock;
  bool good = true;
  eachInThreads(stale.size(), [&](size_t i) {
    const Job& job = *stale[i];
    try {
      const auto contents = job.make();
      for (size_t k = 0; k < job.files.size(); ++k) writeFile(target / job.files[k], contents.at(k));
      const std::lock_guard hold(lock);
      for (const auto& file : job.files) after[file] = digestOf(job);
    } catch (const std::exception& e) {
      const std::lock_guard hold(lock);
      std::cerr << "assetc: " << job.files[0] << ": " << e.what() << "\n";
      good = false;
    }
  });
  if (!stale.empty()) writeJournal(target, after);
  if (!stale.empty() && good) std::cout << "assetc: " << stale.size() << " of " << jobs.size() << " made\n";
  return good;
}

std::uint64_t stampOf(const fs::path& source) {
  std::uint64_t sum = ASSETC_SOURCES;
  for (const auto& entry : fs::recursive_directory_iterator(source, fs::directory_options::follow_directory_symlink))
    if (entry.is_regular_file())
      sum += digest(entry.path().string() + " " + std::to_string(entry.file_size()) + " " +
                    std::to_string(entry.last_write_time().time_since_epoch().count()));
  return sum;
}

bool isComplete(const fs::path& target, std::uint64_t stamp) {
  if (readFile(target / kStamp) != std::to_string(stamp)) return false;
  return std::ranges::all_of(readJournal(target), [&](const auto& made) { return fs::exists(target / made.first); });
}

void setComplete(const fs::path& target, std::uint64_t stamp) { writeFile(target / kStamp, std::to_string(stamp)); }
