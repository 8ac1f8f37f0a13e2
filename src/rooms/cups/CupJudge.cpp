#include "CupJudge.h"

#include <vector>

#include "CupTable.h"
#include "engine/Random.h"

using engine::roll;

namespace {

// In the order of the room settings' choices.
enum class Constraint { noKick, ownSide, alwaysJump, alwaysKick, highKickOnly, lowKickOnly, noCards };
constexpr int constraintCount = 7;

enum class Aim { cleanSheet, lead, exactScore, comeback, manyGoals };
struct ScoreGoal {
  Aim aim;
  int goals = 0, opponentGoals = 0;
};

void addSentence(ZebCupObjective& o, const std::string& sentence) {
  if (!o.description.empty()) o.description += "\n\n";
  o.description += sentence;
  o.available = true;
}

void impose(ZebCupObjective& o, Constraint constraint) {
  switch (constraint) {
    case Constraint::noKick:
      o.onlyLowKick = o.onlyHighKick = true;
      return addSentence(o, tr("You cannot kick the ball."));
    case Constraint::ownSide:
      o.dontLeaveYourSide = true;
      return addSentence(o, tr("You cannot leave your side of the field."));
    case Constraint::alwaysJump:
      o.constantJump = true;
      return addSentence(o, tr("Your character will always be jumping."));
    case Constraint::alwaysKick:
      o.onlyLowKick = o.onlyHighKick = o.constantKick = true;
      return addSentence(o, tr("Your character will always be kicking."));
    case Constraint::highKickOnly:
      o.onlyHighKick = true;
      return addSentence(o, tr("Only high kick is allowed."));
    case Constraint::lowKickOnly:
      o.onlyLowKick = true;
      return addSentence(o, tr("Only low kick is allowed."));
    case Constraint::noCards:
      o.getNoCardsFromRefree = true;
      return addSentence(o, tr("Don't get any cards from the referee."));
  }
}

void impose(ZebCupObjective& o, ScoreGoal goal) {
  switch (goal.aim) {
    case Aim::cleanSheet:
      o.giveNoGoals = true;
      return addSentence(o, tr("Don't allow any goals."));
    case Aim::lead:
      o.scoreDifference = goal.goals;
      return addSentence(o, tr("Win with at least %i SCORE DIFFERENCE.", goal.goals));
    case Aim::exactScore:
      o.exactScorePlayer = goal.goals;
      o.exactScoreOpponent = goal.opponentGoals;
      return addSentence(o, tr("Win with EXACT SCORE: %i - %i.", goal.goals, goal.opponentGoals));
    case Aim::comeback:
      o.startScoreOpponent = goal.goals;
      return addSentence(o, tr("Win starting the match %i GOALS BEHIND.", goal.goals));
    case Aim::manyGoals:
      o.scoreAtLeast = goal.goals;
      return addSentence(o, tr("Win by scoring AT LEAST %i GOALS.", goal.goals));
  }
}

std::vector<ScoreGoal> customGoals() {
  std::vector<ScoreGoal> goals{{Aim::cleanSheet}};
  for (int lead : {2, 3, 4}) goals.push_back({Aim::lead, lead});
  for (int behind : {1, 2, 3}) goals.push_back({Aim::comeback, behind});
  for (int least : {3, 5}) goals.push_back({Aim::manyGoals, least});
  for (auto [scored, conceded] : ZebCupManager::kExactScores) goals.push_back({Aim::exactScore, scored, conceded});
  return goals;
}

bool isGentleLevel(int cup, int level) { return cup == 0 && level < 10; }

RoomFeature drawFeature() {
  using enum RoomFeature;
  static const std::vector drawn{noSuperPowers,     refereeEndsAnyTime,    chaos, fireball, randomItem, opponentFireball,
                                 opponentInvisible, opponentStartsWithBall};
  return engine::pick(drawn, noSuperPowers);
}

ScoreGoal drawScoreGoal(int cup, int level) {
  const bool first = cup == 0;
  const bool gentle = isGentleLevel(cup, level);
  const Aim aim = Aim(gentle ? 1 + roll(4) : roll(5));
  const int usualSpread = first ? 2 : 3;
  const int spread = gentle ? 1 : usualSpread;
  switch (aim) {
    case Aim::lead:
      return {aim, 2 + roll(spread)};
    case Aim::exactScore: {
      const int conceded = roll(first ? 3 : 4);
      return {aim, conceded + 1 + roll(first ? 2 : 4), conceded};
    }
    case Aim::comeback:
      return {aim, 1 + roll(first ? 3 : 4)};
    case Aim::manyGoals:
      return {aim, 3 + roll(spread)};
    default:
      return {aim};
  }
}

ZebCupObjective drawAny(int cup, int level) {
  ZebCupObjective o;
  const bool odd = level % 2 == 1;
  if (cup != 0 || !odd) o.feature = int(drawFeature());
  if (!odd && cup <= 2) return o;
  const bool both = cup >= 2 && roll(100 - 6 * cup) < 50;
  const bool constraintOnly = !both && roll(2) == 0;
  // The two hardest constraints come only alone, and only in the higher cups.
  const int first = int(constraintOnly && cup >= 3 ? Constraint::noKick : Constraint::alwaysJump);
  if (both || constraintOnly) impose(o, Constraint(first + roll(constraintCount - first)));
  if (!constraintOnly) impose(o, drawScoreGoal(cup, level));
  return o;
}

bool isFair(const ZebCupObjective& o, int cup, int level) {
  const auto feature = RoomFeature(o.feature);
  const bool lacksAKick = (o.onlyLowKick || o.onlyHighKick) && !o.constantKick;
  if (lacksAKick && feature == RoomFeature::fireball) return false;
  const bool unpredictable = feature == RoomFeature::refereeEndsAnyTime || feature == RoomFeature::chaos;
  if (o.exactScorePlayer > 0 && (unpredictable || isGentleLevel(cup, level))) return false;
  return !(o.startScoreOpponent > 0 && o.constantJump);
}

}  // namespace

ZebCupObjective drawObjective(int cup, int level) {
  if (level == 0 || isLastCupLevel(cup, level)) return {};
  ZebCupObjective drawn = drawAny(cup, level);
  while (!isFair(drawn, cup, level)) drawn = drawAny(cup, level);
  return drawn;
}

ZebCupObjective customObjective(int constraint, int goal) {
  const std::vector<ScoreGoal> goals = customGoals();
  ZebCupObjective o;
  if (constraint >= 1 && constraint <= constraintCount) impose(o, Constraint(constraint - 1));
  if (goal >= 1 && goal <= int(goals.size())) impose(o, goals[goal - 1]);
  return o;
}

std::vector<std::string> describeCustomConstraints() {
  std::vector<std::string> texts;
  for (int constraint = 1; constraint <= constraintCount; ++constraint) texts.push_back(customObjective(constraint, 0).description);
  return texts;
}

std::vector<std::string> describeCustomGoals() {
  std::vector<std::string> texts;
  for (int goal = 1; goal <= int(customGoals().size()); ++goal) texts.push_back(customObjective(0, goal).description);
  return texts;
}

bool scoreFailsObjective(const ZebCupObjective& o, int userGoals, int opponentGoals) {
  if (o.giveNoGoals && opponentGoals > 0) return true;  // checked here, too, because the match fails it only two seconds after the goal
  if (o.scoreDifference > 0 && userGoals - opponentGoals < o.scoreDifference) return true;
  if (o.exactScorePlayer > 0 && (userGoals != o.exactScorePlayer || opponentGoals != o.exactScoreOpponent)) return true;
  return userGoals < o.scoreAtLeast;
}

std::set<RoomFeature> featuresWith(int number) {
  if (number < 0) return {};
  const auto feature = RoomFeature(number);
  // These two features hand out powers themselves, so the players bring none.
  if (feature == RoomFeature::chaos || feature == RoomFeature::randomItem) return {feature, RoomFeature::noSuperPowers};
  return {feature};
}

std::set<RoomFeature> cupLevelFeatures(int cup, int level, const ZebCupObjective& objective) {
  return featuresWith(isLastCupLevel(cup, level) ? int(RoomFeature::cannotUsePowers) : objective.feature);
}

std::string describeFeatures(const std::set<RoomFeature>& features) {
  using enum RoomFeature;
  static constexpr struct {
    RoomFeature feature;
    const char* text;
    const char* fullStop = "";  // the rooms show these texts without one
  } inOrder[] = {
      {refereeEndsAnyTime, "Referee ends the game whenever he wants", "."},
      {chaos, "Something random happens at every whistle", "."},
      {fireball, "Every shoot is on fire", "."},
      {randomItem, "A new random item at every whistle", "."},
      {bigPlayers, "Both players are big."},
      {smallGoals, "Both goals are small."},
      {opponentSmallGoal, "Opponent has small goal."},
      {opponentBig, "Opponent player is big."},
      {opponentFireball, "Opponent's every shoot is on fire."},
      {opponentInvisible, "Opponent is always invisible."},
      {opponentStartsWithBall, "Opponent always starts with the ball."},
      {cannotUsePowers, "You cannot use any super powers."},
      {noSuperPowers, "No super powers allowed", "."},
  };
  for (const auto& [feature, text, fullStop] : inOrder)
    if (features.contains(feature)) return tr(text) + fullStop;
  return "";
}
