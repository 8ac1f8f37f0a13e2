// The one source of chance, which a test can seed.
#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace engine {

int roll(int n);   // 0 to n - 1, and 0 for n < 1
int random31();    // 0 to 2^31 - 1
float random01();  // below 1
void seedRandom(uint32_t seed);

template <class T>
T pick(const std::vector<T>& list, T other) {
  return list.empty() ? other : list[roll(int(list.size()))];
}
template <class T>
void shuffle(std::vector<T>& list) {
  for (size_t i = list.size(); i > 1; --i) std::swap(list[i - 1], list[roll(int(i))]);
}

}  // namespace engine
