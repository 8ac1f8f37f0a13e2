// The weekly season: its clock, its end with prizes for the three best, and the points of the one before.
#pragma once

#include "standin/Subject.h"

namespace standin {

class Seasons : public Subject {
 public:
  explicit Seasons(World& world);
  void seed() override;
  void keep(Archive& archive) override;
  void step() override;
  int lastPoints(const Player& player) const;

 private:
  double nextEnd() const;
  Answer state(const Player& player) const;
  void finish();

  double end_ = 0;           // none: the season goes on for ever
  std::map<int, int> last_;  // points by player
};

}  // namespace standin
