#include <rapidjson/document.h>

#include <algorithm>
#include <functional>
#include <map>

#include "Review.h"

namespace {

using Value = rapidjson::Value;

const Value kNothing;

const Value& member(const Value& object, const std::string& name) {
  if (!object.IsObject()) return kNothing;
  const auto found = object.FindMember(name.c_str());
  return found == object.MemberEnd() ? kNothing : found->value;
}

void each(const Value& object, const std::function<void(const std::string& name, const Value&)>& take) {
  if (!object.IsObject()) return;
  for (const auto& [name, value] : object.GetObject()) take(name.GetString(), value);
}

std::string picture(const char* part, int id) { return std::string("player/") + part + "/" + std::to_string(id) + ".png"; }

// The pictures that the figure wears for an item. Masks are listed among the glasses, with ids 101 higher; a complete outfit is a mask, a
// shirt and boots.
std::vector<std::string> pictures(const std::string& kind, int id) {
  constexpr int kMasks = 101;
  if (kind == "kombin") return {picture("mask", id - kMasks), picture("yaka", id), picture("krampon", id)};
  if (kind == "gozluk" && id >= kMasks) return {picture("mask", id - kMasks)};
  return {picture(kind == "forma" ? "yaka" : kind.c_str(), id)};
}

class Catalogue {
 public:
  Catalogue(const List& list, const Value& store, const Report& report) : list_(list), store_(store), report_(report) {}

  void check() {
    for (const auto* kind : {"head", "forma", "krampon", "sapka", "gozluk", "kuyruk", "kombin"}) checkKind(kind);
    for (const auto& asset : list_.assets)
      if (asset.group == "figure" && asset.file.starts_with("player/") && std::ranges::find(shown_, asset.file) == shown_.end())
        fault(asset.file + " belongs to no item");
  }

 private:
  void fault(const std::string& what) { report_("offline.json", what); }

  void checkKind(const std::string& kind) {
    // Shirts and shoes with ids from `kListed` on are parts of outfits, and not sold by themselves.
    constexpr int kListed = 101, kForRandomLooks = 10;
    int listed = 0;
    each(member(member(store_, "available"), kind), [&](const std::string& name, const Value& mark) {
      const int id = std::atoi(name.c_str());
      for (auto& file : pictures(kind, id)) {
        if (!list_.find(file)) fault(kind + " " + name + " has no picture " + file);
        shown_.push_back(std::move(file));
      }
      listed += id < kListed;
      if (mark == "Y" && !member(member(store_, kind), name).IsString()) fault(kind + " " + name + " has no price in quotes");
    });
    if ((kind == "head" || kind == "forma" || kind == "krampon") && listed < kForRandomLooks) fault("has too few of " + kind);
  }

  const List& list_;
  const Value& store_;
  const Report& report_;
  std::vector<std::string> shown_;
};

void checkOffline(const List& list, const std::string& text, const Report& report) {
  constexpr size_t kBoostersAndStadiumItems = 12;
  rapidjson::Document offline;
  if (offline.Parse(text.c_str()).HasParseError())
    return report("offline.json", "breaks off at " + std::to_string(offline.GetErrorOffset()));
  const auto& products = member(offline, "products");
  if (!products.IsArray() || products.Size() != kBoostersAndStadiumItems) report("offline.json", "does not have twelve products");
  if (!member(offline, "powerups").IsArray()) report("offline.json", "has no list of powerups");
  if (!member(member(member(offline, "config"), "skillLevels"), "kick").IsInt()) report("offline.json", "has no skill levels");
  Catalogue(list, member(offline, "store"), report).check();
}

// The game reads the list from the second letter on, up to the last line feed. An empty word would be found in every text.
void checkCurses(const std::string& text, const Report& report) {
  if (!text.starts_with('\n') || !text.ends_with('\n')) report("BLACKLIST", "does not begin and end with a line feed");
  if (text.find("\n\n") != text.npos || text.find('\r') != text.npos) report("BLACKLIST", "has an empty line or a carriage return");
}

void checkCountries(const std::string& text, const Report& report) {
  rapidjson::Document data;
  if (data.Parse(text.c_str()).HasParseError()) return report("continentData", "breaks off at " + std::to_string(data.GetErrorOffset()));
  each(member(data, "countries"), [&](const std::string& code, const Value& country) {
    const auto& continent = member(country, "continent");
    if (!continent.IsString() || !member(member(data, "continents"), continent.GetString()).IsString() ||
        !member(country, "native").IsString())
      report("continentData", code + " lacks its continent or its name");
  });
}

}  // namespace

void checkData(const List& list, const fs::path& target, const Report& report) {
  const auto read = [&](const char* file, const std::function<void(const std::string&)>& check) {
    if (list.find(file))
      if (const auto text = readFile(target / file)) check(*text);
  };
  read("offline.json", [&](const std::string& text) { checkOffline(list, text, report); });
  read("BLACKLIST", [&](const std::string& text) { checkCurses(text, report); });
  read("continentData", [&](const std::string& text) { checkCountries(text, report); });
}
