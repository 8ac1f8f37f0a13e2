// Settings that outlast the program.
#pragma once

#include <string>
#include <utility>

#include "Scramble.h"
#include "engine/Store.h"

// While one lives, nothing reaches the disk: what belongs together is written as one, or not at all.
class StoreTogether {
 public:
  StoreTogether() { ++depth(); }
  ~StoreTogether() {
    if (--depth() == 0) engine::store().flush();
  }
  StoreTogether(const StoreTogether&) = delete;
  StoreTogether& operator=(const StoreTogether&) = delete;
  static void flush() {
    if (depth() == 0) engine::store().flush();
  }

 private:
  static int& depth() {
    static int lives = 0;
    return lives;
  }
};

enum class Key { Plain, Scrambled };
enum class Of { Device, Account };

void noteAsAccounts(const std::string& key);
void eraseStoredOfAccount();  // every key that was noted
// Puts what is stored of the account aside for the server that is left, and takes back what was put aside for the new one.
void exchangeStoredOfAccount(const std::string& serverLeft, const std::string& server);

// A setting in the key-value store: bool, int, double or text. Assignment writes and flushes.
template <class T>
class Stored {
 public:
  explicit Stored(std::string key, T other = {}, Key kind = Key::Plain) : Stored(Of::Device, std::move(key), std::move(other), kind) {}
  Stored(Of whose, std::string key, T other = {}, Key kind = Key::Plain)
      : key_(kind == Key::Scrambled ? encryptString(key) : std::move(key)), other_(std::move(other)), whose_(whose) {}
  Stored(const Stored&) = default;
  T get() const {
    if (whose_ == Of::Account && engine::store().has(key_)) noteAsAccounts(key_);  // older versions made no notes
    return engine::store().get<T>(key_, other_);
  }
  operator T() const { return get(); }
  Stored& operator=(T v) {
    if (whose_ == Of::Account) noteAsAccounts(key_);
    engine::store().set<T>(key_, v);
    StoreTogether::flush();
    return *this;
  }
  Stored& operator=(const Stored& from) { return *this = from.get(); }  // its value, not its key
  void set(T v) { *this = std::move(v); }
  void add(T by) { set(get() + by); }
  void erase() {
    engine::store().erase(key_);
    StoreTogether::flush();
  }

 private:
  std::string key_;
  T other_;
  Of whose_;
};
