#pragma once

#include <utility>
#include <vector>

#include "World.h"
#include "core/Ask.h"

namespace standin {

// The other person of a test: logged in without a connection, and answered at once.
class Person : public Peer, public std::enable_shared_from_this<Person> {
 public:
  explicit Person(World& world) : world_(world) {}
  Reply ask(int command, const Body& body = {});  // `silent` where the command has no reply

  int times(int command) const;    // that it was pushed to this person
  Json latest(int command) const;  // of those pushes
  void push(int command, Answer message) override { pushes_.emplace_back(command, std::move(message)); }

 private:
  World& world_;
  std::vector<std::pair<int, Answer>> pushes_;
};

}  // namespace standin
