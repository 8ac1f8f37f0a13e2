// The online lobby. Its room lists open only while it is the running page.
#pragma once

#include "core/Words.h"

class MenuScene {
 public:
  static Ref<Node> createScene();
  static void openRooms();
  static void openSpecialRooms();
};
