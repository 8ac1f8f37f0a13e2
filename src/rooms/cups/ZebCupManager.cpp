#include "Api.h"
#include "CupJudge.h"
#include "CupProgress.h"
#include "CupTable.h"

ZebCupManager* ZebCupManager::getInstance() {
  static auto* instance = new ZebCupManager;
  return instance;
}

// ---- Table

int ZebCupManager::getNumberOfLevelsForCup(int cup) const { return cupEntry(cup).levels; }

int ZebCupManager::getRewardForCup(int cup) const { return cupEntry(cup).reward; }

int ZebCupManager::getEntryPriceForCup(int cup) const { return cupEntry(cup).entryPrice; }

std::string ZebCupManager::getCupName(int cup) const { return tr(cupEntry(cup).name); }

// ---- Progress

int ZebCupManager::getCupLevel(int cup) const { return CupProgress::reachedLevel(cup); }

void ZebCupManager::setCupLevel(int cup, int level) {
  if (!customMatch) CupProgress::setReachedLevel(cup, level);
}

int ZebCupManager::getCurrentCupLevel() const { return customMatch ? 1 : CupProgress::currentLevel(); }

void ZebCupManager::setCurrentCupLevel(int level) { CupProgress::setCurrentLevel(level); }

bool ZebCupManager::isCupCompleted(int cup) const { return CupProgress::completed(cup); }

void ZebCupManager::setCupCompleted(int cup, bool completed) { CupProgress::completed(cup) = completed; }

void ZebCupManager::startedNewCup(int) { resetLostMatchCount(); }

std::pair<int, int> ZebCupManager::getMatchResult(int cup, int level) const { return CupProgress::result(cup, level); }

void ZebCupManager::setMatchResult(int cup, int level, int userGoals, int opponentGoals) {
  if (!customMatch) CupProgress::setResult(cup, level, {userGoals, opponentGoals});
}

bool ZebCupManager::isWin(int userGoals, int opponentGoals) const {
  return userGoals > opponentGoals && !(objective.available && objective.failed);
}

void ZebCupManager::bookMatch(int userGoals, int opponentGoals) {
  if (customMatch) return;
  StoreTogether whole;
  const int level = getCurrentCupLevel();
  const bool won = isWin(userGoals, opponentGoals);
  if (won) setMatchResult(level, userGoals, opponentGoals);
  if (won && objective.available) setObjectiveStringForLevel(level, objective.alertText());
  advanceLadder = won && !replaying;
  returnToLadder = !advanceLadder;
  if (replaying) return;
  if (won) {
    resetLostMatchCount();
    setCupLevel(level + 1);
  } else {
    increaseLostMatchCount();
  }
}

// ---- Skipping

void ZebCupManager::increaseLostMatchCount() {
  if (!customMatch) CupProgress::lostMatches() = CupProgress::lostMatches() + 1;
}

void ZebCupManager::resetLostMatchCount() {
  if (!customMatch) CupProgress::lostMatches() = 0;
}

// The final can't be skipped.
bool ZebCupManager::didLostManyMatches() const {
  return !isLastCupLevel(selectedCup, getCurrentCupLevel()) && CupProgress::lostMatches() > 3;
}

int ZebCupManager::getSkipPrice() const { return cupSkipPrice(selectedCup, getCurrentCupLevel()); }

void ZebCupManager::skipMatch() {
  StoreTogether whole;
  const int level = getCurrentCupLevel();
  resetLostMatchCount();
  advanceLadder = true;
  setMatchResult(level, CupProgress::skipped.first, CupProgress::skipped.second);
  setCupLevel(level + 1);
}

// ---- Objectives

void ZebCupManager::setObjectiveForCupLevel(int cup, int level) {
  // The saved objective names only its level, so it may come from another cup. That is why a final neither uses nor saves one.
  const bool isFinal = isLastCupLevel(cup, level);
  const bool again = level != 0 && !isFinal && CupProgress::hasSavedObjectiveForLevel(level);
  objective = again ? CupProgress::getSavedObjective() : drawObjective(cup, level);
  setup_.roomFeatures = cupLevelFeatures(cup, level, objective);
  objective.roomFeature = roomFeatureText();
  if (!again && !isFinal) CupProgress::saveObjectiveForLevel(objective, level);
  composeObjectiveText(objective);
}

void ZebCupManager::composeObjectiveText(ZebCupObjective& o) {
  if (o.description.empty() || o.roomFeature.empty())
    o.composedText = o.roomFeature + o.description;
  else
    o.composedText = stringReplace(o.roomFeature + "\n" + o.description, "\n\n", "\n");
}

std::string ZebCupManager::roomFeatureText() const { return describeFeatures(setup_.roomFeatures); }

void ZebCupManager::checkIfObjectiveFailedAtEnd(int userGoals, int opponentGoals) {
  if (objective.available && scoreFailsObjective(objective, userGoals, opponentGoals)) objective.failed = true;
}

void ZebCupManager::setObjectiveStringForLevel(int level, const std::string& text) {
  if (!customMatch) CupProgress::objectiveText(selectedCup, level) = text;
}

std::string ZebCupManager::getObjectiveStringForLevel(int level) const { return CupProgress::objectiveText(selectedCup, level); }
