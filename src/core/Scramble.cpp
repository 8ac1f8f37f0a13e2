#include "Scramble.h"

#include <cstdint>
#include <utility>

#include "Words.h"

std::string encryptString(std::string_view name) {
  // Fixed for good: stored names depend on them.
  static constexpr char markers[] = {'~', '#', ';', '!', '_'};
  const size_t n = name.size();
  std::string out(2 * n, 0);
  for (size_t i = 0; i < n; ++i) {
    out[2 * i] = name[n - 1 - i];
    out[2 * i + 1] = i % 2 ? markers[i % 5] : name[i];
  }
  for (size_t g = 0; g < out.size(); g += 3) {
    if (g + 2 < out.size()) std::swap(out[g], out[g + 2]);
    if (g + 4 < out.size()) std::swap(out[g + 1], out[g + 4]);
  }
  return out;
}

std::string encryptStringHash(std::string_view value) {
  // Written out, since the library's own hash may change between compilers.
  uint64_t hash = 0xcbf29ce484222325;
  for (char c : value) hash = (hash ^ uint8_t(c)) * 0x100000001b3;
  return to_string(double(hash));
}
