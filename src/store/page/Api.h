// The page "Store". With the parameter "Nav" = "X2" it opens on the boosters, and "item" names the one to show.
#pragma once

#include "core/Words.h"

class Store {
 public:
  static Ref<Node> createScene();
};
