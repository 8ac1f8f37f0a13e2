#include "Stored.h"

namespace {
constexpr std::string_view note = "of the account: ";  // stands before the key
}

void noteAsAccounts(const std::string& key) { engine::store().set(std::string(note) + key, true); }

void eraseStoredOfAccount() {
  StoreTogether together;
  for (const std::string& noted : engine::store().keys(note)) {
    engine::store().erase(noted.substr(note.size()));
    engine::store().erase(noted);
  }
}
