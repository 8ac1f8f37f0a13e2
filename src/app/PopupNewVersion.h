#pragma once

#include "ui/popups/PopupBase.h"

// The game is too old for its servers: the only way on is the store.
class PopupNewVersion : public PopupBase {
 public:
  void setUp(std::string url);

 protected:
  void build() override;

 private:
  std::string url_;
};
