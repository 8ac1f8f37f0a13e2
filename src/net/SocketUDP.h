#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <string_view>
#include <thread>

struct PeerAddress;

// The datagrams beside a lobby or match connection, to and from the same server: match packets and latency probes.
// A thread of its own receives; the rest belongs to the main thread, but for sending from within `Received`.
class SocketUDP {
 public:
  static constexpr size_t longest = 1200;
  using Received = std::function<void(int id, int length, const char* payload)>;
  SocketUDP(int firstSequence, std::function<bool()> asleep, Received received);  // while asleep it reads nothing
  ~SocketUDP() { closeSocket(); }
  SocketUDP(const SocketUDP&) = delete;
  SocketUDP& operator=(const SocketUDP&) = delete;

  bool connect(const PeerAddress& server, int32_t sessionId);
  void closeSocket();  // waits for the thread
  bool open() const { return open_; }
  int sequence() const { return sequence_; }  // call it only once the socket is closed

  void cmd(int id, short type = 1, std::string_view body = {});
  void cmdBytes(int id, std::string_view body) { cmd(id, 1, body); }
  void cmdBytes(int id, const char* data, int length) { cmd(id, 1, {data, size_t(length)}); }

  void received(const char* data, int length);  // drops what is short, foreign or stale

 private:
  void receive();
  const std::function<bool()> asleep_;
  const Received received_;
  std::thread thread_;
  std::atomic<bool> open_ = false;
  std::mutex sending_;
  int32_t sequence_;  // of the last datagram sent
  int32_t sessionId_ = 0, lastSequence_ = 0;
  int fd_ = -1;
};
