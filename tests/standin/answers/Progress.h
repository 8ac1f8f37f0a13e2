// What the subjects about rewards share: prizes of any kind, and the one running event.
#pragma once

#include <optional>

#include "standin/Subject.h"

namespace standin {

struct Gift {
  std::string type;  // "gold", "diamond", "spin", a power, a booster, a stadium item or something to wear
  int value = 1;
};

class Prizes : public Subject {
 public:
  using Subject::Subject;
  void give(Player& player, const std::string& kind, int value);
};

// Outside the demonstration nobody has a free spin, and the next is hours away.
class Wheel : public Subject {
 public:
  struct Spinner {
    int spins = 0;
    int granted = 0;  // free spins of the special wheel
    bool video = false;
    double nextSpin = 0;
    int streak = 1;
    double lastSpin = 0;
    void keep(Archive& archive);
  };
  static constexpr int price = 25;
  static const Gift normal[12], special[12];

  explicit Wheel(World& world);
  void seed() override;
  void keep(Archive& archive) override;
  Spinner& of(const Player& player);

  std::optional<int> section;  // of every spin from now on

 private:
  Body status(const Player& player);
  Answer sections(const Player& player);
  Answer spin(Player& player, const std::string& type);

  std::map<int, Spinner> spinners_;
};

// A new player's wins begin to fill the bag only after some hours.
class Bags : public Subject {
 public:
  struct Bag {
    double readyAt = 0;
    int balls = 0;
    void keep(Archive& archive);
  };
  static constexpr int goal = 3;

  explicit Bags(World& world);
  void seed() override;
  void keep(Archive& archive) override;
  Bag& of(const Player& player);

  std::vector<Gift> contents;  // none: by chance

 private:
  Answer open(Player& player);

  std::map<int, Bag> bags_;
};

class Events : public Subject {
 public:
  struct Event {
    std::string type;  // "openBag"
    int steps = 1;
    Gift reward{"gold", 5000};
    double seconds = 3 * 86400;
  };

  explicit Events(World& world);
  void seed() override;
  void keep(Archive& archive) override;
  void step() override;
  void announce(Event event);
  void advance(const Player& player, const std::string& type);  // by one step, if that is the event's type

 private:
  bool running() const { return world.secondsTo(end_) > 0; }
  Answer describe(const Player& player);
  Answer complete(const Call& call);

  struct Payment {
    double at = 0;
    int resumes = 0;  // how often the session had resumed when the answer was sent
  };
  Event event_;
  double end_ = 0;
  std::map<int, int> steps_;  // by player
  std::set<int> paid_;
  std::map<int, Payment> payments_;  // the latest, by player
};

}  // namespace standin
