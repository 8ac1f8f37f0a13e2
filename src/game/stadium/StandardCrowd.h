#pragma once

#include "Crowd.h"

// One half of the standard stand: five rows of sixteen places, in the units of the stand's picture.
class StandardCrowd : public Crowd {
 public:
  // sign: -1 on the left, 1 on the right. Seats that hide nobody go into `still`, which has the same coordinates.
  StandardCrowd(const StadiumSide& side, float sign, Node* still);

 private:
  static constexpr int rows = 5, columns = 16;

  void addEmptySeats(Node* still);
  void seat(int row, int column, Pose pose, std::optional<Item> item = {});

  float sign_;
  bool taken_[rows][columns]{};
};
