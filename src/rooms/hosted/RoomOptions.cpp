#include "RoomOptions.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "core/MatchSetup.h"
#include "core/Words.h"
#include "rooms/cups/Api.h"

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
  return numbers(
      counting(first, first + int(names.size()) - 1), [&](int value) { return tr(names[size_t(value - first)]); }, usual);
}

Option toggle(bool on) { return named({"Off", "On"}, on); }

Option percent(int from, int to) {
  return numbers(
      counting(from, to, 10), [](int p) { return sformat("%%%i", p); }, 1, 100);
}

Option sentences(const std::vector<std::string>& texts) {
  Option option = numbers(
      counting(0, int(texts.size()) - 1), [&](int i) { return texts[size_t(i)]; }, 0);
  option.longText = true;
  return option;
}

std::string asDigits(int n) { return to_string(n); }
std::string asSeconds(int n) { return n ? tr("%s sec", to_string(n)) : tr("No time limit"); }
std::string asGoalLimit(int n) { return n ? to_string(n) : tr("None"); }
std::string asSeries(int wins) { return wins == 1 ? tr("One match") : tr("First to %i wins", wins); }

constexpr struct {
  int feature;
  const char* text;
  const char* fullStop = "";  // the special rooms show these texts without one
} botRules[] = {
    {-1, "Normal"},
    {int(RoomFeature::noSuperPowers), "No super powers allowed", "."},
    {int(RoomFeature::refereeEndsAnyTime), "Referee ends the game whenever he wants", "."},
    {int(RoomFeature::chaos), "Something random happens at every whistle", "."},
    {int(RoomFeature::fireball), "Every shoot is on fire", "."},
    {int(RoomFeature::randomItem), "A new random item at every whistle", "."},
    {int(RoomFeature::opponentFireball), "Opponent's every shoot is on fire."},
    {int(RoomFeature::opponentInvisible), "Opponent is always invisible."},
    {int(RoomFeature::opponentStartsWithBall), "Opponent always starts with the ball."},
    {int(RoomFeature::opponentSmallGoal), "Opponent has small goal."},
    {int(RoomFeature::opponentBig), "Opponent player is big."},
};

Option botRuleChoices() {
  std::vector<std::string> texts;
  for (const auto& rule : botRules) texts.push_back(tr(rule.text) + rule.fullStop);
  return sentences(texts);
}

// These two count as `ZebCupManager::gotoCustomMatch` does.
Option behaviourChoices() {
  return sentences({tr("None"), tr("You cannot kick the ball."), tr("You cannot leave your side of the field."),
                    tr("Your character will always be jumping."), tr("Your character will always be kicking."),
                    tr("Only high kick is allowed."), tr("Only low kick is allowed."), tr("Don't get any cards from the referee.")});
}

Option goalChoices() {
  std::vector texts{tr("None"), tr("Don't allow any goals.")};
  for (int lead : {2, 3, 4}) texts.push_back(tr("Win with at least %i SCORE DIFFERENCE.", lead));
  for (int behind : {1, 2, 3}) texts.push_back(tr("Win starting the match %i GOALS BEHIND.", behind));
  for (int goals : {3, 5}) texts.push_back(tr("Win by scoring AT LEAST %i GOALS.", goals));
  for (auto [scored, conceded] : ZebCupManager::kExactScores) texts.push_back(tr("Win with EXACT SCORE: %i - %i.", scored, conceded));
  return sentences(texts);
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
  rule = botRuleChoices();
  behaviour = behaviourChoices();
  goal = goalChoices();
}

int RoomOptions::roomFeature() const { return botRules[rule.selectedIndex].feature; }
