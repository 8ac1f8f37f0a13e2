// The number of players online, as it stands on the board above the stadium.
#pragma once

#include "core/Words.h"

class OnlineBoard : public Node {
 public:
  explicit OnlineBoard(const std::string& lastCount);
  void show(int count);
  const std::string& text() const { return front_->text(); }
  bool showsCount() const { return count_ >= 0; }  // false while it still shows the last visit's

 private:
  Label* front_ = nullptr;  // the two fade into each other
  Label* back_ = nullptr;
  Sprite* lamp_ = nullptr;
  int count_ = -1;
};
