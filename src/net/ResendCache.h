#pragma once

#include <mutex>
#include <string>
#include <vector>

// A message that a resumed session sends again unless it has been answered.
struct SocketMessage {
  int commandId = 0;
  short type = 0;
  std::string body{};
  unsigned ticket = 0;  // of the listener that waits for the reply; 0: nobody does
  bool once = false;    // was not sent yet, and then never again
  int lobbyKind = 0;    // what the connection had joined
  double sentAt = 0;
};

class ResendCache {
 public:
  static constexpr double keptFor = 30;  // seconds
  static bool keeps(int commandId);      // not what the session says for itself, nor what would be stale
  void remember(SocketMessage message);
  void answered(int commandId, unsigned ticket);  // the reply went to this listener, or to none that waited
  void forget(unsigned ticket);
  std::vector<SocketMessage> take(double now);  // what is still worth sending, oldest first
  void clear();

 private:
  std::mutex lock_;
  std::vector<SocketMessage> messages_;
};
