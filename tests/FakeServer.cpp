#include "FakeServer.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <random>

#include "engine/Clock.h"
#include "match/Bytes.h"
#include "match/Wire.h"
#include "net/ServerSettings.h"
#include "net/Session.h"

namespace {

constexpr int masterPort = 27010;
constexpr std::string_view browserMark = "\xff\xff\xff\xff";

sockaddr_in place(const std::string& address, int port) {
  sockaddr_in at{};
  at.sin_family = AF_INET;
  at.sin_port = htons(uint16_t(port));
  inet_pton(AF_INET, address.c_str(), &at.sin_addr);
  return at;
}

int boundSocket(int type, const std::string& address, int port) {
  int fd = ::socket(AF_INET, type | SOCK_NONBLOCK | SOCK_CLOEXEC, 0), on = 1;
  if (type == SOCK_STREAM) setsockopt(fd, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  sockaddr_in at = place(address, port);
  if (::bind(fd, reinterpret_cast<sockaddr*>(&at), sizeof at) == 0 && (type != SOCK_STREAM || ::listen(fd, 16) == 0)) return fd;
  ::close(fd);
  return -1;
}

std::string randomKey() {
  static constexpr char letters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
  std::random_device chance;
  std::string key(16, ' ');
  for (char& c : key) c = letters[chance() % (sizeof letters - 1)];
  return key;
}

}  // namespace

FakeServer::FakeServer(std::string address) {
  if (address.empty()) {
    // Every loopback address is this machine's: tests that run side by side keep the true ports and still never meet.
    for (unsigned n = unsigned(getpid()) * 16;; ++n) {
      address = "127." + std::to_string(1 + n / 65536 % 254) + "." + std::to_string(n / 256 % 256) + "." + std::to_string(n % 256);
      if (bindAll(address)) break;
    }
    serverSettings().address = address;
  } else if (!bindAll(address)) {
    throw std::runtime_error("The ports 1433 and 27010 of " + address + " are taken.");
  }
  address_ = address;
  servers = {address + ":" + std::to_string(port)};
  if (serverSettings().key.empty()) serverSettings().key = randomKey();
  answerAccounts();
  answerStartUp();
  answerHome();
  answerMatches();
  engine::every(alive_, 0, [this] { step(); });
}

FakeServer::~FakeServer() {
  drop();
  for (int fd : {listener_, datagrams_, master_}) ::close(fd);
}

bool FakeServer::bindAll(const std::string& address) {
  listener_ = boundSocket(SOCK_STREAM, address, port);
  datagrams_ = boundSocket(SOCK_DGRAM, address, port);
  master_ = boundSocket(SOCK_DGRAM, address, masterPort);
  if (listener_ >= 0 && datagrams_ >= 0 && master_ >= 0) return true;
  for (int fd : {listener_, datagrams_, master_})
    if (fd >= 0) ::close(fd);
  return false;
}

// ---- What tests say

void FakeServer::answer(int command, Answer reply) { answers_[command] = {std::move(reply), JsonPayload}; }
void FakeServer::answerBytes(int command, Answer reply) { answers_[command] = {std::move(reply), RawPayload}; }

void FakeServer::push(int command, std::string json) {
  for (auto& client : clients_)
    if (client->accepted) writeFrame(client->out, command, JsonPayload, json);
}

void FakeServer::pushBytes(int command, std::string bytes) {
  for (auto& client : clients_)
    if (client->accepted) writeFrame(client->out, command, RawPayload, bytes);
}

void FakeServer::pushTo(const std::weak_ptr<Client>& client, int command, short type, std::string payload, float delay) {
  std::string frame;
  writeFrame(frame, command, type, payload);
  late_.push_back({engine::seconds() + delay, client, std::move(frame)});
}

int FakeServer::times(int command) const { return int(std::ranges::count(heard, command)); }

void FakeServer::mute(int command, bool on) { muted_[command] = on; }

void FakeServer::drop() {
  for (auto& client : clients_) ::close(client->fd);
  clients_.clear();
}

void FakeServer::sendRaw(std::string bytes) {
  for (auto& client : clients_) client->out += bytes;
}

void FakeServer::sendDatagram(int id, std::string_view payload) {
  for (auto& client : clients_)
    if (client->received) sendDatagramTo(*client, id, payload);
}

// ---- A frame

void FakeServer::step() {
  if (deaf) return;
  greet();
  for (const auto& client : std::vector(clients_)) read(client);
  std::erase_if(late_, [](const Late& late) {
    if (late.at > engine::seconds()) return false;
    if (auto client = late.to.lock()) client->out += late.frame;
    return true;
  });
  for (auto& client : clients_) {
    ssize_t count = ::send(client->fd, client->out.data(), client->out.size(), MSG_NOSIGNAL);
    if (count > 0) client->out.erase(0, size_t(count));
  }
  std::erase_if(clients_, [](const auto& client) { return client->over && ::close(client->fd) == 0; });
  readDatagrams(datagrams_);
  readDatagrams(master_);
  match_.step();
}

void FakeServer::greet() {
  for (int fd; (fd = ::accept4(listener_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;) {
    ++connects;
    if (refusing) {
      ::close(fd);
      continue;
    }
    auto client = std::make_shared<Client>(Client{fd});
    client->session = ++lastSession_;
    writeFrame(client->out, Session::Greeting, RawPayload, ByteWriter().i32(client->session).text());
    clients_.push_back(std::move(client));
  }
}

void FakeServer::read(const std::shared_ptr<Client>& client) {
  char chunk[65536];
  ssize_t count;
  while ((count = ::recv(client->fd, chunk, sizeof chunk, 0)) > 0) client->in.append({chunk, size_t(count)});
  client->over = count == 0 || errno != EAGAIN;
  int id;
  short type;
  std::vector<char> payload;
  while (client->in.next(id, type, payload)) hear(client, id, type, {payload.begin(), payload.end()});
}

void FakeServer::hear(const std::shared_ptr<Client>& client, int id, short type, std::string payload) {
  id == Session::Heartbeat ? void(++heartbeats) : heard.push_back(id);
  if (muted_[id]) return;
  switch (id) {
    case Session::Accept:
      client->accepted = true;
      sessions_.insert(client->session);
      return writeFrame(client->out, id, RawPayload, "");
    case Session::Resume:
      client->session = ByteReader(payload).i32();
      client->accepted = sessions_.contains(client->session);
      return writeFrame(client->out, id, RawPayload, client->accepted ? "\2" : "\1");
    case Session::Heartbeat:
      return writeFrame(client->out, id, RawPayload, "");
    case Session::Register:
    case Session::Echo:
      return;
  }
  if (type == SecretPayload) {
    auto text = decrypted(payload, serverSettings().key);
    if (!text) std::fputs("A game came with another key, and was sent away.\n", stderr);
    client->over |= !text;
    payload = text.value_or("");
  }
  if (client->accepted && !client->over) reply(client, id, Json::parse(payload));
}

void FakeServer::reply(const std::shared_ptr<Client>& client, int id, const Json& body) {
  asking_ = client;
  if (!answers_.contains(id)) answer(id, [](const Json&) { return R"({"status":"ok","result":{}})"; });
  std::string text = answers_[id].text(body), frame;
  if (text.empty()) return;
  writeFrame(frame, id, answers_[id].type, text);
  for (int i = repeats_.contains(id) ? repeats_[id] : 1; i > 0; --i) {
    if (delays_.contains(id))
      late_.push_back({engine::seconds() + delays_[id], client, frame});
    else
      client->out += frame;
  }
}

// ---- Datagrams

void FakeServer::readDatagrams(int fd) {
  char datagram[2048];
  sockaddr_in from{};
  socklen_t size = sizeof from;
  for (ssize_t count; (count = ::recvfrom(fd, datagram, sizeof datagram, 0, reinterpret_cast<sockaddr*>(&from), &size)) > 0;) {
    std::string_view bytes(datagram, size_t(count));
    if (bytes.starts_with(browserMark))
      answerBrowser(fd, bytes.substr(browserMark.size()), from);
    else
      answerDatagram(bytes, from);
  }
}

void FakeServer::answerBrowser(int fd, std::string_view question, const sockaddr_in& from) {
  std::string answer(browserMark);
  if (question.starts_with("getservers\n"))
    answer += "servers\n" + Body{{"servers", servers}}.text();
  else if (question.starts_with("info\n"))
    answer += "info\n" + Body{{"t", Json::parse(question.substr(5)).number("t")}, {"name", name}, {"players", int(clients_.size())}}.text();
  ::sendto(fd, answer.data(), answer.size(), 0, reinterpret_cast<const sockaddr*>(&from), sizeof from);
}

void FakeServer::answerDatagram(std::string_view datagram, const sockaddr_in& from) {
  ByteReader in(datagram);
  int32_t session = in.i32(), sequence = in.i32(), id = in.i32();
  in.u8();
  in.i32();
  auto client = std::ranges::find_if(clients_, [&](const auto& c) { return c->accepted && c->session == session; });
  if (!in.ok() || client == clients_.end() || sequence <= (*client)->received || muted_[id]) return;
  (*client)->received = sequence;
  (*client)->datagrams = from;
  std::string_view payload = in.bytes(in.left());
  if (id == 0) sendDatagramTo(**client, 2, "");
  if (id == 4 || id == 5) sendDatagramTo(**client, id, payload);
  if (id == match::datagram::inputs) match_.received(payload);
}

void FakeServer::sendDatagramTo(Client& client, int id, std::string_view payload) {
  ByteWriter out;
  out.i32(client.session).i32(++client.sent).i32(id).u8(RawPayload).i32(int32_t(payload.size())).bytes(payload);
  ::sendto(datagrams_, out.text().data(), out.size(), 0, reinterpret_cast<const sockaddr*>(&client.datagrams), sizeof client.datagrams);
}
