#include "Workers.h"

#include <thread>

namespace engine {

void Workers::add(std::function<void()> job) {
  std::lock_guard held(lock_);
  jobs_.push_back(std::move(job));
  if (started_ < threads_ && started_ < busy_ + int(jobs_.size())) {
    ++started_;
    std::thread([this] { work(); }).detach();
  }
  more_.notify_one();
}

void Workers::work() {
  std::unique_lock held(lock_);
  for (;;) {
    more_.wait(held, [this] { return !jobs_.empty(); });
    auto job = std::move(jobs_.front());
    jobs_.pop_front();
    ++busy_;
    held.unlock();
    job();
    job = nullptr;  // frees what it holds before `settle` returns
    held.lock();
    --busy_;
    if (!busy_ && jobs_.empty()) idle_.notify_all();
  }
}

void Workers::settle() {
  std::unique_lock held(lock_);
  idle_.wait(held, [this] { return !busy_ && jobs_.empty(); });
}

Workers& decoders() {
  static Workers& all = *new Workers(2);
  return all;
}

}  // namespace engine
