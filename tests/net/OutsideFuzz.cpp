#include <arpa/inet.h>
#include <cstdlib>

#include "core/Json.h"
#include "net/Frame.h"
#include "net/SocketUDP.h"
#include "net/servers/ServerList.h"

// The readers of frames and datagrams have to survive anything that the network brings. A fuzzer looks for what breaks them:
// clang++ -std=c++20 -O1 -g -fsanitize=fuzzer,address,undefined -Isrc tests/net/OutsideFuzz.cpp src/match/Bytes.cpp src/core/Json.cpp
//   src/net/{Frame,SocketUDP,servers/ServerList}.cpp -lcryptopp
namespace {

const std::string key = "0123456789abcdef";

void check(bool right) {
  if (!right) std::abort();
}

void readText(std::string_view text) {
  check(decrypted(*encrypted(text, key), key) == text);
  Json json = Json::parse(text);
  check(json.number("a.b", 5) == json.object("a").number("b", 5));
  for (auto& name : json.keys()) json.text(name), json.id(name), json.real(name), json.array(name);
  check(Json::parse(json.dump()).exists() == json.exists());
}

// Reads the stream in pieces of this size, because it may arrive in any.
void readStream(std::string_view stream, size_t piece) {
  StreamReader reader;
  int id;
  short type;
  std::vector<char> payload;
  for (size_t at = 0; at < stream.size(); at += piece) {
    reader.append(stream.substr(at, piece));
    while (reader.next(id, type, payload)) {
      std::string_view bytes(payload.data(), payload.size());
      readText(type == SecretPayload ? decrypted(bytes, key).value_or("") : std::string(bytes));
    }
  }
}

void readDatagram(std::string_view datagram) {
  SocketUDP udp(
      0, [] { return false; },
      [](int, int length, const char* payload) { check(std::string(payload, size_t(length)).size() <= SocketUDP::longest); });
  udp.received(datagram.data(), int(std::min(datagram.size(), SocketUDP::longest)));
}

void readBrowserDatagrams(std::string_view datagrams) {
  sockaddr_in master{}, server{};
  master.sin_addr.s_addr = htonl(0x01020304);
  server.sin_addr.s_addr = htonl(0x05060708);
  server.sin_port = htons(1);
  ServerList list([](const sockaddr_in&, std::string_view) {});
  list.nextCycle(master, 0);
  list.received("\xff\xff\xff\xffservers\n{\"servers\":[\"5.6.7.8:1\"]}", master, 0);
  for (int64_t now = 1; !datagrams.empty(); now += 1000) {
    auto one = datagrams.substr(0, datagrams.find('|'));
    datagrams.remove_prefix(std::min(one.size() + 1, datagrams.size()));
    for (auto& from : {master, server}) list.received("\xff\xff\xff\xff" + std::string(one), from, now);
    if (now % 3) list.nextCycle(master, now);
  }
  for (auto& found : list.servers()) {
    in_addr number{};
    check(inet_pton(AF_INET, found.host.c_str(), &number) == 1);  // the master cannot make the game look up a name
  }
}

}  // namespace

// The input: a byte that chooses the reader, then what the reader gets.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  if (size == 0) return 0;
  std::string_view rest(reinterpret_cast<const char*>(bytes) + 1, size - 1);
  switch (bytes[0] & 3) {
    case 0:
      readStream(rest, size_t(bytes[0] >> 2) + 1);
      break;
    case 1:
      readDatagram(rest);
      break;
    case 2:
      readBrowserDatagrams(rest);
      break;
    case 3:
      readText(rest);
  }
  return 0;
}
