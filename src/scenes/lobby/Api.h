#pragma once

#include "core/Words.h"

class MenuScene {
 public:
  static Ref<Node> createScene();
  static void openRooms();  // while the lobby is the running page
};
