#include "Channel.h"

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <new>
#include <random>
#include <vector>

namespace {

int fail(int error) {
  errno = error;
  return -1;
}

int sendBuffered(channel* chan, void* value) {
  std::unique_lock lock(chan->lock);
  ++chan->send_waiting;
  chan->send_cond.wait(lock, [&] { return chan->closed || chan->queue->count < chan->queue->capacity; });
  --chan->send_waiting;
  if (chan->closed) return fail(EPIPE);
  int result = queue_add(chan->queue, value);
  if (chan->recv_waiting) chan->recv_cond.notify_one();
  return result;
}

int recvBuffered(channel* chan, void** value) {
  std::unique_lock lock(chan->lock);
  ++chan->recv_waiting;
  chan->recv_cond.wait(lock, [&] { return chan->closed || chan->queue->count; });
  --chan->recv_waiting;
  if (chan->closed) return fail(EPIPE);
  void* oldest = queue_remove(chan->queue);
  if (value) *value = oldest;
  if (chan->send_waiting) chan->send_cond.notify_one();
  return 0;
}

// The receiver clears `send_waiting`, so that no second receiver takes the same value. If the flag is still set when the channel closes,
// the value remains the sender's.
int sendUnbuffered(channel* chan, void* value) {
  std::lock_guard sender(chan->send_lock);
  std::unique_lock lock(chan->lock);
  if (chan->closed) return fail(EPIPE);
  chan->handoff = value;
  chan->send_waiting = 1;
  if (chan->recv_waiting) chan->recv_cond.notify_one();
  chan->send_cond.wait(lock, [&] { return chan->closed || !chan->send_waiting; });
  if (!chan->send_waiting) return 0;
  chan->send_waiting = 0;
  return fail(EPIPE);
}

int recvUnbuffered(channel* chan, void** value) {
  std::lock_guard receiver(chan->recv_lock);
  std::unique_lock lock(chan->lock);
  chan->recv_waiting = 1;
  chan->recv_cond.wait(lock, [&] { return chan->closed || chan->send_waiting; });
  chan->recv_waiting = 0;
  if (chan->closed) return fail(EPIPE);
  if (value) *value = chan->handoff;
  chan->send_waiting = 0;
  chan->send_cond.notify_one();
  return 0;
}

bool canRecv(channel* chan) {
  std::lock_guard lock(chan->lock);
  return chan->queue ? chan->queue->count > 0 : chan->send_waiting > 0;
}

bool canSend(channel* chan) {
  std::lock_guard lock(chan->lock);
  return chan->queue ? chan->queue->count < chan->queue->capacity : chan->recv_waiting > 0;
}

template <class T>
int recvValue(channel* chan, T* value) {
  return chan_recv_buf(chan, value, sizeof *value);
}

}  // namespace

ring_queue* queue_init(size_t capacity) {
  constexpr size_t most = (size_t(1) << 28) - 1;
  if (capacity > most) {
    errno = EINVAL;
    return nullptr;
  }
  std::unique_ptr<ring_queue> queue(new (std::nothrow) ring_queue);
  if (queue) queue->items.reset(new (std::nothrow) void*[capacity]);
  if (!queue || !queue->items) {
    errno = ENOMEM;
    return nullptr;
  }
  queue->capacity = int32_t(capacity);
  return queue.release();
}

void queue_dispose(ring_queue* queue) { delete queue; }

int queue_add(ring_queue* queue, void* value) {
  if (queue->count == queue->capacity) return fail(ENOBUFS);
  queue->items[(queue->head + queue->count++) % queue->capacity] = value;
  return 0;
}

void* queue_remove(ring_queue* queue) {
  if (!queue->count) return nullptr;
  void* value = queue->items[queue->head];
  queue->head = (queue->head + 1) % queue->capacity;
  --queue->count;
  return value;
}

void* queue_peek(const ring_queue* queue) { return queue->count ? queue->items[queue->head] : nullptr; }

channel* chan_init(size_t capacity) {
  ring_queue* queue = capacity ? queue_init(capacity) : nullptr;
  if (capacity && !queue) return nullptr;
  auto* chan = new (std::nothrow) channel;
  if (chan)
    chan->queue = queue;
  else {
    queue_dispose(queue);
    errno = ENOMEM;
  }
  return chan;
}

void chan_dispose(channel* chan) {
  queue_dispose(chan->queue);
  delete chan;
}

int chan_close(channel* chan) {
  std::lock_guard lock(chan->lock);
  if (chan->closed) return fail(EPIPE);
  chan->closed = 1;
  chan->recv_cond.notify_all();
  chan->send_cond.notify_all();
  return 0;
}

int chan_is_closed(channel* chan) {
  std::lock_guard lock(chan->lock);
  return chan->closed;
}

int chan_send(channel* chan, void* value) { return chan->queue ? sendBuffered(chan, value) : sendUnbuffered(chan, value); }

int chan_recv(channel* chan, void** value) { return chan->queue ? recvBuffered(chan, value) : recvUnbuffered(chan, value); }

int chan_size(channel* chan) {
  std::lock_guard lock(chan->lock);
  return chan->queue ? chan->queue->count : 0;
}

int chan_select(channel* recv_chans[], int recv_count, void** recv_out, channel* send_chans[], int send_count, void* send_values[]) {
  std::vector<int> ready;
  for (int i = 0; i < recv_count; ++i)
    if (canRecv(recv_chans[i])) ready.push_back(i);
  for (int i = 0; i < send_count; ++i)
    if (canSend(send_chans[i])) ready.push_back(recv_count + i);
  if (ready.empty()) return -1;
  timespec now{};
  current_utc_time(&now);
  int chosen = ready[std::minstd_rand(uint32_t(now.tv_nsec))() % ready.size()];
  int result = chosen < recv_count ? chan_recv(recv_chans[chosen], recv_out)
                                   : chan_send(send_chans[chosen - recv_count], send_values[chosen - recv_count]);
  return result == 0 ? chosen : -1;
}

int chan_send_buf(channel* chan, const void* data, size_t size) {
  void* copy = std::malloc(size ? size : 1);
  if (!copy) return -1;
  std::memcpy(copy, data, size);
  int result = chan_send(chan, copy);
  if (result) std::free(copy);
  return result;
}

int chan_recv_buf(channel* chan, void* data, size_t size) {
  void* copy = nullptr;
  int result = chan_recv(chan, &copy);
  if (result) return result;
  std::memcpy(data, copy, size);
  std::free(copy);
  return 0;
}

int chan_send_int32(channel* chan, int32_t value) { return chan_send_buf(chan, &value, sizeof value); }
int chan_send_int64(channel* chan, int64_t value) { return chan_send_buf(chan, &value, sizeof value); }
int chan_send_double(channel* chan, double value) { return chan_send_buf(chan, &value, sizeof value); }
int chan_recv_int32(channel* chan, int32_t* value) { return recvValue(chan, value); }
int chan_recv_int64(channel* chan, int64_t* value) { return recvValue(chan, value); }
int chan_recv_double(channel* chan, double* value) { return recvValue(chan, value); }

int current_utc_time(timespec* time) { return clock_gettime(CLOCK_REALTIME, time); }
