#pragma once

#include "core/Words.h"

struct StadiumLook;
struct StadiumSide;

// The stand, by which all that sits or hangs on it is placed. In the coordinates of the pitch: the stadium's, zoomed and lowered.
struct Stand {
  float width = 0;
  float height = 0;
  float foot = 0;   // the y of its lower edge
  float scale = 1;  // of its picture

  Vec2 at(float across, float up) const { return {across * width, foot + up * height}; }  // in shares; across from the middle
};

// A layer with the coordinates of the pitch, in a node whose origin is the centre of the frame.
Node* addPitchLayer(Node* in);

// What never moves behind the crowd: sky, clouds, pitch, stand and foreground. It is drawn once, into a picture.
class StadiumBackdrop : public Node {
 public:
  explicit StadiumBackdrop(const StadiumLook& look);
  void addTeamBoard(const StadiumSide& side, float sign);  // sign: -1 on the left, 1 on the right

  Stand stand;
  Node* onStand = nullptr;  // for all else that stands still on it

 private:
  void addSky(const StadiumLook& look);
  void addPitchAndStand(const StadiumLook& look);
  void addForeground(const StadiumLook& look);
};

// What stands in front of the crowd of the team stadium: boards, the wall between the tiers, logos and names.
Ref<Node> makeTeamDecorations(const Stand& stand, const StadiumSide& side1, const StadiumSide& side2);
