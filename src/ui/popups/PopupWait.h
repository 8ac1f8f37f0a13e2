#pragma once

#include "PopupBase.h"

// Shown while the user waits for another player.
class PopupWait : public PopupBase {
 public:
  PopupWait* setUp();
  void setTitle(std::string text) { title = std::move(text); }
  void setMessage(std::string text) { message = std::move(text); }

  std::string title, message;
  bool closable = true;

 protected:
  void build() override;
};
