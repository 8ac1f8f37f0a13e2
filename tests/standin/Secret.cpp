#include "Secret.h"

#include <random>
#include <string_view>

std::string standin::secretWord(int letters) {
  constexpr std::string_view alphabet = "abcdefghijkmnpqrstuvwxyz23456789";  // none looks like another
  std::random_device chance;
  std::string word;
  for (int i = 0; i < letters; ++i) word += alphabet[chance() % alphabet.size()];
  return word;
}
