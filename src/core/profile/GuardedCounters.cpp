// Counters that are scrambled in memory, so that nobody finds the score by searching for it.
#include <map>

#include "core/GameManager.h"
#include "core/Scramble.h"
#include "engine/Random.h"

namespace {

struct Guarded {
  // Large enough that no score is stored as itself, and small enough that each converts back exactly.
  const double offset = 500'000 + engine::roll(500'000), factor = -(1 + engine::roll(999));
  std::map<std::string, double> values;
};
Guarded& guarded() {
  static Guarded counters;
  return counters;
}

}  // namespace

void GameManager::setEncryptedData(std::string_view name, int value) {
  guarded().values[encryptString(name)] = guarded().offset + value * guarded().factor;
}

int GameManager::getEncryptedData(std::string_view name) {
  auto found = guarded().values.find(encryptString(name));
  return found == guarded().values.end() ? 0 : int((found->second - guarded().offset) / guarded().factor);
}

void GameManager::increaseEncryptedData(std::string_view name) { setEncryptedData(name, getEncryptedData(name) + 1); }
