#include "Notes.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <stdexcept>

#include "Formula.h"
#include "Text.h"

double keyOf(std::string_view name) {
  constexpr int kWhite[] = {9, 11, 0, 2, 4, 5, 7};  // a to g
  if (name.empty() || !std::isalpha(static_cast<unsigned char>(name[0]))) return number(name);
  if (name[0] < 'a' || name[0] > 'g') throw std::runtime_error("no note is called " + std::string(name));
  const bool sharp = name.substr(1).starts_with('#'), flat = name.substr(1).starts_with('b');
  return kWhite[name[0] - 'a'] + sharp - flat + 12 * (number(name.substr(1 + sharp + flat)) + 1);
}

namespace {

std::vector<std::string> signsOf(std::string_view text) {
  std::vector<std::string> signs;
  for (auto& [sign, none] : words(text)) signs.push_back(std::move(sign));
  return signs;
}

// The keys of "F#m7" from the root up, which is the first one from `lowest` on.
std::vector<double> chordOf(std::string name, double lowest) {
  name[0] = static_cast<char>(std::tolower(name[0]));
  const size_t rootEnd = name.substr(1).find_first_of("#b") == 0 ? 2 : 1;
  const auto kind = name.substr(rootEnd);
  const double root = lowest + std::fmod(keyOf(name.substr(0, rootEnd) + "9") - lowest, 12);
  if (kind == "") return {root, root + 4, root + 7};
  if (kind == "m") return {root, root + 3, root + 7};
  if (kind == "7") return {root, root + 4, root + 7, root + 10};
  if (kind == "m7") return {root, root + 3, root + 7, root + 10};
  throw std::runtime_error("no chord is called " + name);
}

class Reader {
 public:
  Reader(const Part& part, const Metre& metre) : part_(part), metre_(metre), chords_(signsOf(part.chords)) {}

  std::vector<Note> read() {
    std::vector<std::vector<std::string>> bars;
    for (const auto& bar : split(part_.bars, '|')) {
      auto signs = signsOf(bar);
      if (signs.empty()) continue;
      if (static_cast<int>(signs.size()) != metre_.steps)
        throw std::runtime_error("bar " + std::to_string(bars.size() + 1) + " has " + std::to_string(signs.size()) + " steps in place of " +
                                 std::to_string(metre_.steps));
      bars.push_back(std::move(signs));
    }
    const int count = part_.count ? part_.count : static_cast<int>(bars.size());
    for (int bar = 0; bar < count; ++bar)
      for (int step = 0; step < metre_.steps; ++step)
        take(bars[static_cast<size_t>(bar) % bars.size()][static_cast<size_t>(step)], (part_.first - 1 + bar) * metre_.steps + step);
    return std::move(notes_);
  }

 private:
  double timeOf(int step) const { return (step + (step % 2 ? metre_.swing : 0)) * metre_.bar() / metre_.steps; }

  std::vector<double> chordAt(int step) const {
    const auto bar = static_cast<size_t>(step / metre_.steps);
    if (bar >= chords_.size()) throw std::runtime_error("bar " + std::to_string(bar + 1) + " has no chord");
    const auto halves = split(chords_[bar], '/');
    return chordOf(step % metre_.steps < metre_.steps / 2 ? halves.front() : halves.back(), part_.lowest);
  }

  std::vector<double> keysOf(const std::string& name, int step) const {
    if (name == "x") return {part_.lowest};
    if (std::isalpha(static_cast<unsigned char>(name[0]))) return {keyOf(name)};
    auto chord = chordAt(step);
    if (name == "*") {
      for (auto& key : chord)
        if (key >= part_.lowest + 12) key -= 12;
      return chord;
    }
    const auto index = static_cast<size_t>(number(name)) - 1;
    return {chord[index % chord.size()] + 12. * static_cast<double>(index / chord.size())};
  }

  void take(const std::string& sign, int step) {
    if (sign == "-") {
      for (size_t i = held_; i < notes_.size(); ++i) notes_[i].length = timeOf(step + 1) - notes_[i].at;
      return;
    }
    held_ = notes_.size();
    if (sign == ".") return;
    for (auto name : split(sign, '+')) {
      const char last = name.back();
      if (last == '!' || last == '?') name.pop_back();
      for (const double key : keysOf(name, step))
        notes_.push_back({.at = timeOf(step),
                          .length = timeOf(step + 1) - timeOf(step),
                          .key = key,
                          .force = last == '!'   ? 1
                                   : last == '?' ? .5
                                                 : .75});
    }
  }

  const Part part_;
  const Metre metre_;
  const std::vector<std::string> chords_;
  size_t held_ = 0;
  std::vector<Note> notes_;
};

}  // namespace

std::vector<Note> readScore(const Part& part, const Metre& metre) { return Reader(part, metre).read(); }
