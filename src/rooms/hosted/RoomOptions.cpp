#include "RoomOptions.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "core/MatchSetup.h"
#include "core/Words.h"
#include "rooms/cups/CupJudge.h"

namespace {

using Labelling = std::function<std::string(int)>;

std::vector<int> counting(int from, int to, int step = 1) {
  std::vector<int> values;
  for (int value = from; value <= to; value += step) values.push_back(value);
  return values;
}

Option numbers(const std::vector<int>& values, const Labelling& label, double usual, double per = 1) {
  Option option;
  for (int value : values) {
    option.choiceLabels.push_back(label(value));
    option.choiceValues.push_back(value / per);
  }
  option.choose(usual);
  return option;
}

Option named(const std::vector<const char*>& names, int usual = 0, int first = 0) {
  const auto label = [&](int value) { return tr(names[size_t(value - first)]); };
  return numbers(counting(first, first + int(names.size()) - 1), label, usual);
}

Option toggle(bool on) { return named({"Off", "On"}, on); }

Option percent(int from, int to) {
  const auto label = [](int hundredths) { return sformat("%%%i", hundredths); };
  return numbers(counting(from, to, 10), label, 1, 100);
}

// The first choice, 0, is to have none of them.
Option sentences(const char* none, const std::vector<std::string>& texts) {
  const auto label = [&](int choice) { return choice == 0 ? tr(none) : texts[size_t(choice - 1)]; };
  Option option = numbers(counting(0, int(texts.size())), label, 0);
  option.longText = true;
  return option;
}

std::string asDigits(int n) { return to_string(n); }
std::string asSeconds(int n) { return n ? tr("%s sec", to_string(n)) : tr("No time limit"); }
std::string asGoalLimit(int n) { return n ? to_string(n) : tr("None"); }
std::string asSeries(int wins) { return wins == 1 ? tr("One match") : tr("First to %i wins", wins); }

// What a match against the bot may have as its rule.
constexpr RoomFeature botRules[] = {RoomFeature::noSuperPowers,
                                    RoomFeature::refereeEndsAnyTime,
                                    RoomFeature::chaos,
                                    RoomFeature::fireball,
                                    RoomFeature::randomItem,
                                    RoomFeature::opponentFireball,
                                    RoomFeature::opponentInvisible,
                                    RoomFeature::opponentStartsWithBall,
                                    RoomFeature::opponentSmallGoal,
                                    RoomFeature::opponentBig};

std::vector<std::string> describeBotRules() {
  std::vector<std::string> texts;
  for (RoomFeature rule : botRules) texts.push_back(describeFeatures({rule}));
  return texts;
}

}  // namespace

double Option::choose(double x) {
  constexpr double rounding = 1e-9;
  x = std::clamp(x, choiceValues.front(), choiceValues.back());
  selectedIndex = 0;
  for (size_t i = 1; i < choiceValues.size(); ++i)
    if (std::abs(choiceValues[i] - x) < std::abs(value() - x) - rounding) selectedIndex = int(i);
  return value();
}

RoomOptions::RoomOptions(bool againstBot) {
  const std::vector fuses{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 12, 15, 20, 25, 30};
  spectate = named({"Everyone", "Friends", "Nobody"});

  time = numbers({0, 30, 45, 60, 90, 120, 180, 240, 300, 600}, asSeconds, 90);
  goalLimit = numbers({0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 15, 20}, asGoalLimit, 0);
  matches = numbers(counting(1, 10), asSeries, 1);
  goldenGoal = toggle(false);
  gameMode = named({"Normal", "Fire Ball", "Bomb", "Random Item", "No Powers"});
  stadium = named({"Standard", "Large"}, 1, 1);
  goalArea = percent(50, 150);

  ball = numbers(counting(1, 5), asDigits, 1);
  gravity = percent(50, 200);
  ballSpeed = percent(50, 200);
  bounce = percent(0, 130);
  ballSize = percent(50, 200);

  powerSlots = numbers(counting(0, mostPowerSlots), asDigits, 3);
  powerSeconds = numbers({3, 5, 7, 10, 15, 20, 30}, asSeconds, 10);
  bombMin = numbers(fuses, asSeconds, 3);
  bombMax = numbers(fuses, asSeconds, 9);

  timeWasting = toggle(true);
  hits = toggle(true);

  skillsMode = named({"Own levels", againstBot ? "Custom" : "The room's"});
  skillSide = againstBot ? named({"You", "Bot"}) : named({"Owner", "Opponent"});
  skillOptions.fill(percent(50, 200));

  difficulty = numbers(counting(1, 10), asDigits, 7);
  rule = sentences("Normal", describeBotRules());
  behaviour = sentences("None", describeCustomConstraints());
  goal = sentences("None", describeCustomGoals());
}

int RoomOptions::roomFeature() const { return rule.on() ? int(botRules[rule.whole() - 1]) : -1; }
