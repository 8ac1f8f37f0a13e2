#include "InputFilter.h"

#include "core/Words.h"

bool InputFilter::refuses(const std::string& text, const std::string& typed) const {
  const size_t limit = size_t(maxLength);
  if (overrun ? text.size() > limit : text.size() + typed.size() > limit) return true;
  return (asciiFilter && uint8_t(typed.front()) >= 0x80) || cleaned(typed).empty();
}

std::string InputFilter::cleaned(const std::string& text) const {
  std::string kept;
  for (char c : text) {
    const bool foreign = asciiFilter && (uint8_t(c) >= 0x80 || c == '.' || c == ',');
    if (!foreign && (allowSpaces || c != ' ')) kept += c;
  }
  return cutToLength ? cut(kept, size_t(maxLength) + overrun) : kept;
}
