// The key-value store that outlasts the program.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Any bytes as key. Reads convert by value: a text gives its leading number.
class KeyStore {  // T is bool, int, int64_t, float, double or std::string
 public:
  template <class T>
  T get(std::string_view key, T fallback) const;
  template <class T>
  void set(std::string_view key, const T& value);
  bool has(std::string_view key) const;
  std::vector<std::string> keys(std::string_view beginning) const;
  void erase(std::string_view key);
  void eraseSecret(std::string_view key);  // the next flush leaves no trace of it on the disk, which takes a while
  void flush();                            // all changes so far in one transaction
};
KeyStore& store();

}  // namespace engine
