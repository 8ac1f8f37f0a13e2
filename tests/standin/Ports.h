#pragma once

#include <netinet/in.h>

#include <string>

namespace standin {

// The sockets of one server on a loopback address. None of them blocks.
class Ports {
 public:
  static constexpr int masterPort = 27010;
  explicit Ports(std::string address = "");  // none: one that is free
  ~Ports() { close(); }
  Ports(const Ports&) = delete;
  Ports& operator=(const Ports&) = delete;

  std::string address;
  int listener = -1, datagrams = -1, master = -1;

 private:
  bool bind();
  void close();
};

}  // namespace standin
