// Secret messages through the whole path of a connection: encrypted, sent, cut from the stream, decrypted, checked, heard on
// the line's thread and handed to the main thread; beside the same bytes through a bare socket.
#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <netinet/tcp.h>
#include <unistd.h>

#include <thread>

#include "engine/App.h"
#include "engine/Testing.h"
#include "match/Bytes.h"
#include "net/ServerSettings.h"
#include "net/SocketTCP.h"

namespace {

constexpr int burst = 10'000, ask = 7000, askBurst = 7001;
const std::string message = R"({"status":"ok","result":{"text":")" + std::string(160, 'x') + "\"}}";  // 200 bytes

void sendAll(int fd, std::string_view bytes) {
  for (ssize_t n; !bytes.empty() && (n = ::send(fd, bytes.data(), bytes.size(), MSG_NOSIGNAL)) > 0;) bytes.remove_prefix(size_t(n));
}

std::string frames(int count) {
  std::string all, secret = *encrypted(message, serverSettings().key);
  while (count--) writeFrame(all, ask, SecretPayload, secret);
  return all;
}

// Accepts the session, gives back what it is sent, and sends a burst when asked to.
class Server {
 public:
  Server() {
    serverSettings().key = "0123456789abcdef";
    sockaddr_in at{};
    at.sin_family = AF_INET;
    at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof at;
    auto* address = reinterpret_cast<sockaddr*>(&at);
    if (::bind(listener_, address, size) || ::listen(listener_, 4) || ::getsockname(listener_, address, &size)) std::abort();
    port = ntohs(at.sin_port);
    thread_ = std::thread([this] { serve(); });
  }
  ~Server() {
    ::shutdown(listener_, SHUT_RDWR);
    thread_.join();
    ::close(listener_);
  }
  int port = 0;

 private:
  void serve() {
    const std::string all = frames(burst);
    for (int fd; (fd = ::accept(listener_, nullptr, nullptr)) >= 0; ::close(fd)) {
      int on = 1;
      setsockopt(fd, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
      StreamReader reader;
      std::vector<char> payload;
      std::string out;
      char chunk[65536];
      int id;
      short type;
      writeFrame(out, Session::Greeting, RawPayload, ByteWriter().i32(1).text());
      do {
        sendAll(fd, out);
        out.clear();
        ssize_t count = ::recv(fd, chunk, sizeof chunk, 0);
        if (count <= 0) break;
        reader.append({chunk, size_t(count)});
        while (reader.next(id, type, payload))
          id == askBurst ? void(out += all) : writeFrame(out, id, type, {payload.data(), payload.size()});
      } while (true);
    }
  }
  const int listener_ = ::socket(AF_INET, SOCK_STREAM, 0);
  std::thread thread_;
};

class Bare {
 public:
  explicit Bare(const Server& server) {
    sockaddr_in at{};
    at.sin_family = AF_INET;
    at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    at.sin_port = htons(uint16_t(server.port));
    int on = 1;
    if (::connect(fd_, reinterpret_cast<sockaddr*>(&at), sizeof at)) std::abort();
    setsockopt(fd_, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    receive(13);  // the greeting
  }
  ~Bare() { ::close(fd_); }
  void send(std::string_view bytes) { sendAll(fd_, bytes); }
  void receive(size_t bytes) {
    char chunk[65536];
    for (ssize_t n; bytes && (n = ::recv(fd_, chunk, std::min(bytes, sizeof chunk), 0)) > 0;) bytes -= size_t(n);
  }

 private:
  const int fd_ = ::socket(AF_INET, SOCK_STREAM, 0);
};

struct Program : engine::App {
  bool onStart() override { return true; }
};

// A program without pictures, whose frames follow one another without a pause.
class Whole {
 public:
  explicit Whole(const Server& server) {
    socket.initForTest();
    socket.connectSocket("127.0.0.1", server.port);
    app.waitFor([&] { return socket.connected(); });
  }
  ~Whole() { socket.destroy(); }
  void until(int count, int pause = 0) {  // microseconds between the frames
    while (heard < count) {
      if (pause) usleep(unsigned(pause));
      app.step(1, 0);
    }
  }
  Program program;
  engine::TestApp app{program, {.pictures = false}};
  SocketTCP socket;
  int heard = 0;
  SocketTCP::Callback hear = [this](int, const char*) { engine::post([this] { ++heard; }); };
};

void NetRoundTripBare(benchmark::State& run) {
  Server server;
  Bare bare(server);
  const std::string frame = frames(1);
  for (auto _ : run) {
    bare.send(frame);
    bare.receive(frame.size());
  }
}
BENCHMARK(NetRoundTripBare)->UseRealTime();

void NetRoundTrip(benchmark::State& run) {
  Server server;
  Whole whole(server);
  for (auto _ : run) {
    whole.socket.cmdAES(ask, message, whole.hear);
    whole.until(whole.heard + 1);
  }
}
BENCHMARK(NetRoundTrip)->UseRealTime();

void NetBurstBare(benchmark::State& run) {
  Server server;
  Bare bare(server);
  const size_t size = frames(burst).size();
  std::string request;
  writeFrame(request, askBurst, RawPayload, "");
  for (auto _ : run) {
    bare.send(request);
    bare.receive(size);
  }
  run.SetItemsProcessed(run.iterations() * burst);
}
BENCHMARK(NetBurstBare)->UseRealTime();

void NetBurst(benchmark::State& run) {
  Server server;
  Whole whole(server);
  whole.socket.listen(ask, "System", whole.hear);
  for (auto _ : run) {
    whole.socket.cmdBytes(askBurst, "");
    whole.until(whole.heard + burst, 1000);
  }
  run.SetItemsProcessed(run.iterations() * burst);
}
BENCHMARK(NetBurst)->UseRealTime();

}  // namespace
