#pragma once

#include "core/Words.h"

struct StadiumLook;
struct StadiumSide;

// Size and place of the stand, for placing what is on it. In the pitch's coordinates, which are the stadium's, scaled and lowered.
struct Stand {
  float width = 0;
  float height = 0;
  float foot = 0;   // the y of its lower edge
  float scale = 1;  // of its picture

  Vec2 at(float across, float up) const { return {across * width, foot + up * height}; }  // shares of its size; `across` from the middle
};

// Adds a layer with the coordinates of the pitch. The origin of `in` must be the centre of the frame.
Node* addPitchLayer(Node* in);

// What never moves behind the crowd: sky, clouds, pitch, stand and foreground. It is drawn once, into a picture.
class StadiumBackdrop : public Node {
 public:
  explicit StadiumBackdrop(const StadiumLook& look);
  void addTeamBoard(const StadiumSide& side, float sign);  // sign: -1 on the left, 1 on the right

  Stand stand;
  Node* onStand = nullptr;  // for everything else on it that never moves

 private:
  void addSky(const StadiumLook& look);
  void addPitchAndStand(const StadiumLook& look);
  void addForeground(const StadiumLook& look);
};

// What stands in front of the crowd of the team stadium: boards, the wall between the tiers, logos and names.
Ref<Node> makeTeamDecorations(const Stand& stand, const StadiumSide& side1, const StadiumSide& side2);
