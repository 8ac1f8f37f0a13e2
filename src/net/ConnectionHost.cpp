#include "ConnectionHost.h"

namespace {
ConnectionHost* latest = nullptr;
}

ConnectionHost::ConnectionHost() : before_(latest) { latest = this; }

ConnectionHost::~ConnectionHost() { latest = before_; }

ConnectionHost& ConnectionHost::get() {
  struct Plain : ConnectionHost {};
  if (!latest) new Plain;
  return *latest;
}

void ConnectionHost::enterMatch(MatchReceiver& page) {
  std::lock_guard lock(matchLock_);
  matchPage_ = &page;
}

void ConnectionHost::leaveMatch(MatchReceiver& page) {
  std::lock_guard lock(matchLock_);
  if (matchPage_ == &page) matchPage_ = nullptr;
}
