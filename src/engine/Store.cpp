#include "Store.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>
#include <utility>

#include "Files.h"
#include "engine/files/StoreFile.h"
#include "engine/loop/TestRig.h"

namespace engine {

namespace {

// All of it is in memory, so reading costs nothing, and a database that can't be used stops nobody.
struct Shelf {
  StoreFile file{saveFolder() + "/store.db"};
  StoredValues values{};
  std::set<std::string> changed{};
  bool secretErased = false;
  bool complete = load();

  // If not all could be read, `flush` tries again. What was set or erased meanwhile stays as it is then, and the rest is added.
  bool load() {
    StoredValues stored;
    const bool all = file.read(stored);
    for (const auto& key : changed) stored.erase(key);
    values.merge(stored);
    return all;
  }
  bool erase(std::string_view key) {
    const auto found = values.find(key);
    if (found == values.end() && complete) return false;
    changed.emplace(key);
    if (found != values.end()) values.erase(found);
    return true;
  }
  void flush() {
    if (changed.empty()) return;
    if (!complete) complete = load();
    if (!complete || !file.write(changed, values)) return;
    changed.clear();
    if (std::exchange(secretErased, false)) file.wipe();
  }
};
std::optional<Shelf> opened;

Shelf& shelf() {
  if (!opened) opened.emplace();
  return *opened;
}

// Whole numbers stay whole, because ids are longer than a double is exact.
StoredValue leadingNumber(const std::string& text) {
  int64_t whole = 0;
  double real = 0;
  const char* end = text.data() + text.size();
  const auto wholeEnd = std::from_chars(text.data(), end, whole);
  const auto realEnd = std::from_chars(text.data(), end, real);
  if (wholeEnd.ec == std::errc{} && wholeEnd.ptr == realEnd.ptr) return whole;
  return std::isfinite(real) ? real : 0.;
}

template <class To, class From>
To number(From v) {
  using Limits = std::numeric_limits<To>;
  if constexpr (std::is_same_v<To, bool>) return v != 0;
  if constexpr (!std::is_integral_v<To>) return To(v);
  if (v != v) return 0;
  if (v >= From(Limits::max())) return Limits::max();
  return v <= From(Limits::min()) ? Limits::min() : To(v);
}

template <class T>
T convert(const StoredValue& stored) {
  if (auto* text = std::get_if<std::string>(&stored)) return convert<T>(leadingNumber(*text));
  if (auto* real = std::get_if<double>(&stored)) return number<T>(*real);
  return number<T>(std::get<int64_t>(stored));
}

template <>
std::string convert(const StoredValue& stored) {
  if (auto* text = std::get_if<std::string>(&stored)) return *text;
  char digits[32];
  const auto write = [&](auto v) { return std::string(digits, std::to_chars(digits, std::end(digits), v).ptr); };
  // Writes whole doubles up to 1e15 like integers, without an exponent.
  if (auto* real = std::get_if<double>(&stored); real && (*real != std::trunc(*real) || std::abs(*real) > 1e15)) return write(*real);
  return write(convert<int64_t>(stored));
}

}  // namespace

template <class T>
T KeyStore::get(std::string_view key, T fallback) const {
  const auto& values = shelf().values;
  const auto found = values.find(key);
  return found == values.end() ? fallback : convert<T>(found->second);
}

template <class T>
void KeyStore::set(std::string_view key, const T& value) {
  using Kept = std::conditional_t<std::is_integral_v<T>, int64_t, std::conditional_t<std::is_floating_point_v<T>, double, T>>;
  StoredValue stored = Kept(value);
  auto& all = shelf();
  const auto found = all.values.find(key);
  if (found != all.values.end() && found->second == stored) return;
  all.changed.emplace(key);
  all.values.insert_or_assign(std::string(key), std::move(stored));
}

bool KeyStore::has(std::string_view key) const { return shelf().values.contains(key); }

std::vector<std::string> KeyStore::keys(std::string_view beginning) const {
  const auto& values = shelf().values;
  std::vector<std::string> found;
  for (auto entry = values.lower_bound(beginning); entry != values.end() && entry->first.starts_with(beginning); ++entry)
    found.push_back(entry->first);
  return found;
}

void KeyStore::erase(std::string_view key) { shelf().erase(key); }

void KeyStore::eraseSecret(std::string_view key) { shelf().secretErased |= shelf().erase(key); }

void KeyStore::flush() {
  if (opened) opened->flush();
}

#define STORABLE(T)                                       \
  template T KeyStore::get<T>(std::string_view, T) const; \
  template void KeyStore::set<T>(std::string_view, const T&);
STORABLE(bool)
STORABLE(int)
STORABLE(int64_t)
STORABLE(float)
STORABLE(double)
STORABLE(std::string)

KeyStore& store() {
  static KeyStore one;
  return one;
}

void closeStore() {
  if (opened) store().flush();
  opened.reset();
}

}  // namespace engine
