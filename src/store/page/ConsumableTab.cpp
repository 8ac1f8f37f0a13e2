#include "ConsumableTab.h"

#include <algorithm>

#include "CostTag.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "game/items/Api.h"
#include "game/stadium/Api.h"
#include "store/boosters/Api.h"
#include "ui/Counters.h"
#include "ui/Make.h"

using namespace engine;

namespace {

constexpr int detailsNumber = 1;  // tag of a card's child that shows only near the centre
constexpr Color timeInk{227, 227, 86};

float cardWidth() { return 127.5_u; }

TextStyle plinthLettering(float size) { return look(size).shaded({0, 0, 0, 125}, {1_u, -1_u}); }

// Returns the plinth's box.
Rect addPlinth(Node* card, const char* plinthPicture, const std::string& picture, float pictureWidth) {
  auto* plinth = card->add<Sprite>({.at = {0, -16.2_u}, .anchor = corner::bottom, .width = cardWidth()}, plinthPicture);
  const Rect box = plinth->box();
  const float top = box.y + .87f * box.h;
  card->add<Sprite>({.at = {0, box.y + .2f * box.h}, .z = -1, .width = 1.2f * box.w, .height = .5f * box.h}, "page/store/storeShadow.png");
  card->add<Sprite>({.at = {0, top}, .width = .6f * box.w, .height = .25f * box.h}, "page/store/storeShadow.png");
  card->add<Sprite>({.at = {0, top - 4_u}, .anchor = corner::bottom, .width = pictureWidth}, picture);
  return box;
}

// A strip of paper with one line, and behind it the time that is left, if any.
void addNote(Node* details, std::string words, double secondsLeft, bool blinking) {
  auto* paper = details->add<Sprite>({.width = 2 * cardWidth()}, "page/store/specialTextBg.png");
  paper->flip(false, roll(2));
  const Rect box = paper->box();
  const bool timed = secondsLeft > 0;
  auto* line =
      addText(details, {.at = {timed ? -.125f * box.w : 0, 0}}, std::move(words), look(.45f * box.h).within((timed ? .63f : .85f) * box.w));
  if (!timed) return;

  const TextStyle digits = look((blinking ? .36f : .45f) * box.h, timeInk, "forcetogrobold").within(.23f * box.w);
  auto* time = addText(details, {.at = {.33f * box.w, 0}}, "", digits);
  if (blinking) time->run(forever(sequence(tintTo({100, 100, 100}, .4f), tintTo({}, .4f))));
  countdown(time, Deadline::in(secondsLeft), timeIn::shortUnits, [line, time] {
    line->run(moveTo({}, .2f));
    time->remove();
  });
}

void addStadiumDetails(Node* details, int index) {
  const auto& special = *SpecialProductManager::getInstance();
  const double left = special.getStadiumTimeLeft(StadiumItem(index));
  if (left <= 0)
    details->add<Sprite>({.at = {0, -12_u}, .width = .8f * cardWidth()}, stadiumStoreItems()[size_t(index)].smallImage);
  else if (special.isStadiumPermanent(StadiumItem(index)))
    addNote(details, tr("Permanent"), 0, false);
  else
    addNote(details, tr("%s :", tr("Remaining Time")), left, false);
}

}  // namespace

bool needsJerseyColor(int stadiumIndex) {
  return StadiumItem(stadiumIndex) == StadiumItem::jersey || StadiumItem(stadiumIndex) == StadiumItem::bundle;
}

PowerPackTab::PowerPackTab(const std::string& startKey) : packs_(purchasableStoreGameItems()) {
  std::erase_if(packs_, [](const FGameItemInfo& pack) { return pack.price() == 0; });  // the catalogue hasn't come yet
  const auto start = std::ranges::find(packs_, startKey, &FGameItemInfo::key);
  if (start != packs_.end()) start_ = int(start - packs_.begin());
}

void PowerPackTab::fill(Node* tile, int position) {
  constexpr int packSize = 10;
  const FGameItemInfo& pack = packs_[size_t(position)];
  const Rect plinth = addPlinth(tile, "page/store/platform.png", pack.image, 97_u);
  addText(tile, {.at = {0, plinth.y + .27f * plinth.h}}, pack.title, plinthLettering(12.1_u).within(.72f * plinth.w));
  addText(tile, {.at = {0, plinth.y + .52f * plinth.h}}, tr("Pack of %i", packSize), plinthLettering(9.5_u).within(.72f * plinth.w))
      ->opacity(210);

  const Vec2 badge{-34_u, 108_u};
  tile->add<Sprite>({.at = badge, .height = 30_u}, "popup/selectitems/badge.png");
  addText(tile, {.at = badge}, to_string(pack.count), look(14_u, ink::white, "forcetogrobold").within(21_u));

  const char* tag = pack.costsDiamonds() ? "page/store/label3.png" : "page/store/label2.png";
  tile->add<CostTag>({.at = {58_u, 118_u}, .z = -1}, tag, 92.5_u)->write(intFormat(pack.price()), {0, 0, 0});
}

StoreOffer PowerPackTab::select(int position) {
  return {.step = StoreOffer::Step::Buy, .tab = StoreTab::Ozel, .product = packs_[size_t(position)]};
}

SpecialProductTab::SpecialProductTab(StoreTab tab, std::vector<StoreData::Product> products, int startIndex)
    : tab_(tab), products_(std::move(products)) {
  start_ = int(std::ranges::count_if(products_, [&](const auto& product) { return product.index < startIndex; }));
}

const FGameItemInfo& SpecialProductTab::itemOf(const StoreData::Product& product) const {
  return (tab_ == StoreTab::X2 ? boosterItems() : stadiumStoreItems())[size_t(product.index)];
}

void SpecialProductTab::fill(Node* tile, int position) {
  const auto [index, price] = products_[size_t(position)];
  const FGameItemInfo& item = itemOf(products_[size_t(position)]);

  const Rect plinth = addPlinth(tile, "page/store/platformGold.png", item.image, 85_u);
  for (bool mirrored : {false, true}) {
    const Place place{.at = {0, plinth.y + .8f * plinth.h},
                      .z = -1,
                      .anchor = mirrored ? corner::bottomLeft : corner::bottomRight,
                      .height = 1.7f * plinth.h};
    tile->add<Sprite>(place, "page/store/platformGoldBack.png")->flip(mirrored);
  }
  addText(tile, {.at = {0, plinth.y + .37f * plinth.h}}, item.title, plinthLettering(15.8_u).within(.72f * plinth.w));

  auto* tag = tile->add<CostTag>({.at = {56_u, 84_u}}, "page/store/label3.png", 82.5_u);
  tag->turn(40);
  tag->write(intFormat(price), {71, 30, 6});

  Node* details = tile->add<Node>({.at = {0, 162_u}});
  details->tag(detailsNumber);
  if (tab_ == StoreTab::X2)
    addNote(details, item.description, SpecialProductManager::getInstance()->getX2TimeLeft(Booster(index)), true);
  else
    addStadiumDetails(details, index);
}

void SpecialProductTab::moved(Node* tile) {
  const int opacity = int(255 * std::max(0.f, 1 - std::abs(tile->pos().x) / 45_u));
  Node* details = tile->child(detailsNumber);
  details->visible(opacity > 0);
  setCascadeOpacity(details, opacity);
}

StoreOffer SpecialProductTab::select(int position) {
  const StoreData::Product& product = products_[size_t(position)];
  const int index = product.index;
  const bool ownedForGood =
      tab_ == StoreTab::Stadium && !needsJerseyColor(index) && SpecialProductManager::getInstance()->isStadiumPermanent(StadiumItem(index));
  return {.step = ownedForGood ? StoreOffer::Step::None : StoreOffer::Step::Buy, .tab = tab_, .product = itemOf(product), .index = index};
}
