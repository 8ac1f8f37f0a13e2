#pragma once

#include "core/Words.h"

class ButtonImage;
class ButtonImageWithText;
class PlayerActor;

// The user's own figure above a podium that carries the user's name. Built once: a new outfit needs a new podium.
class PlayerActorPlatform : public Node {
 public:
  PlayerActorPlatform();

  ButtonImageWithText* namePlate = nullptr;  // opens the profile
  PlayerActor* figure = nullptr;
  ButtonImage* figureButton = nullptr;  // invisible; its tap is left to whoever shows the podium
};
