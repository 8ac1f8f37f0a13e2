#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Stored.h"

// A setting that is a list of texts, one a line, the oldest first. The same text may stand in it more than once.
class StoredLines {
 public:
  explicit StoredLines(Stored<std::string> text) : text_(std::move(text)) {}
  std::vector<std::string> all() const;
  void add(const std::string& line);
  bool remove(const std::string& line);  // the first of its like; false: there is none
  void erase() { text_.erase(); }

 private:
  Stored<std::string> text_;
};
