#include "Ports.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>
#include <utility>

#include "World.h"

namespace standin {
namespace {

int boundSocket(int type, const std::string& address, int port) {
  sockaddr_in at{};
  at.sin_family = AF_INET;
  at.sin_port = htons(uint16_t(port));
  if (inet_pton(AF_INET, address.c_str(), &at.sin_addr) != 1) return -1;
  const int fd = ::socket(AF_INET, type | SOCK_NONBLOCK | SOCK_CLOEXEC, 0), on = 1;
  if (type == SOCK_STREAM) setsockopt(fd, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  if (::bind(fd, reinterpret_cast<sockaddr*>(&at), sizeof at) == 0 && (type != SOCK_STREAM || ::listen(fd, 16) == 0)) return fd;
  ::close(fd);
  return -1;
}

}  // namespace

Ports::Ports(std::string chosen) : address(std::move(chosen)) {
  if (!address.empty()) {
    if (!address.starts_with("127.")) throw std::runtime_error("The stand-in server listens on loopback only, not on " + address + ".");
    if (!bind()) throw std::runtime_error("The ports 1433 and 27010 of " + address + " are taken.");
    return;
  }
  // Takes a loopback address of its own, so that tests can run side by side and still use the real ports.
  const unsigned first = unsigned(getpid()) * 16;
  for (unsigned n = first; n < first + 4096; ++n) {
    address = "127." + std::to_string(1 + n / 65536 % 254) + "." + std::to_string(n / 256 % 256) + "." + std::to_string(n % 256);
    if (bind()) return;
  }
  throw std::runtime_error("No loopback address has the ports 1433 and 27010 free.");
}

bool Ports::bind() {
  listener = boundSocket(SOCK_STREAM, address, World::port);
  datagrams = boundSocket(SOCK_DGRAM, address, World::port);
  master = boundSocket(SOCK_DGRAM, address, masterPort);
  if (listener >= 0 && datagrams >= 0 && master >= 0) return true;
  close();
  return false;
}

void Ports::close() {
  for (int* fd : {&listener, &datagrams, &master})
    if (*fd >= 0) ::close(std::exchange(*fd, -1));
}

}  // namespace standin
