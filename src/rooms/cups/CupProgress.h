// The progress in the cups. It is stored under scrambled names, and belongs to the device, not to an account.
#pragma once

#include <string>
#include <utility>

#include "Api.h"
#include "core/Stored.h"

struct CupProgress {
  static constexpr std::pair<int, int> skipped{999, 999};  // the result of a level that was paid for

  static int reachedLevel(int cup);  // the next one to win; -1: never entered
  static void setReachedLevel(int cup, int level);
  static int currentLevel();
  static void setCurrentLevel(int level);
  static std::pair<int, int> result(int cup, int level);
  static void setResult(int cup, int level, std::pair<int, int> goals);
  static Stored<bool> completed(int cup);
  static Stored<int> lostMatches();  // in a row, over all cups
  static Stored<std::string> objectiveText(int cup, int level);

  // One objective is kept, so that the next try at its level meets it again.
  static void saveObjectiveForLevel(const ZebCupObjective& objective, int level);
  static bool hasSavedObjectiveForLevel(int level);
  static ZebCupObjective getSavedObjective();
};
