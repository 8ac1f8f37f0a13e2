#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <unistd.h>

#include "TestController.h"
#include "engine/Testing.h"
#include "net/SocketTCP.h"

namespace {

std::string hex(std::string_view bytes) {
  std::string out;
  for (unsigned char c : bytes) out += "0123456789abcdef"[c / 16], out += "0123456789abcdef"[c % 16];
  return out;
}
std::string unhex(std::string_view digits) {
  std::string out;
  for (size_t i = 0; i < digits.size(); i += 2) out += char(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16));
  return out;
}

// A server that shares no code with the game: it knows bytes.
class Peer {
 public:
  explicit Peer(engine::TestApp& app) : app_(app) {
    sockaddr_in at{};
    at.sin_family = AF_INET;
    at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof at;
    auto* address = reinterpret_cast<sockaddr*>(&at);
    const bool ready = !::bind(listener_, address, size) && !::listen(listener_, 1) && !::getsockname(listener_, address, &size) &&
                       !::bind(datagrams_, address, size);
    EXPECT_TRUE(ready);
    port = ntohs(at.sin_port);
  }
  ~Peer() {
    for (int fd : {line_, listener_, datagrams_}) ::close(fd);
  }
  void answer() {
    wait(listener_);
    line_ = ::accept(listener_, nullptr, nullptr);
  }
  void hangUp() { ::shutdown(line_, SHUT_RDWR); }
  void say(std::string_view digits) {
    const std::string bytes = unhex(digits);
    EXPECT_EQ(::send(line_, bytes.data(), bytes.size(), MSG_NOSIGNAL), ssize_t(bytes.size()));
  }
  std::string hear(size_t count) {  // leaves out the heartbeats
    std::string bytes;
    while (bytes.size() < count && wait(line_)) {
      char c;
      if (::recv(line_, &c, 1, 0) != 1) break;
      bytes += c;
      if (bytes == unhex("060000000300000000")) bytes.clear();
    }
    return bytes;
  }
  std::string datagram() {
    char bytes[2000];
    return wait(datagrams_) ? hex({bytes, size_t(::recv(datagrams_, bytes, sizeof bytes, 0))}) : "none";
  }
  int port = 0;

 private:
  bool wait(int fd) {
    return app_.waitFor([fd] {
      pollfd readable{fd, POLLIN, 0};
      return ::poll(&readable, 1, 0) > 0;
    });
  }
  engine::TestApp& app_;
  const int listener_ = ::socket(AF_INET, SOCK_STREAM, 0), datagrams_ = ::socket(AF_INET, SOCK_DGRAM, 0);
  int line_ = -1;
};

}  // namespace

TEST(WireThreads, IsWhatOtherServersSpeak) {
  EmptyApp program;
  engine::TestApp app(program, {.pictures = false});
  TestController controller;
  SocketTCP socket(controller);
  controller.lobby = &socket;
  socket.init(true);
  Peer peer(app);
  socket.connectSocket("127.0.0.1", peer.port);

  peer.answer();
  peer.say("0100000001040000002a000000");  // greeting: session 42
  EXPECT_EQ(hex(peer.hear(9)), "000000000300000000");
  peer.say("000000000300000000");
  const std::string device =
      R"({"device":"ANDROID","token":"t","playerId":"p","connection":"wifi","version":"32.13","versionCode":"321300","language":"EN"})";
  EXPECT_EQ(hex(peer.hear(9)), "05000000037c000000");
  EXPECT_EQ(peer.hear(device.size()), device);
  EXPECT_EQ(peer.datagram(), "2a00000001000000000000000100000000");    // hello
  EXPECT_EQ(peer.datagram(), "2a0000000200000004000000010100000001");  // the first latency probe

  const std::string join = R"({"iid":"the-lobby"})";
  socket.connectToLobby([] {});
  EXPECT_EQ(peer.hear(9 + join.size()), unhex("c90000000313000000") + join);
  peer.say("c9000000030f000000" + hex(R"({"status":"ok"})"));
  peer.hangUp();
  peer.answer();
  peer.say("0100000001040000002b000000");  // offers session 43, but the game resumes 42
  EXPECT_EQ(hex(peer.hear(13)), "0a00000001040000002a000000");
  peer.say("0a000000010100000002");
  EXPECT_EQ(peer.hear(9 + join.size()), unhex("c90000000313000000") + join);
}
