// The online lobby. `openRooms` and `openSpecialRooms` do nothing while another page runs.
#pragma once

#include "core/Words.h"

class MenuScene {
 public:
  static Ref<Node> createScene();
  static void openRooms();
  static void openSpecialRooms();
  static void goToRooms(bool special);  // from any page
};
