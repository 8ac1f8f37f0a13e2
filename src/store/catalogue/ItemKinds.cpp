#include "ItemKinds.h"

#include "core/FPlayerStyle.h"

namespace {

constexpr ItemKind allKinds[] = {
    {"head", "head", "head", &FPlayerStyle::head, 0, false, "Head", "Futbolcu", {0, 18}, 155},
    {"sapka", "sapka", "sapka", &FPlayerStyle::sapka, 0, true, "Hat", nullptr, {4, 56}, 155},
    {"forma", "forma", "yaka", &FPlayerStyle::yaka, 0, false, "Jersey", nullptr, {0, -57}, 98},
    {"krampon", "krampon", "krampon", &FPlayerStyle::krampon, 0, false, "Shoe", nullptr, {6, -75}, 85},
    {"kuyruk", "kuyruk", "kuyruk", &FPlayerStyle::kuyruk, 0, true, "Tail", nullptr, {-66, -30}, 80},
    {"gozluk", "gozluk", "gozluk", &FPlayerStyle::gozluk, 0, true, "Glasses", nullptr, {0, 4}, 140},
    {"mask", "gozluk", "mask", &FPlayerStyle::gozluk, firstMask, true, "Character", "Maske", {0, 10}, 145},
    {"kombin", "kombin", "kombin", &FPlayerStyle::kombin, 0, true, "Character", "Kombin", {}, 170},
};

}  // namespace

bool ItemKind::isNone(int id) const { return optional && (id < 1 || (part == &FPlayerStyle::gozluk && id == noGlasses)); }

std::span<const ItemKind> itemKinds() { return allKinds; }

const ItemKind* findItemKind(std::string_view word) {
  for (const ItemKind& kind : allKinds)
    if (kind.word == word || kind.folder == word) return &kind;
  return nullptr;
}

const ItemKind* kindOf(const Wearable& item) { return findItemKind(item.kind == "gozluk" && item.id >= firstMask ? "mask" : item.kind); }

Wearable serverItem(std::string_view word, int id) {
  constexpr int highestId = 1'000'000'000;
  const ItemKind* kind = findItemKind(word);
  return kind && id < highestId ? kind->item(id) : Wearable{std::string(word), id};
}
