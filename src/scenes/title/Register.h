// The page for players without an account on the chosen server: they create one, or log in.
#pragma once

#include "core/Page.h"

class Register : public Page {
 public:
  static Ref<Node> createScene();

 protected:
  void build() override;
  void entered() override;
  void onBack() override;
};
