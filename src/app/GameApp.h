#pragma once

#include "engine/App.h"

// The application itself: what the desktop program and the tests run.
class GameApp : public engine::App {
 public:
  bool onStart() override;
  void onBackground() override;
  void onForeground() override;
  void onQuit() override;
  std::string alreadyRunning() const override;
};
