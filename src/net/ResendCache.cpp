#include "ResendCache.h"

#include <algorithm>
#include <utility>

bool ResendCache::keeps(int commandId) {
  static constexpr int never[] = {0, 5, 6, 10, 106, 300, 5700};
  return std::ranges::find(never, commandId) == std::end(never);
}

void ResendCache::remember(SocketMessage message) {
  std::lock_guard lock(lock_);
  std::erase_if(messages_, [&](const SocketMessage& old) { return old.sentAt + keptFor < message.sentAt; });
  messages_.push_back(std::move(message));
}

void ResendCache::answered(int commandId, unsigned ticket) {
  std::lock_guard lock(lock_);
  auto message = std::find_if(messages_.begin(), messages_.end(),
                              [&](const SocketMessage& m) { return m.ticket == ticket && m.commandId == commandId; });
  if (message != messages_.end()) messages_.erase(message);
}

void ResendCache::forget(unsigned ticket) {
  std::lock_guard lock(lock_);
  std::erase_if(messages_, [&](const SocketMessage& m) { return m.ticket == ticket; });
}

std::vector<SocketMessage> ResendCache::take(double now) {
  std::lock_guard lock(lock_);
  std::erase_if(messages_, [&](const SocketMessage& m) { return m.sentAt + keptFor < now; });
  return std::exchange(messages_, {});
}

void ResendCache::clear() {
  std::lock_guard lock(lock_);
  messages_.clear();
}
