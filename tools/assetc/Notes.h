#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "Samples.h"

struct Note {
  double at, length;  // seconds
  double key;         // 60 is the middle C; a fraction lies between two keys
  double force = .8;  // up to 1
};

double keyOf(std::string_view name);  // "c4", "f#5", "bb3", "60", "60.5"

struct Metre {
  double tempo = 110;  // beats a minute, four a bar
  int steps = 16;      // a bar
  double swing = 0;    // how late every second step is, in steps
  double bar() const { return 4 * 60 / tempo; }
};

// "| c4! . e4+g4 - | 1 - 3? * |": a sign is a step, a bar holds equally many. A dot is a rest, a dash holds on, + joins notes,
// ! stresses one, ? plays it softly. Numbers count the notes of the bar's chord from its root upwards, * is all of them, and
// x the lowest key itself.
struct Part {
  std::string bars;
  std::string chords = "";   // "G Em Am/D7": one a bar, or two
  int first = 1, count = 0;  // from which bar on, and for how many; the written ones repeat
  double lowest = 60;        // where root and chord begin
};
std::vector<Note> readScore(const Part& part, const Metre& metre);

// `instrument` is the name that the sound font gives it. Each note glides by `bend` keys until its end.
Samples play(const std::string& instrument, const std::vector<Note>& notes, double bend = 0);
