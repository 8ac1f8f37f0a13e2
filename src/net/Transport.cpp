#include "Transport.h"

#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <thread>
#include <utility>

#include "Frame.h"
#include "engine/Clock.h"

namespace {

// False: the line is dead. The silence must have lasted on the game's clock, too, which a test may hold still.
bool awaitData(int fd) {
  constexpr int glance = 50;  // ms
  const engine::Deadline dead = engine::Deadline::in(Transport::silence / 1000.);
  for (int patience = Transport::silence;; patience = glance) {
    pollfd wait{fd, POLLIN, 0};
    const int ready = ::poll(&wait, 1, patience);
    if (ready > 0) return true;
    if (ready < 0 ? errno != EINTR : dead.left() <= 0) return false;
  }
}

}  // namespace

std::shared_ptr<Transport> Transport::open(std::string host, std::string service, Calls calls) {
  auto line = std::make_shared<Transport>(std::move(host), std::move(service), std::move(calls));
  std::thread([line] { line->run(); }).detach();
  return line;
}

Transport::Transport(std::string host, std::string service, Calls calls)
    : host_(std::move(host)), service_(std::move(service)), calls_(std::move(calls)), sendChannel_(chan_init(15), chan_dispose) {}

void Transport::send(int id, short type, std::string_view payload) {
  bool idle;
  {
    std::lock_guard lock(lock_);
    idle = sendBuffer_.empty();
    writeFrame(sendBuffer_, id, type, payload);
  }
  if (idle) chan_send(sendChannel_.get(), nullptr);
}

void Transport::breakOff() { end(Broken); }

void Transport::close() {
  std::lock_guard call(telling_);
  flush();  // a last word, such as the logout
  end(Closed);
}

void Transport::end(State how) {
  std::lock_guard lock(lock_);
  state_ = std::max(state_.load(), how);
  if (fd_ >= 0) ::shutdown(fd_, SHUT_RDWR);  // wakes both threads, also out of a connect
  ended_.notify_all();
}

template <class Call, class... A>
void Transport::tell(const Call& call, A&&... a) {
  std::lock_guard lock(telling_);
  if (state_ != Closed) call(std::forward<A>(a)...);
}

void Transport::run() {
  auto attempt = [this](int family, const char* name) {
    bool made = connect(family);
    std::printf("%s %s\n", name, made ? "CONNECTED" : "FAILED");
    return made;
  };
  const bool made = attempt(AF_INET, "IPV4") || attempt(AF_INET6, "IPV6");
  if (made) {
    std::thread writer([this] { write(); });
    read();
    breakOff();
    chan_close(sendChannel_.get());
    writer.join();
    hangUp();
  }
  tell(calls_.over, made);
}

bool Transport::connect(int family) {
  addrinfo hints{}, *first = nullptr;
  hints.ai_family = family;
  hints.ai_socktype = SOCK_STREAM;
  if (state_ != Open || getaddrinfo(host_.c_str(), service_.c_str(), &hints, &first)) return false;
  std::unique_ptr<addrinfo, void (*)(addrinfo*)> found(first, freeaddrinfo);
  int fd = ::socket(first->ai_family, first->ai_socktype | SOCK_NONBLOCK | SOCK_CLOEXEC, first->ai_protocol);
  if (!take(fd)) return false;
  int error = ::connect(fd, first->ai_addr, first->ai_addrlen) ? errno : 0;
  if (error == EINPROGRESS) {
    pollfd wait{fd, POLLOUT, 0};
    int ready = ::poll(&wait, 1, silence);
    while (ready < 0 && errno == EINTR) ready = ::poll(&wait, 1, silence);
    socklen_t size = sizeof error;
    if (ready > 0) getsockopt(fd, SOL_SOCKET, SO_ERROR, &error, &size);
  }
  if (error || state_ != Open) {
    hangUp();
    return false;
  }
  int on = 1;
  setsockopt(fd, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  setsockopt(fd, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  std::memcpy(&peer_.address, first->ai_addr, first->ai_addrlen);
  peer_.length = first->ai_addrlen;
  return true;
}

bool Transport::take(int fd) {
  std::lock_guard lock(lock_);
  if (state_ == Open)
    fd_ = fd;
  else if (fd >= 0)
    ::close(fd);
  return fd_ >= 0;
}

void Transport::hangUp() {
  std::lock_guard lock(lock_);
  ::close(std::exchange(fd_, -1));
}

bool Transport::pause(double s) {
  std::unique_lock lock(lock_);
  return !ended_.wait_for(lock, std::chrono::duration<double>(s), [this] { return state_ != Open; });
}

void Transport::read() {
  StreamReader reader;
  std::vector<char> payload;
  char chunk[4096];
  int id;
  short type;
  while (!reader.broken()) {
    if (!awaitData(fd_)) return;
    ssize_t count = ::recv(fd_, chunk, sizeof chunk, 0);
    if (count < 0 && (errno == EINTR || errno == EAGAIN)) continue;
    if (count <= 0) return;
    reader.append({chunk, size_t(count)});
    while (reader.next(id, type, payload)) {
      if (state_ != Open) return;
      tell(calls_.frame, *this, id, type, payload);
      if (rest_ > 0 && !pause(std::exchange(rest_, 0))) return;
    }
  }
}

void Transport::write() {
  while (chan_recv(sendChannel_.get(), nullptr) == 0)
    for (int error = flush(); error; error = flush()) {
      if (error != EAGAIN && error != EINTR) return breakOff();
      pollfd wait{fd_, POLLOUT, 0};
      ::poll(&wait, 1, -1);
    }
}

int Transport::flush() {
  std::lock_guard lock(lock_);  // nobody else may write into the midst of a frame
  while (!sendBuffer_.empty()) {
    ssize_t count = ::send(fd_, sendBuffer_.data(), sendBuffer_.size(), MSG_NOSIGNAL);
    if (count < 0) return errno;
    sendBuffer_.erase(0, size_t(count));
  }
  return 0;
}
