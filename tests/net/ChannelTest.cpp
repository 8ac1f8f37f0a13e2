#include "net/Channel.h"

#include <gtest/gtest.h>

#include <atomic>
#include <cerrno>
#include <memory>
#include <set>
#include <thread>
#include <vector>

namespace {

using Owned = std::unique_ptr<channel, void (*)(channel*)>;
Owned make(size_t capacity) { return {chan_init(capacity), chan_dispose}; }
void* value(intptr_t n) { return reinterpret_cast<void*>(n); }

}  // namespace

TEST(Channel, KeepsTheOrderAcrossTheEndOfTheRing) {
  ring_queue* queue = queue_init(2);
  EXPECT_EQ(queue_remove(queue), nullptr);
  EXPECT_EQ(queue_peek(queue), nullptr);
  queue_add(queue, value(1));
  queue_add(queue, value(2));
  EXPECT_EQ(queue_add(queue, value(3)), -1);
  EXPECT_EQ(errno, ENOBUFS);
  EXPECT_EQ(queue_remove(queue), value(1));
  queue_add(queue, value(3));
  EXPECT_EQ(queue_peek(queue), value(2));
  EXPECT_EQ(queue_remove(queue), value(2));
  EXPECT_EQ(queue_remove(queue), value(3));
  queue_dispose(queue);
  EXPECT_EQ(queue_init(size_t(1) << 28), nullptr);
  EXPECT_EQ(errno, EINVAL);
}

TEST(Channel, DeliversNothingOnceClosed) {
  Owned chan = make(2);
  chan_send(chan.get(), value(1));
  chan_send(chan.get(), value(2));
  EXPECT_EQ(chan_recv(chan.get(), nullptr), 0);  // discarded
  EXPECT_EQ(chan_close(chan.get()), 0);
  for (int result : {chan_recv(chan.get(), nullptr), chan_send(chan.get(), value(3)), chan_close(chan.get())}) {
    EXPECT_EQ(result, -1);
    EXPECT_EQ(errno, EPIPE);
  }
  EXPECT_EQ(chan_size(chan.get()), 1);
  EXPECT_TRUE(chan_is_closed(chan.get()));
}

TEST(Channel, CarriesCopiesOfValues) {
  Owned chan = make(4);
  chan_send_int32(chan.get(), -5);
  chan_send_int64(chan.get(), int64_t(1) << 40);
  chan_send_double(chan.get(), 2.5);
  chan_send_buf(chan.get(), "abc", 4);
  int32_t small;
  int64_t large;
  double real;
  char text[4];
  chan_recv_int32(chan.get(), &small);
  chan_recv_int64(chan.get(), &large);
  chan_recv_double(chan.get(), &real);
  chan_recv_buf(chan.get(), text, 4);
  EXPECT_EQ(small, -5);
  EXPECT_EQ(large, int64_t(1) << 40);
  EXPECT_EQ(real, 2.5);
  EXPECT_STREQ(text, "abc");
  chan_close(chan.get());
  EXPECT_EQ(chan_send_int32(chan.get(), 1), -1);  // and the copy is freed
}

TEST(Channel, SelectsWhatIsPossibleAtOnce) {
  Owned empty = make(1), full = make(1), unbuffered = make(0);
  channel *receiving[] = {empty.get(), unbuffered.get()}, *sending[] = {full.get()};
  void *out = nullptr, *values[] = {value(7)};
  EXPECT_EQ(chan_select(receiving, 2, &out, sending, 1, values), 2);
  EXPECT_EQ(chan_select(receiving, 2, &out, sending, 1, values), -1);
  chan_send(empty.get(), value(8));
  EXPECT_EQ(chan_select(receiving, 2, &out, sending, 1, values), 0);
  EXPECT_EQ(out, value(8));
}

// Every value arrives once, whoever sends and whoever takes it, with a queue between them or without.
TEST(ChannelThreads, LoseAndRepeatNothing) {
  constexpr int each = 500;
  for (size_t capacity : {0, 1, 15}) {
    Owned chan = make(capacity);
    std::vector<std::vector<void*>> taken(3);
    std::vector<std::thread> senders, receivers;
    for (auto& mine : taken)
      receivers.emplace_back([&] {
        for (void* v; chan_recv(chan.get(), &v) == 0;) mine.push_back(v);
      });
    std::atomic<int> sent = 0;
    for (int s = 0; s < 3; ++s)
      senders.emplace_back([&, s] {
        for (int i = 0; i < each; ++i) sent += chan_send(chan.get(), value(1 + s * each + i)) == 0;
      });
    for (auto& t : senders) t.join();
    while (chan_size(chan.get())) std::this_thread::yield();
    chan_close(chan.get());
    for (auto& t : receivers) t.join();
    std::multiset<void*> all;
    for (auto& mine : taken) all.insert(mine.begin(), mine.end());
    EXPECT_EQ(sent, 3 * each);
    EXPECT_EQ(all.size(), size_t(3 * each)) << capacity;
    EXPECT_EQ(std::set<void*>(all.begin(), all.end()).size(), all.size()) << capacity;
  }
}

TEST(ChannelThreads, ClosingReleasesWhoeverWaits) {
  Owned empty = make(1), full = make(1), unbuffered = make(0);
  chan_send(full.get(), value(1));
  std::atomic<int> failed = 0;
  std::thread threads[] = {std::thread([&] { failed += chan_recv(empty.get(), nullptr) == -1; }),
                           std::thread([&] { failed += chan_send(full.get(), value(2)) == -1; }),
                           std::thread([&] { failed += chan_send(unbuffered.get(), value(3)) == -1; })};  // it still owns the value
  std::this_thread::sleep_for(std::chrono::milliseconds(20));
  for (channel* chan : {empty.get(), full.get(), unbuffered.get()}) chan_close(chan);
  for (auto& t : threads) t.join();
  EXPECT_EQ(failed, 3);
}
