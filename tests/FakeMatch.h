#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/Json.h"
#include "match/MatchHost.h"

// The match server's part: one match at a time, against a second player who is there and does nothing.
class FakeMatch {
 public:
  struct Line {  // to the player
    std::function<void(int command, std::string json)> push;
    std::function<void(int command, std::string bytes)> pushBytes;
    std::function<void(int id, std::string_view payload)> datagram;
  };
  match::MatchHost& prepare(const match::Rules& rules);
  void step();

  void joined(Line line);
  void picked(const Json& choice);
  void ready();
  void usePower(const Json& use);
  void received(std::string_view inputPacket);
  void left() { running_ = false; }

 private:
  void happened(const match::Event& event);
  Line player_{};
  std::vector<std::string> powers_;
  match::Rules rules_;
  std::unique_ptr<match::MatchHost> host_;
  bool running_ = false;
};
