#pragma once

#include "core/Words.h"

class TeamMatchChest {
 public:
  static void receiveGold(int count, Fn done);  // a chest appears on the page, and the coins fly into it
};
