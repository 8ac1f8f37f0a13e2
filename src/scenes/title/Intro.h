// The first page: asks for the player's consent where that is needed, then opens the title.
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
