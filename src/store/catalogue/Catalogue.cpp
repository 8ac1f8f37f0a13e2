#include "Catalogue.h"

#include <algorithm>
#include <charconv>

#include "core/Json.h"

namespace {

constexpr size_t mostOfAKind = 5000;
constexpr int highestItemId = 1'000'000;

bool soundItem(const Wearable& item) { return kindOf(item) && item.id >= 0 && item.id <= highestItemId; }

// Runs `take` for every member whose name is an id.
template <class F>
void eachItem(const Json& table, const char* kind, F take) {
  std::vector<std::string> names = table.keys();
  names.resize(std::min(names.size(), mostOfAKind));
  for (const std::string& name : names) {
    Wearable item{kind, -1};
    const char* end = name.data() + name.size();
    if (std::from_chars(name.data(), end, item.id).ptr == end && soundItem(item)) take(item, table.object(name));
  }
}

// Likewise for a list of records that each name an item.
template <class F>
void eachNamedItem(std::vector<Json> list, F take) {
  list.resize(std::min(list.size(), mostOfAKind));
  for (const Json& entry : list)
    if (const Wearable item{entry.text("type"), entry.number("id", -1)}; soundItem(item)) take(serverItem(item.kind, item.id), entry);
}

Catalogue::Mark markOf(const std::string& text) {
  if (text == "Y") return Catalogue::Mark::OnSale;
  return text == "N" ? Catalogue::Mark::Hidden : Catalogue::Mark::Other;
}

}  // namespace

std::optional<Catalogue> Catalogue::read(const Json& result) {
  Catalogue all;
  for (const ItemKind& kind : itemKinds()) {
    if (!kind.is(kind.serverWord)) continue;
    eachItem(result.object("available").object(kind.word), kind.word, [&](const Wearable& item, const Json& mark) {
      if (all.marks.emplace(item, markOf(mark.text(""))).second) all.order.push_back(item);
    });
    eachItem(result.object(kind.word), kind.word,
             [&](const Wearable& item, const Json& price) { all.prices.emplace(item, std::max(0, price.number(""))); });
  }
  eachNamedItem(result.array("discountedItems"), [&](const Wearable& item, const Json& entry) {
    all.discounts.push_back({item.kind, item.id, entry.number("discount")});
  });
  eachNamedItem(result.array("videoProducts"), [&](const Wearable& item, const Json& entry) {
    all.videoItems.push_back({item.kind, item.id, std::max(0, entry.number("watchCount"))});
  });
  if (all.order.empty()) return std::nullopt;
  return all;
}
