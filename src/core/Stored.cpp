#include "Stored.h"

namespace {

constexpr std::string_view note = "of the account: ";  // a prefix of the key

std::string aside(const std::string& server) { return "account at " + server + ": "; }  // likewise

void move(const std::string& from, const std::string& to) {
  if (!engine::store().has(from)) return;
  engine::store().set<std::string>(to, engine::store().get<std::string>(from, ""));  // a text reads as any type
  engine::store().erase(from);
}

}  // namespace

void noteAsAccounts(const std::string& key) { engine::store().set(std::string(note) + key, true); }

void eraseStoredOfAccount() {
  StoreTogether together;
  for (const std::string& noted : engine::store().keys(note)) {
    engine::store().erase(noted.substr(note.size()));
    engine::store().erase(noted);
  }
}

void exchangeStoredOfAccount(const std::string& serverLeft, const std::string& server) {
  StoreTogether together;
  for (const std::string& noted : engine::store().keys(note)) {
    const std::string key = noted.substr(note.size());
    move(key, aside(serverLeft) + key);
    engine::store().erase(noted);
  }
  for (const std::string& kept : engine::store().keys(aside(server))) {
    const std::string key = kept.substr(aside(server).size());
    move(kept, key);
    noteAsAccounts(key);
  }
}
