#pragma once

#include <functional>
#include <mutex>
#include <string>
#include <vector>

#include "SocketRequest.h"

struct CallbackListener {
  int commandId = 0;
  std::string group{};
  SocketCallback callback{};
  unsigned ticket = 0;  // its place among the listeners and requests of its connection
};

// Keeps the listeners of each command, but calls none of them. Any thread may use it.
class Listeners {
 public:
  void add(CallbackListener listener);
  std::vector<SocketCallback> of(int commandId, unsigned beforeTicket) const;
  void dropGroups(const std::function<bool(const std::string& group)>& which);

 private:
  mutable std::mutex lock_;
  std::vector<CallbackListener> listeners_;
};
