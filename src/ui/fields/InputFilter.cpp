#include "InputFilter.h"

#include "core/Words.h"

void InputFilter::takePasswords() {
  maxLength = 63;
  asciiFilter = overrun = false;
}

std::string InputFilter::accepted(const std::string& text, const std::string& typed) const {
  const size_t limit = size_t(maxLength);
  if (text.size() > limit || (asciiFilter && uint8_t(typed.front()) >= 0x80)) return "";
  return overrun ? cleaned(typed) : cut(cleaned(typed), limit - text.size());
}

std::string InputFilter::cleaned(const std::string& text) const {
  std::string kept;
  for (char c : text) {
    const bool foreign = asciiFilter && (uint8_t(c) >= 0x80 || c == '.' || c == ',');
    if (!foreign && (allowSpaces || c != ' ')) kept += c;
  }
  return cutToLength ? cut(kept, size_t(maxLength) + overrun) : kept;
}
