// The large bar in which players are looked for by name. It opens the keyboard by itself.
#pragma once

#include "core/Words.h"

class GenericTextField;

class FriendSearchBar : public Node {
 public:
  static float height() { return .07_w; }
  explicit FriendSearchBar(std::function<void(const std::string&)> search);

 private:
  void submit();

  std::function<void(const std::string&)> search_;
  GenericTextField* field_;
};
