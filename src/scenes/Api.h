#pragma once

#include "core/Words.h"

class Intro {
 public:
  static Ref<Node> createScene();
};
class Splash {
 public:
  static Ref<Node> createScene();
};
class Register {
 public:
  static Ref<Node> createScene();
};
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
