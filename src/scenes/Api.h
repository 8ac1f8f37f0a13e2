#pragma once

#include "Intro.h"
#include "Register.h"
#include "Splash.h"

class ModesScene {  // the home page; what it shows is refreshed only while it runs
 public:
  static Ref<Node> createScene();
  static void addNewItemBadgeToStore();
  static void updateBadges(bool friends);
  static void updateTimers();
};
class MenuScene {
 public:
  static Ref<Node> createScene();
};
