#include "SoundRecipes.h"

#include <algorithm>
#include <set>
#include <stdexcept>

namespace {

const std::set<std::string, std::less<>> kKeys{
    "loud",  "seconds", "loop",  "stereo", "tempo",  "steps", "swing",  "at",    "gain", "length", "in",     "out",  "decay",
    "low",   "high",    "speed", "room",   "hall",   "times", "within", "key",   "hold", "every",  "force",  "bend", "wave",
    "pitch", "vowels",  "late",  "bar",    "people", "bars",  "pan",    "trill", "deep", "fade",   "chords", "for"};

std::string chosen(const std::string& value, size_t member, size_t members) {
  const auto values = choices(value);
  if (members % values.size()) throw std::runtime_error(value + " is no value for each of " + std::to_string(members));
  return values[member % values.size()];
}

class Reader {
 public:
  std::map<std::string, SoundRecipe> read(const fs::path& file) {
    eachLine(file, [&](const std::string& line, int number) {
      line_ = number;
      take(line);
    });
    return std::move(recipes_);
  }

 private:
  void take(const std::string& line) {
    const auto start = line.find_first_not_of(" \t");
    if (start == line.npos || line[start] == '#') return;
    if (start == 0) return begin(words(line));
    if (files_.empty()) throw std::runtime_error("this layer belongs to no sound");
    if (line[start] != '|') return layer(words(line));
    for (const auto& file : files_) {
      auto& layers = recipes_[file].layers;
      if (layers.empty()) throw std::runtime_error("nobody plays these bars");
      layers.back().score += line;
    }
  }

  void begin(const std::vector<std::pair<std::string, std::string>>& words) {
    files_ = family(words[0].first);
    for (size_t i = 0; i < files_.size(); ++i) {
      if (recipes_.contains(files_[i])) throw std::runtime_error(files_[i] + " is there twice");
      SoundRecipe recipe{.file = files_[i], .values = {}, .layers = {}};
      for (size_t k = 1; k < words.size(); ++k) set(recipe.values, words[k], i);
      recipes_[files_[i]] = std::move(recipe);
    }
  }

  void layer(const std::vector<std::pair<std::string, std::string>>& words) {
    for (size_t i = 0; i < files_.size(); ++i) {
      auto& recipe = recipes_[files_[i]];
      SoundLayer layer{.kind = words[0].first, .values = recipe.values, .line = line_};
      for (size_t k = 1; k < words.size(); ++k) {
        if (words[k].second.empty())
          layer.given.push_back(chosen(words[k].first, i, files_.size()));
        else
          set(layer.values, words[k], i);
      }
      // A sound may use only those above it, so that none can contain itself.
      const std::string other = layer.kind != "sound" ? "" : layer.given.empty() ? "?" : layer.given[0];
      if (!other.empty() && (!recipes_.contains(other) || std::ranges::find(files_, other) != files_.end()))
        throw std::runtime_error("no sound above is called " + other);
      recipe.layers.push_back(std::move(layer));
    }
  }

  void set(Scope& values, const std::pair<std::string, std::string>& word, size_t member) const {
    if (!kKeys.contains(word.first)) throw std::runtime_error("nothing is called " + word.first);
    values[word.first] = chosen(word.second, member, files_.size());
  }

  int line_ = 0;
  std::vector<std::string> files_;
  std::map<std::string, SoundRecipe> recipes_;
};

}  // namespace

double SoundLayer::number(std::string_view key, double otherwise) const {
  const auto found = values.find(key);
  return found == values.end() ? otherwise : ::number(found->second);
}

std::string SoundLayer::text(std::string_view key, std::string otherwise) const {
  const auto found = values.find(key);
  return found == values.end() ? otherwise : found->second;
}

std::map<std::string, SoundRecipe> readSoundRecipes(const fs::path& file) { return Reader().read(file); }
