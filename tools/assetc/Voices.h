#pragma once
#include <string>
#include <vector>

#include "Notes.h"

// A crowd: each of its people has a voice and a moment of their own.
struct Crowd {
  int people = 60;
  std::string vowels = "a";  // of a e i o u: those who call choose one each, those who sing take one after the other
  std::uint32_t seed = 1;
};

Samples cheer(const Crowd& crowd, double seconds, const Glide& pitch, double late);  // one long call each, begun within `late` seconds
Samples murmur(const Crowd& crowd, double seconds);
Samples sing(const Crowd& crowd, const std::vector<Note>& notes);
