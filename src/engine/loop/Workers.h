#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <type_traits>
#include <utility>

#include "engine/App.h"

namespace engine {

// A few threads that take jobs in order of arrival.
// Never destroyed: jobs may outlast the main thread's last frame.
class Workers {
 public:
  explicit Workers(int threads) : threads_(threads) {}
  // Does the job on a thread and hands its result to `done` on the main thread, where all that `done` holds is freed, too.
  template <class Job, class Done>
  void run(Job job, Done done) {
    add([job = std::move(job), done = std::make_shared<Done>(std::move(done))]() mutable {
      if constexpr (std::is_void_v<decltype(job())>) {
        job();
        post([done = std::move(done)] { (*done)(); });
      } else {
        post([result = job(), done = std::move(done)]() mutable { (*done)(std::move(result)); });
      }
    });
  }
  void add(std::function<void()> job);  // its end is reported to nobody
  void settle();                        // returns when nothing is left to do

 private:
  void work();
  std::mutex lock_;
  std::condition_variable more_, idle_;
  std::deque<std::function<void()>> jobs_;
  int threads_, started_ = 0, busy_ = 0;
};

Workers& decoders();  // short jobs only; a test waits for them before each frame

}  // namespace engine
