#include "SocketUDP.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <utility>

#include "Transport.h"
#include "match/Bytes.h"

namespace {
constexpr size_t datagramHeaderSize = 17;
constexpr int nap = 50;  // ms
}  // namespace

SocketUDP::SocketUDP(int firstSequence, std::function<bool()> asleep, Received received)
    : asleep_(std::move(asleep)), received_(std::move(received)), sequence_(firstSequence) {}

bool SocketUDP::connect(const PeerAddress& server, int32_t sessionId) {
  closeSocket();
  sessionId_ = sessionId;
  lastSequence_ = 0;
  auto* address = reinterpret_cast<const sockaddr*>(&server.address);
  fd_ = ::socket(address->sa_family, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  // Connected, it gets nothing but what the server sends.
  if (fd_ < 0 || ::connect(fd_, address, server.length)) {
    if (fd_ >= 0) ::close(std::exchange(fd_, -1));
    return false;
  }
  open_ = true;
  thread_ = std::thread([this] { receive(); });
  return true;
}

void SocketUDP::closeSocket() {
  if (!open_) return;
  open_ = false;
  ::shutdown(fd_, SHUT_RDWR);  // wakes the thread
  thread_.join();
  ::close(std::exchange(fd_, -1));
}

void SocketUDP::cmd(int id, short type, std::string_view body) {
  if (!open_) return;
  const std::lock_guard inOrder(sending_);  // the server drops a number that comes after a higher one
  ByteWriter datagram;
  datagram.i32(sessionId_).i32(++sequence_).i32(id).u8(uint8_t(type)).i32(int32_t(body.size())).bytes(body);
  ::send(fd_, datagram.text().data(), datagram.size(), MSG_NOSIGNAL);
}

void SocketUDP::receive() {
  char datagram[longest];
  while (open_) {
    // Asleep it does not ask the socket at all: an error that waits there would wake it again and again.
    pollfd wait{asleep_() ? -1 : fd_, POLLIN, 0};
    ::poll(&wait, 1, wait.fd < 0 ? nap : -1);
    if (!open_ || asleep_()) continue;
    ssize_t count = ::recv(fd_, datagram, sizeof datagram, 0);
    if (count > 0)
      received(datagram, int(count));
    else if (open_)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));  // nobody listens there right now
  }
}

void SocketUDP::received(const char* data, int length) {
  if (length < int(datagramHeaderSize)) return;
  ByteReader header({data, size_t(length)});
  int32_t session = header.i32(), sequence = header.i32(), id = header.i32();
  header.u8();
  bool hasPayload = header.i32() != 0;
  if (session != sessionId_ || sequence <= lastSequence_) return;
  lastSequence_ = sequence;
  received_(id, hasPayload ? length - int(datagramHeaderSize) : 0, data + datagramHeaderSize);
}
