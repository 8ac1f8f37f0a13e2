#pragma once

#include <string>

#include "PopupBase.h"

// A web page under a title. There is no browser inside the game: the dialog shows the address and opens the system's.
class PopupWebView : public PopupBase {
 public:
  PopupWebView* setUp(std::string title, std::string url);

 protected:
  void build() override;

 private:
  std::string title_, url_;
};
