#pragma once

#include <functional>
#include <memory>
#include <string>
#include <typeinfo>

#include "Archive.h"
#include "Call.h"
#include "World.h"

namespace standin {

// One feature's part of the world: its state, its answers and its seed. The constructor registers the answers.
class Subject {
 public:
  explicit Subject(World& world) : world(world) {}
  virtual ~Subject() = default;
  virtual void seed() {}          // for the demonstration
  virtual void keep(Archive&) {}  // what outlasts the program
  virtual void step() {}

 protected:
  using Handler = std::function<Answer(const Call&)>;
  using Listener = std::function<void(const Call&)>;
  void on(int command, Handler handler);
  void on(int command, Meaning meaning, Handler handler);  // asked before the one without a meaning
  void hear(int command, Listener listener);               // a command without a reply
  void hear(int command, Meaning meaning, Listener listener);
  void byDefault(int command, Handler handler);  // until another subject registers the command
  void beforeLogin(int command);                 // allows it before the login, when all others are refused

  World& world;
  engine::Alive alive;
};

void enrol(std::string name, const std::type_info& type, std::function<std::unique_ptr<Subject>(World&)> make);

// One of these in a source file puts the subject into every world. Its state is saved under the name.
template <class T>
struct Enrolled {
  explicit Enrolled(std::string name) {
    enrol(std::move(name), typeid(T), [](World& world) { return std::make_unique<T>(world); });
  }
};

}  // namespace standin
