#include "CostTag.h"

#include "ui/Make.h"

CostTag::CostTag(const char* picture, float height) : room_(.5f * height) {
  add<Sprite>({.height = height}, picture);
  band_ = add<Node>({.at = {0, .29f * height}});
  band_->turn(-29);
}

Label* CostTag::addLine(std::string words, float size, float y, Color color, const char* font) {
  return addText(band_, {.at = {0, y}}, std::move(words), look(size, color, font).plain().within(room_));
}

Label* CostTag::write(std::string words, Color color) { return addLine(std::move(words), 11_u, 0, color); }

void CostTag::writePrice(int price, int discountedPrice, Color color) {
  if (discountedPrice < price) {
    Label* before = addLine(intFormat(price), 7.7_u, 4.6_u, color);
    before->opacity(150);
    band_->add<Box>({.at = before->pos(), .anchor = engine::corner::center}, Color{color.r, color.g, color.b, 170},
                    Vec2{1.1f * before->box().w, .8_u});
    addLine(intFormat(discountedPrice), 9.9_u, -3.6_u, color);
  } else if (price == 0) {
    addLine(tr("Free"), 11_u, 0, color, "grobold.ttf");
  } else {
    write(intFormat(price), color);
  }
}
