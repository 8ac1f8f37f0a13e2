#pragma once

#include <array>
#include <functional>
#include <string>

#include "core/Words.h"

// What one side brings into the stadium.
struct StadiumSide {
  float supporters = 0;  // the chance in percent that a place is taken
  bool drum = false;
  bool torch = false;
  bool flag = false;
  bool banner = false;  // sent like the others, but nothing shows it
  std::string nameTag{};
  int jersey = 0;  // the fans' colour, 0 to 10
  std::string teamName{};
  int teamNumber = 0;  // of the logo
};

// Everything behind the players: sky, stand, crowd, boards and pitch. Add it at the centre of the frame.
// Its look follows `delegate()->match` and the remote configuration.
class Stadium : public Node {
 public:
  void createStadium(const StadiumSide& side1 = {}, const StadiumSide& side2 = {});  // anew at every call
  void step(float dt);
  void newExcitement(int side);  // 1 or 2: its fans cheer

  Fn onTeamStadium{};  // called while the team stadium is built, because its goals look different

 private:
  void buildTeamStadium(const StadiumSide& side1, const StadiumSide& side2, const struct Stand& stand);
  void buildStandardStadium(const StadiumSide& side1, const StadiumSide& side2, class StadiumBackdrop& backdrop, const Art& billboard);
  void createSeats(const StadiumSide& side1, const StadiumSide& side2, const Stand& stand);

  std::array<class Crowd*, 2> crowds_{};
};

void playAmbient();  // the noise of a crowd, one of six
