#pragma once

#include "core/Words.h"
#include "ui/popups/PopupBase.h"

// A bare screen for trying shaders; only developers open it.
class PopupShaderTest : public PopupBase {
 public:
  static void addShader(Sprite* sprite);

 private:
  void build() override;
};
