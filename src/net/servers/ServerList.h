#pragma once

#include <netinet/in.h>

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "ServerBrowser.h"

class Json;

// The servers that the browser knows. It reads their datagrams, but has no socket and no clock: the caller passes the time, in
// milliseconds.
class ServerList {
 public:
  using Send = std::function<void(const sockaddr_in& to, std::string_view datagram)>;
  explicit ServerList(Send send) : send_(std::move(send)) {}

  void nextCycle(const std::optional<sockaddr_in>& master, int64_t now);
  void received(std::string_view datagram, const sockaddr_in& from, int64_t now);
  std::vector<ServerBrowser::Server> servers() const { return {entries_.begin(), entries_.end()}; }
  bool masterReplied() const { return masterReplied_; }

 private:
  struct Entry : ServerBrowser::Server {
    sockaddr_in at{};
    int listedCycle = 0, probeCycle = 0;
    int64_t probeSentAt = 0;
    bool probeAnswered = false;
  };
  void list(const std::string& address, int64_t now);
  void take(const Json& info, const sockaddr_in& from, int64_t now);
  void probe(Entry& entry, int64_t now);

  const Send send_;
  std::optional<sockaddr_in> master_{};
  std::vector<Entry> entries_{};
  int cycle_ = 0;
  bool masterReplied_ = false;
};
