#pragma once

#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <ctime>
#include <memory>
#include <mutex>

// Blocking channels: one thread hands a pointer to another. Every function gives 0, or -1 with `errno` set.
// A channel owns its queue, never what travels through it: whoever receives a pointer owns what it points to.

struct ring_queue {
  int32_t count = 0, head = 0, capacity = 0;
  std::unique_ptr<void*[]> items;
};
ring_queue* queue_init(size_t capacity);
void queue_dispose(ring_queue* queue);
int queue_add(ring_queue* queue, void* value);
void* queue_remove(ring_queue* queue);  // the oldest; null when there is none
void* queue_peek(const ring_queue* queue);

struct channel {
  ring_queue* queue = nullptr;      // null: a send lasts until a receiver takes the value
  std::mutex recv_lock, send_lock;  // without a queue, one receiver and one sender at a time; locked before `lock`
  void* handoff = nullptr;          // what that sender offers while `send_waiting`
  std::mutex lock;                  // guards all the rest
  std::condition_variable recv_cond, send_cond;
  int32_t closed = 0, recv_waiting = 0, send_waiting = 0;
};
channel* chan_init(size_t capacity);  // 0: unbuffered
void chan_dispose(channel* chan);     // when no thread uses it any more
int chan_close(channel* chan);        // for good; what is still queued is not delivered
int chan_is_closed(channel* chan);
int chan_send(channel* chan, void* value);
int chan_recv(channel* chan, void** value);  // null: discarded
int chan_size(channel* chan);

// Does one of the operations that are possible right now, chosen at random. Returns its index, receiving ones first, or -1.
int chan_select(channel* recv_chans[], int recv_count, void** recv_out, channel* send_chans[], int send_count, void* send_values[]);

// A copy of the value is sent, and the receiving function frees it.
int chan_send_int32(channel* chan, int32_t value);
int chan_send_int64(channel* chan, int64_t value);
int chan_send_double(channel* chan, double value);
int chan_send_buf(channel* chan, const void* data, size_t size);
int chan_recv_int32(channel* chan, int32_t* value);
int chan_recv_int64(channel* chan, int64_t* value);
int chan_recv_double(channel* chan, double* value);
int chan_recv_buf(channel* chan, void* data, size_t size);

int current_utc_time(timespec* time);
