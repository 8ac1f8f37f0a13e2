#include "LiveRows.h"

#include "rooms/hosted/Api.h"
#include "ui/Make.h"

namespace {

TextStyle rowText(float size, Color color = ink::white) { return look(size, color).shaded({0, 0, 0, 120}); }

void addRowButton(Node* row, Vec2 size, const char* picture, const char* words, Fn tap) {
  ButtonImageWithText* button = addButton(row, {.at = {.38f * size.x, 0}, .height = .7f * size.y}, picture, tr(words), std::move(tap));
  button->labelFitH(.28f * size.y);
  button->setLabelOffset({0, .06f * size.y});
  button->cancelOnDrag = true;
}

// Returns the x of their left end.
float addSpectators(Node* row, Vec2 size, int count) {
  using engine::corner::right;
  const Label* number =
      addText(row, {.at = {.38f * size.x - 1.15f * size.y, 0}, .anchor = right}, to_string(count), rowText(.036_h).within(.08_h));
  return row->add<Sprite>({.at = {number->box().x - .008_h, 0}, .anchor = right, .height = .3f * size.y}, "game/eye.png")->box().x;
}

}  // namespace

void fillRoomRow(Node* row, Vec2 size, const LiveRoom& room, Fn join) {
  using engine::corner::left;
  const auto [w, h] = size;
  float x = -.46f * w;
  if (room.locked) {
    row->add<Sprite>({.at = {x + .15f * h, 0}, .height = .4f * h}, "popup/team/lock.png");
    x += .42f * h;
  }
  addText(row, {.at = {x, .17f * h}, .anchor = left}, room.name, rowText(.042_h, ink::gold).within(.5f * w));
  addText(row, {.at = {x, -.2f * h}, .anchor = left}, room.details(), rowText(.028_h).within(.58f * w));

  const int players = room.players.value_or(1);
  addText(row, {.at = {.2f * w, 0}}, sformat("%i/2", players), rowText(.042_h, ink::liveSeats));
  if (players < 2)
    addRowButton(row, size, "button/green-150x50.png", "Join", std::move(join));
  else
    addRowButton(row, size, "button/orange-150x50.png", "Full", {});
}

void fillMatchRow(Node* row, Vec2 size, const LiveMatch& match) {
  using engine::corner::left, engine::corner::right;
  const auto [w, h] = size;
  const Vec2 middle{-.08f * w, .12f * h};
  const Label* score = addText(row, {.at = middle}, sformat("%i - %i", match.goals[0], match.goals[1]), rowText(.05_h).within(.16f * w));
  const Vec2 off{score->box().w / 2 + .02_h, 0};
  float secondWidth = .3f * w;
  if (match.watching > 0) secondWidth = std::min(secondWidth, addSpectators(row, size, match.watching) - .015_h - middle.x - off.x);
  addText(row, {.at = middle - off, .anchor = right}, match.names[0], rowText(.04_h, ink::gold).within(.3f * w));
  addText(row, {.at = middle + off, .anchor = left}, match.names[1], rowText(.04_h, ink::gold).within(secondWidth));

  std::string status = match.golden ? tr("Golden Goal") : sformat("%i'", match.second);
  if (!match.room.empty()) status += "  -  " + match.room;
  addText(row, {.at = {middle.x, -.24f * h}}, status, rowText(.028_h, ink::liveClock).within(.6f * w));

  if (match.watchable)
    addRowButton(row, size, "button/blue-150x50.png", "Watch", [id = match.id] { PlayerRooms::getInstance()->watch(id); });
  else
    addText(row, {.at = {.38f * w, 0}}, tr("Not watchable"), rowText(.028_h).within(.16f * w))->opacity(150);
}
