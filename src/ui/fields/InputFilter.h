#pragma once

#include <string>

// What may be typed into a field. Lengths are bytes, but nothing cuts a character in two.
struct InputFilter {
  int maxLength = 15;
  bool asciiFilter = true;  // ASCII alone, and neither "." nor ","; off: every script
  bool allowSpaces = false;
  bool cutToLength = false;  // longer text is cut, wherever it comes from
  bool overrun = true;       // typing may go beyond `maxLength` once, by one character

  bool refuses(const std::string& text, const std::string& typed) const;
  std::string cleaned(const std::string& text) const;  // without what may not stand there
};
