#pragma once

#include <string>

// What may be typed into a field. Lengths are bytes, but nothing cuts a character in two.
struct InputFilter {
  int maxLength = 15;
  bool asciiFilter = true;  // ASCII alone, and neither "." nor ","; off: every script
  bool allowSpaces = false;
  bool cutToLength = false;  // longer text is cut, wherever it comes from
  bool overrun = true;       // the last character or paste may go beyond `maxLength`

  void takePasswords();  // for all fields of an account's password, because each must take what another has set
  std::string accepted(const std::string& text, const std::string& typed) const;  // the part of `typed` that may join `text`
  std::string cleaned(const std::string& text) const;                             // without the characters that aren't allowed
};
