#include "CupProgress.h"

#include <algorithm>
#include <cstdint>
#include <type_traits>

#include "CupTable.h"

namespace {

template <class T>
Stored<T> cupValue(std::string name, T other = {}) {
  return Stored<T>(std::move(name), other, Key::Scrambled);
}

Stored<int> levelsEntered(int cup) { return cupValue<int>(sformat("CM_cup%iLevel", cup)); }
Stored<int> playerGoals(int cup, int level) { return cupValue<int>(sformat("CM_cup%iMatch%iP", cup, level)); }
Stored<int> rivalGoals(int cup, int level) { return cupValue<int>(sformat("CM_cup%iMatch%iO", cup, level)); }
Stored<int> savedObjectiveLevel() { return cupValue<int>("CM_lastSavedObjectiveLevel", -1); }

// The current level is stored in disguise. Never change these numbers, because stored levels depend on them.
constexpr int levelFactor = 37, levelOffset = 1093;
constexpr int disguised(int level) { return level * levelFactor + levelOffset; }
Stored<int> disguisedLevel() { return cupValue<int>("CM_CurrentCupLevel", disguised(-1)); }

// Calls `use` for each field of an objective that is stored, with its place in the store.
template <class Objective, class Use>
void eachSavedField(Objective& o, Use use) {
  auto field = [&](const char* name, auto& value) {
    use(cupValue<std::remove_cvref_t<decltype(value)>>(std::string("CM_OBJECTIVE_") + name), value);
  };
  field("dontLeaveYourSide", o.dontLeaveYourSide);
  field("getNoCardsFromRefree", o.getNoCardsFromRefree);
  field("onlyLowKick", o.onlyLowKick);
  field("constantJump", o.constantJump);
  field("constantKick", o.constantKick);
  field("onlyHighKick", o.onlyHighKick);
  field("giveNoGoals", o.giveNoGoals);
  field("available", o.available);
  field("scoreDifference", o.scoreDifference);
  field("exactScorePlayer", o.exactScorePlayer);
  field("exactScoreOpponent", o.exactScoreOpponent);
  field("startScoreOpponent", o.startScoreOpponent);
  field("scoreAtLeast", o.scoreAtLeast);
  field("feature", o.feature);
  field("description", o.description);
  field("roomFeature", o.roomFeature);
}

}  // namespace

int CupProgress::reachedLevel(int cup) { return std::clamp(levelsEntered(cup).get(), 0, cupEntry(cup).levels + 1) - 1; }

void CupProgress::setReachedLevel(int cup, int level) { levelsEntered(cup) = level + 1; }

int CupProgress::currentLevel() { return int((int64_t(disguisedLevel().get()) - levelOffset) / levelFactor); }

void CupProgress::setCurrentLevel(int level) { disguisedLevel() = disguised(level); }

std::pair<int, int> CupProgress::result(int cup, int level) { return {playerGoals(cup, level), rivalGoals(cup, level)}; }

void CupProgress::setResult(int cup, int level, std::pair<int, int> goals) {
  StoreTogether both;
  playerGoals(cup, level) = goals.first;
  rivalGoals(cup, level) = goals.second;
}

Stored<bool> CupProgress::completed(int cup) { return cupValue<bool>(sformat("CM_cupCompleted%i", cup)); }

Stored<int> CupProgress::lostMatches() { return cupValue<int>("CM_lostMatchCount"); }

Stored<std::string> CupProgress::objectiveText(int cup, int level) {
  return cupValue<std::string>(sformat("objectiveForCup%iLevel%i", cup, level));
}

void CupProgress::saveObjectiveForLevel(const ZebCupObjective& objective, int level) {
  StoreTogether whole;
  savedObjectiveLevel() = level;
  eachSavedField(objective, [](auto stored, const auto& value) { stored = value; });
}

bool CupProgress::hasSavedObjectiveForLevel(int level) { return savedObjectiveLevel() == level; }

ZebCupObjective CupProgress::getSavedObjective() {
  ZebCupObjective objective;
  eachSavedField(objective, [](auto stored, auto& value) { value = stored.get(); });
  return objective;
}
