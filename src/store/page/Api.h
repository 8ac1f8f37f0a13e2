#pragma once

#include "core/Words.h"

class Store {
 public:
  static Ref<Node> createScene();
};
