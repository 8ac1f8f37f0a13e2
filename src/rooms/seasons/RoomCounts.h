// The badge of a room's card: how many players search there, and how many play.
#pragma once

#include "core/Words.h"

class Json;

struct PlayerCounts {
  int searching = 0, playing = 0;
  static PlayerCounts read(const Json& counts);
  int64_t total() const { return int64_t(searching) + playing; }
};

class RoomCounts : public Node {
 public:
  explicit RoomCounts(float scale);  // that of the card's frame
  void set(PlayerCounts counts);

 private:
  Label* addPill(const char* picture, float side, float scale);

  Label* searchingLabel = nullptr;
  Label* playingLabel = nullptr;
};
