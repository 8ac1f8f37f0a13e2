#include "net/SocketUDP.h"

#include <gtest/gtest.h>
#include <sys/un.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "match/Bytes.h"
#include "net/Transport.h"

TEST(DatagramThreads, RestInTheBackgroundThoughNobodyListens) {
  std::atomic<int> looks = 0;
  SocketUDP udp(0, [&] { return ++looks > 0; }, {});
  PeerAddress nobody{.length = sizeof(sockaddr_in)};
  auto& at = reinterpret_cast<sockaddr_in&>(nobody.address);
  at.sin_family = AF_INET;
  at.sin_port = htons(9);
  at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  const auto start = std::chrono::steady_clock::now();
  ASSERT_TRUE(udp.connect(nobody, 1));
  udp.cmd(0);  // comes back as "port unreachable"
  while (looks < 10) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_GT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(150));
}

TEST(DatagramThreads, LeaveInTheOrderOfTheirNumbers) {
  const int server = socket(AF_UNIX, SOCK_DGRAM, 0);  // which keeps the order; the network need not
  const sockaddr any{AF_UNIX, {}};
  PeerAddress at{.length = sizeof at.address};
  ASSERT_EQ(bind(server, &any, sizeof any.sa_family), 0);
  ASSERT_EQ(getsockname(server, reinterpret_cast<sockaddr*>(&at.address), &at.length), 0);
  SocketUDP udp(0, [] { return false; }, {});
  ASSERT_TRUE(udp.connect(at, 1));
  const auto send = [&](std::stop_token over) {
    while (!over.stop_requested()) udp.cmd(0);
  };
  std::jthread one(send), other(send);
  for (int n = 0, last = 0; n < 20'000; ++n) {
    char datagram[SocketUDP::longest];
    ByteReader header({datagram, size_t(recv(server, datagram, sizeof datagram, 0))});
    header.i32();
    const int number = header.i32();
    ASSERT_GT(number, last);
    last = number;
  }
  close(server);
}
