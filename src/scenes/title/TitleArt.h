// The title: backdrop, lettering, two players and a crowd, and a glare that sweeps across.
#pragma once

#include <string>

#include "core/Words.h"

class TitleArt : public Node {
 public:
  explicit TitleArt(const std::string& logoFile);
  void play(Fn done);  // lettering and players come flying in
  void settle();       // puts them at their final places at once
  void sweep();        // the glare, again and again
  void stopSweep();

 private:
  struct Rest {
    Vec2 at;
    Vec2 scale;
  };
  Sprite* logo = nullptr;
  Sprite* player1 = nullptr;
  Sprite* player2 = nullptr;
  Sprite* shine = nullptr;
  Rest logoRest_;
  Rest player1Rest_;
  Rest player2Rest_;
};
