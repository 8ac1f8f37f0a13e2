#pragma once

#include "Subject.h"

namespace standin {

// The people of the demonstration, seeded before every other subject: sixty whom the server plays, and two accounts.
class Residents : public Subject {
 public:
  static constexpr const char* captain = "ada";   // well off; the teams make her a captain
  static constexpr const char* newcomer = "bob";  // has little money and no team
  using Subject::Subject;
  void seed() override;
  void keep(Archive& archive) override { archive("settled", settled_); }

  Player& opponentFor(const Player& player);  // a free resident with about as many fans, each time another; an empty world gets "rival"

 private:
  void dress(Player& player, const Json& catalogue);
  void train(Player& player, int strength);

  bool settled_ = false;
  std::map<int, Player*> latest_;  // whom each has met last
};

}  // namespace standin
