#include "ServerList.h"

#include <arpa/inet.h>

#include <algorithm>
#include <cstdlib>

#include "core/Json.h"

namespace {

constexpr std::string_view mark = "\xff\xff\xff\xff";

std::string message(std::string_view command, std::string_view body) { return std::string(mark).append(command).append("\n").append(body); }

std::optional<sockaddr_in> endpoint(const std::string& address) {
  size_t colon = address.find(':');
  if (colon == std::string::npos || colon != address.rfind(':')) return {};
  sockaddr_in at{};
  at.sin_family = AF_INET;
  at.sin_port = htons(uint16_t(std::strtol(address.c_str() + colon + 1, nullptr, 10)));
  if (inet_pton(AF_INET, address.substr(0, colon).c_str(), &at.sin_addr) != 1) return {};
  return at;
}

std::string addressOf(const sockaddr_in& at) {
  char host[INET_ADDRSTRLEN];
  inet_ntop(AF_INET, &at.sin_addr, host, sizeof host);
  return std::string(host) + ":" + std::to_string(ntohs(at.sin_port));
}

bool same(const sockaddr_in& a, const sockaddr_in& b) { return a.sin_addr.s_addr == b.sin_addr.s_addr && a.sin_port == b.sin_port; }

// A whole number, and no text that looks like one.
std::optional<int> integer(const Json& json, std::string_view member) {
  return json.isInteger(member) ? std::optional(json.number(member)) : std::nullopt;
}

}  // namespace

void ServerList::nextCycle(const std::optional<sockaddr_in>& master, int64_t now) {
  master_ = master;
  if (master_) send_(*master_, message("getservers", "{}"));
  std::erase_if(entries_, [this](const Entry& e) { return e.listedCycle < cycle_ - 1; });
  ++cycle_;
  for (Entry& entry : entries_) {
    if (!entry.probeAnswered) entry.ping = -1;
    probe(entry, now);
  }
}

void ServerList::probe(Entry& entry, int64_t now) {
  entry.probeAnswered = false;
  entry.probeCycle = cycle_;
  entry.probeSentAt = now;
  send_(entry.at, message("info", "{\"t\":" + std::to_string(cycle_) + "}"));
}

void ServerList::received(std::string_view datagram, const sockaddr_in& from, int64_t now) {
  if (!datagram.starts_with(mark)) return;
  datagram.remove_prefix(mark.size());
  size_t end = std::min(datagram.find('\n'), datagram.size());
  std::string_view command = datagram.substr(0, end);
  Json body = Json::parse(datagram.substr(std::min(end + 1, datagram.size())));
  if (!body.isObject()) return;
  if (command == "info") take(body, from, now);
  if (command != "servers" || !master_ || !same(from, *master_)) return;
  masterReplied_ = true;
  for (const Json& address : body.array("servers")) list(address.text(""), now);
}

void ServerList::list(const std::string& address, int64_t now) {
  auto at = endpoint(address);
  if (!at) return;
  auto known = std::ranges::find(entries_, address, &Entry::address);
  if (known == entries_.end()) {
    Entry entry;
    entry.address = address;
    entry.host = address.substr(0, address.rfind(':'));
    entry.port = ntohs(at->sin_port);
    entry.at = *at;
    entries_.push_back(std::move(entry));
    known = std::prev(entries_.end());
    probe(*known, now);
  }
  known->listedCycle = cycle_;
}

void ServerList::take(const Json& info, const sockaddr_in& from, int64_t now) {
  auto cycle = integer(info, "t");
  std::string address = addressOf(from);
  for (Entry& entry : entries_) {
    if (entry.address != address || entry.probeAnswered || entry.probeCycle != cycle) continue;
    entry.probeAnswered = true;
    entry.ping = int(now - entry.probeSentAt);
    entry.name = info.text("name", entry.name);
    entry.players = integer(info, "players").value_or(entry.players);
  }
}
