#pragma once

#include "Crowd.h"

struct Stand;

// The left half of the team stadium's stand, two tiers of two blocks; mirrored it is the right half.
// Its origin is the middle of the stand's foot.
class SupportersNode : public Crowd {
 public:
  SupportersNode(const StadiumSide& side, const Stand& stand);

 private:
  struct AreaInformation;
  using Row = std::vector<Seat>;

  std::vector<Row> addArea(const AreaInformation& area, const Stand& stand);
  void fill(const StadiumSide& side, const Row& drummers, Row others);
  float reach(const Seat& seat) const override { return seat.fanHeight / 35; }
};
