// The score that counts in a match on the device. Its counters are scrambled, so that nobody can find and change them in memory.
#pragma once

#include <array>

#include "core/GameManager.h"

inline const char* scoreCounter(int side) { return side == 1 ? "p1Score" : "p2Score"; }

inline std::array<int, 2> guardedScore() {
  return {GameManager::getEncryptedData(scoreCounter(1)), GameManager::getEncryptedData(scoreCounter(2))};
}
