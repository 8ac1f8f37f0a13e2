#include "Random.h"

#include <random>

namespace engine {

namespace {
std::mt19937 source(std::random_device{}());
}

int random31() { return int(source() >> 1); }

int roll(int n) { return n < 1 ? 0 : random31() % n; }

float random01() { return float(source() >> 8) * 0x1p-24f; }

void seedRandom(uint32_t seed) { source.seed(seed); }

}  // namespace engine
