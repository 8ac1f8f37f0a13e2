// Every page and popup of the game, and the way to it. A `Tourist` walks them.
#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <vector>

namespace tour {

class Tourist;

// A tap on the node with that name or English text; or a function, for a place that no player can reach.
struct Move {
  Move(const char* what) : touched(what) {}
  Move(std::invocable<Tourist&> auto how) : deed(how) {}
  Move(std::invocable<> auto how) : deed([how](Tourist&) { how(); }) {}

  std::string touched{};
  std::function<void(Tourist&)> deed{};
};

struct Stop {
  std::string name;
  std::vector<Move> way;  // from the home page
  std::string sign;       // what `Tourist::await` finds once he is there
  float rest = 2;         // seconds until all has come to its place
  bool goesOn = false;    // the way begins at the stop before
  bool parks = false;     // things wait outside the frame for their turn
};

// The stops of one run of the game, in their order.
struct Leg {
  std::string name;
  std::vector<Stop> stops;
  std::string player = "ada";
  bool offline = false;
  bool weekend = false;
};

const std::vector<Leg>& legs();

}  // namespace tour
