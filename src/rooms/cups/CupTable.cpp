#include "CupTable.h"

#include <algorithm>

namespace {
constexpr CupEntry cupEntries[cupCount] = {
    {"Beginner", 16, 10'000, {100, 150, 200, 250}},
    {"Amateur", 32, 25'000, {250, 300, 400, 500}},
    {"Star", 48, 50'000, {500, 600, 800, 1000}},
    {"Super Star", 64, 80'000, {1000, 1200, 1600, 2000}},
    {"Professional", 96, 100'000, {2000, 2400, 3200, 4000}},
    {"Legend", 128, 150'000, {2500, 3000, 4000, 5000}},
    {"Champions", 256, 250'000, {5000, 6000, 8000, 10'000}},
    {"Fantastic", 512, 1'000'000, {10'000, 12'000, 16'000, 20'000}},
};
}  // namespace

const CupEntry& cupEntry(int cup) { return cupEntries[cup >= 0 && cup < cupCount ? cup : cupCount - 1]; }

bool isLastCupLevel(int cup, int level) { return level == cupEntry(cup).levels - 1; }

int cupSkipPrice(int cup, int level) {
  const CupEntry& entry = cupEntry(cup);
  return entry.skipPrices[4 * std::clamp(level, 0, entry.levels - 1) / entry.levels];
}

int cupMatchSeconds(int cup, int level) { return level > cupEntry(cup).levels * 4 / 5 ? 120 : 90; }

int cupOpponentFans(int cup, int level) { return 200 * (cup + 1) * (level + 1) / cupEntry(cup).levels; }
