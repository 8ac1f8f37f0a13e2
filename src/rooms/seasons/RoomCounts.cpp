#include "RoomCounts.h"

#include "core/Json.h"
#include "ui/Make.h"

PlayerCounts PlayerCounts::read(const Json& counts) {
  auto whole = [&](const char* key) { return counts.isInteger(key) ? counts.number(key) : 0; };
  return {whole("searching"), whole("playing")};
}

RoomCounts::RoomCounts(float scale) {
  searchingLabel = addPill("popup/rooms/countSearching.png", -1, scale);
  playingLabel = addPill("popup/rooms/countPlaying.png", 1, scale);
}

Label* RoomCounts::addPill(const char* picture, float side, float scale) {
  auto* pill = add<Sprite>({.scale = scale}, picture);
  const float width = pill->box().w;
  pill->pos({side * (width / 2 + 3_u), 0});
  return addText(this, {.at = {pill->pos().x + .1f * width, 0}}, "", look(12_u, ink::white, "forcetogrobold").plain().within(.62f * width));
}

void RoomCounts::set(PlayerCounts counts) {
  searchingLabel->text(intFormat(counts.searching));
  playingLabel->text(intFormat(counts.playing));
}
