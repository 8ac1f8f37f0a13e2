#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>

namespace engine {

// A few threads that take jobs in order of arrival. A job hands over its result with `post`.
// Never destroyed: jobs may outlast the main thread's last frame.
class Workers {
 public:
  explicit Workers(int threads) : threads_(threads) {}
  void run(std::function<void()> job);
  void settle();  // returns when nothing is left to do

 private:
  void work();
  std::mutex lock_;
  std::condition_variable more_, idle_;
  std::deque<std::function<void()>> jobs_;
  int threads_, started_ = 0, busy_ = 0;
};

Workers& decoders();  // short jobs only; a test waits for them before each frame

}  // namespace engine
