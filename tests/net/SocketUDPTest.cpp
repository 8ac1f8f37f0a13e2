#include "net/SocketUDP.h"

#include <gtest/gtest.h>

#include <chrono>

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
