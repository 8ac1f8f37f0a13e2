#pragma once

#include "core/Words.h"

class MenuScene {
 public:
  static Ref<Node> createScene();
};
