#pragma once

#include <string>

#include "Scramble.h"
#include "engine/Store.h"

enum class Key { Plain, Scrambled };

// A setting that rests in the key-value store: bool, int, double or text. Assignment writes and flushes.
template <class T>
class Stored {
 public:
  explicit Stored(std::string key, T other = {}, Key kind = Key::Plain)
      : key_(kind == Key::Scrambled ? encryptString(key) : std::move(key)), other_(std::move(other)) {}
  T get() const { return engine::store().get<T>(key_, other_); }
  operator T() const { return get(); }
  Stored& operator=(T v) {
    engine::store().set<T>(key_, v);
    engine::store().flush();
    return *this;
  }
  void erase() {
    engine::store().erase(key_);
    engine::store().flush();
  }

 private:
  std::string key_;
  T other_;
};
