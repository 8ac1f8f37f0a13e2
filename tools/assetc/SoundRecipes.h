#pragma once
#include <map>
#include <string>
#include <vector>

#include "Formula.h"
#include "Text.h"

// audio/recipes.txt: what each sound is put together from.
struct SoundLayer {
  std::string kind{};                // what makes it: play, tone, noise, cheer, murmur, sing, sound
  std::vector<std::string> given{};  // the words after it that are no key=value
  Scope values{};                    // including those of the whole sound
  std::string score{};               // the bars below
  int line = 0;

  double number(std::string_view key, double otherwise) const;
  std::string text(std::string_view key, std::string otherwise = "") const;
};

struct SoundRecipe {
  std::string file;
  Scope values;
  std::vector<SoundLayer> layers;
};

std::map<std::string, SoundRecipe> readSoundRecipes(const fs::path& file);
