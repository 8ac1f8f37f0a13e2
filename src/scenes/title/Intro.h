// The first page: settles what the player allows, and leads on.
#pragma once

#include "core/Page.h"

class Intro : public Page {
 public:
  static Ref<Node> createScene();
  void next();

 protected:
  void build() override;
  void entered() override { next(); }
};
