#include "CardParts.h"

#include <algorithm>

#include "core/GameManager.h"
#include "game/figure/Api.h"
#include "teams/chat/MessageItem.h"
#include "teams/service/Api.h"
#include "teams/service/Emblems.h"
#include "ui/LightedSprite.h"

using namespace engine;

TextStyle cardLook(float size, Color color, std::string font) {
  return look(size, color, std::move(font)).shaded({0, 0, 0, 100}, {.0015_h, -.0015_h});
}

TextStyle fittedLeft(TextStyle style, Vec2 box) {
  style.shrink = true;
  return style.boxed(box, Align::Start, Align::Center);
}

void wrapAt(Label* label, float width, Align lines) {
  if (label->box().w > width) label->style(label->style().boxed({width, 0}, lines, Align::Start));
}

void addHeadTile(Node* in, Vec2 at, const TeamMember& member, const char* tile, bool facesLeft) {
  in->add<Sprite>({.at = at, .height = .1_h}, tile);
  addHeadFigure(in, &member.style, .1_h, at, facesLeft);
}

void addRoleMark(Node* in, Vec2 at, const TeamMember& member) {
  const bool best = !member.userId.empty() && member.userId == TeamManager::getInstance()->getHighestRankMember();
  if (const char* mark = roleMarkPicture(member.role, best)) in->add<LightedSprite>({.at = at, .height = .04_h, .name = "roleMark"}, mark);
}

void addNameAndFans(Node* in, Vec2 at, const TeamMember& member, Color nameColor) {
  addText(in, {.at = at}, member.userName, cardLook(.035_h, nameColor).within(.21_h));
  const Label* fans = addText(in, {.at = at - Vec2{.02_h, .043_h}}, intFormat(member.supporters), cardLook(.035_h).within(.15_h));
  in->add<Sprite>({.at = {fans->box().right() + .03_h, fans->pos().y}, .height = .04_h}, "popup/team/online-user.png");
}

Label* addCardHeading(Node* in, const char* icon, std::string title, Color color) {
  for (const char* picture : {"popup/team/green-bg.png", icon}) in->add<Sprite>({.at = {.065_h, -.065_h}, .height = .1_h}, picture);
  return addText(in, {.at = {.135_h, -.015_h}, .anchor = corner::topLeft}, std::move(title), cardLook(.035_h * getSceneScale(), color));
}

void addMessageAge(Node* in, Vec2 bottomRight, const MessageDetail& detail) {
  auto* label = addText(in, {.at = bottomRight, .anchor = corner::bottomRight}, "",
                        look(.03_h * getSceneScale(), {255, 255, 255, 90}).plain().within(.15_h));
  auto show = [label, sent = detail.sendTimestamp] {
    const double age = std::clamp(GameManager::getInstance()->getSecondsPastSinceTimestamp(sent), 0., 2e9);
    label->text(secondsToString(timeIn::oneUnit, int(age)));
  };
  show();
  label->run(forever(sequence(delay(5), call(show))));
}

ButtonImage* addTapArea(Node* in, Rect area) {
  return addButton(in, {.at = area.center(), .width = area.w, .height = area.h}, "nothing.png", Fn());
}

ButtonImageWithText* addCardButton(Node* in, Vec2 at, float height, std::string words, float wordsShare) {
  auto* button = addButton(in, {.at = at, .z = 1, .height = height}, "button/green-150x50.png", std::move(words), Fn());
  button->label->scale(1);
  button->label->style(look(.85f * wordsShare * height, {0, 0, 0, 225}).plain().within(.8f * button->size().x));
  return button;
}

void refuseWhileDimmed(ButtonImage* button) {
  button->onPressFilter([](ButtonImage* pressed) { return pressed->getOpacity() == 255 && !pressed->busy(); });
}

void breathe(Node* icon) {
  const Vec2 rest = icon->scale();
  icon->run(forever(sequence(scaleTo(rest * 1.03f, 1.1f, ease::sineOut), scaleTo(rest * .98f, 1.1f, ease::sineIn))));
}
