#include "ServerBrowser.h"

#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <mutex>
#include <thread>

#include "ServerList.h"
#include "net/ServerSettings.h"

namespace {

constexpr const char* masterPort = "27010";
constexpr int64_t cycleTime = 3000;  // ms

int64_t milliseconds() {
  return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

std::optional<sockaddr_in> lookUp(const std::string& host) {
  addrinfo hints{}, *found = nullptr;
  hints.ai_family = AF_INET;
  hints.ai_socktype = SOCK_DGRAM;
  if (getaddrinfo(host.c_str(), masterPort, &hints, &found)) return {};
  auto at = *reinterpret_cast<const sockaddr_in*>(found->ai_addr);
  freeaddrinfo(found);
  return at;
}

}  // namespace

struct ServerBrowser::State {
  explicit State(std::string host) : master(std::move(host)) {}
  ~State() {
    if (fd >= 0) ::close(fd);
  }
  const std::string master;
  const int fd = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  std::atomic<bool> running = true;
  std::mutex mutex;  // guards the list
  ServerList list{[this](const sockaddr_in& to, std::string_view datagram) {
    ::sendto(fd, datagram.data(), datagram.size(), 0, reinterpret_cast<const sockaddr*>(&to), sizeof to);
  }};
};

ServerBrowser* ServerBrowser::getInstance() {
  static auto* browser = new ServerBrowser;
  return browser;
}

void ServerBrowser::start() {
  stop();
  state_ = std::make_shared<State>(serverSettings().address);
  if (state_->fd >= 0) std::thread([state = state_] { run(state); }).detach();
}

void ServerBrowser::stop() {
  if (state_) state_->running = false;
  state_.reset();
}

std::vector<ServerBrowser::Server> ServerBrowser::servers() const {
  if (!state_) return {};
  std::vector<Server> list;
  {
    std::lock_guard lock(state_->mutex);
    list = state_->list.servers();
  }
  auto key = [](const Server& s) { return std::pair(s.name.empty() ? s.address : s.name, s.address); };
  std::ranges::stable_sort(list, {}, key);
  return list;
}

bool ServerBrowser::masterAnswered() const {
  if (!state_) return false;
  std::lock_guard lock(state_->mutex);
  return state_->list.masterReplied();
}

void ServerBrowser::run(const std::shared_ptr<State>& state) {
  std::optional<sockaddr_in> master;
  int64_t cycleStart = milliseconds() - cycleTime;
  while (state->running) {
    if (milliseconds() - cycleStart >= cycleTime) {
      if (!master) master = lookUp(state->master);
      std::lock_guard lock(state->mutex);
      cycleStart = milliseconds();
      state->list.nextCycle(master, cycleStart);
    }
    pollfd wait{state->fd, POLLIN, 0};
    if (::poll(&wait, 1, 100) <= 0) continue;
    char datagram[2048];
    sockaddr_in from{};
    socklen_t size = sizeof from;
    ssize_t count = ::recvfrom(state->fd, datagram, sizeof datagram, 0, reinterpret_cast<sockaddr*>(&from), &size);
    if (count <= 0) continue;
    std::lock_guard lock(state->mutex);
    state->list.received({datagram, size_t(count)}, from, milliseconds());
  }
}
