// Messages that are still JSON, but not what the game expects.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Call.h"

namespace standin {

struct Member {
  std::string key;  // an item of a list has the list's key
  Json value;
  int place;  // among its neighbours
  bool isItem = false;
};

// Gives a member's new JSON text, or "" to remove it. `nullopt` keeps the member, and goes on with its own members.
using Rewrite = std::function<std::optional<std::string>(const Member&)>;
std::string rewritten(const Json& message, const Rewrite& rewrite);

// One way to spoil a whole message. None touches its status or an address.
struct Garbling {
  std::string name;
  Rewrite rewrite;
  std::string bytes;  // in place of a message that is no JSON
};
const std::vector<Garbling>& garblings();

// While it exists, every server garbles its replies and pushes of that command, with 0 those of all commands. There may be several.
// GARBLE="least 7300" in the environment does the same to any test.
class Garbler {
 public:
  explicit Garbler(const std::string& garbling, int command = 0);
  Garbler(const Garbler&) = delete;
  ~Garbler();
  static Answer pass(int command, Answer honest);

 private:
  const Garbling& garbling_;
  const int command_;
};

}  // namespace standin
