// A player in the stand-in's demonstration, who can be sent to any stop of the tour.
#pragma once

#include <stdexcept>

#include "Play.h"
#include "tour/route/Stops.h"

namespace tour {

struct Lost : std::runtime_error {  // says what he has looked for in vain
  using runtime_error::runtime_error;
};

struct Demonstration {  // made before the game that logs in to it
  explicit Demonstration(const Leg& leg);
  FakeServer server;
};

// Its functions throw `Lost` if they can't get there.
class Tourist : public Demonstration, public Play {
 public:
  explicit Tourist(const Leg& leg, Options options = {});

  void visit(const Stop& stop);  // goes home first, unless the stop `goesOn`; waits until everything is in its place
  void goHome();                 // the home page, with nothing above it
  void make(const Move& move);

  // `what` is a node's name or an English text. `await` also takes the class of the popup in front.
  void await(const std::string& what);
  void touch(const std::string& what);
  void waitUntil(const std::function<bool()>& there, const std::string& what);
  void rest(float seconds);  // after a few frames for the server's replies

  float patience = 60;  // seconds of the game

 private:
  engine::Node* lookFor(const std::string& what);
};

}  // namespace tour
