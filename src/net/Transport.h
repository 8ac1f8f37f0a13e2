#pragma once

#include <netinet/in.h>

#include <atomic>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "Channel.h"

struct PeerAddress {
  sockaddr_storage address{};
  socklen_t length = 0;
};

// One TCP connection: it looks the host up, connects, reads and writes on threads of its own until it breaks or is
// closed. It makes its `Calls` on those threads, one at a time. After `close` it makes none, so its owner may go; threads that are still
// busy then end by themselves and close the descriptor.
class Transport {
 public:
  static constexpr int silence = 5000;  // ms without a sign from the other end: the line is dead
  struct Calls {
    std::function<void(Transport&, int id, short type, std::vector<char>& payload)> frame;
    std::function<void(bool wasConnected)> over;  // the last one
  };
  static std::shared_ptr<Transport> open(std::string host, std::string service, Calls calls);
  Transport(std::string host, std::string service, Calls calls);

  void send(int id, short type, std::string_view payload);
  void rest(double s) { rest_ = s; }  // from within `frame`: the next one waits
  void breakOff();                    // as if the line had broken
  void close();
  const PeerAddress& peer() const { return peer_; }  // from the first frame on

 private:
  enum State { Open, Broken, Closed };
  void run();
  bool connect(int family);
  void read();
  void write();
  int flush();  // 0 when all is sent, or else the `errno`
  void end(State how);
  bool pause(double s);  // false if the connection ended meanwhile
  bool take(int fd);
  void hangUp();
  template <class Call, class... A>
  void tell(const Call& call, A&&... a);

  const std::string host_, service_;
  const Calls calls_;
  const std::unique_ptr<channel, void (*)(channel*)> sendChannel_;  // wakes the writing thread
  std::recursive_mutex telling_;                                    // held during a call, and while closing
  std::atomic<State> state_ = Open;
  PeerAddress peer_;
  double rest_ = 0;

  std::mutex lock_;  // guards the rest
  std::condition_variable ended_;
  int fd_ = -1;
  std::string sendBuffer_;
};
