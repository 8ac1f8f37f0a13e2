#include "MissionStrip.h"

#include "ui/Make.h"

Label* addMissionStrip(Node* in, Vec2 at, float height, std::string text) {
  auto* strip = in->add<Sprite>({.at = at, .width = 13 * height, .height = height}, "popup/team/bag/bag-mission-bg.png");
  strip->opacity(100);
  return addText(in, {.at = at}, std::move(text), look(.04_h).within(.85f * strip->box().w));
}
