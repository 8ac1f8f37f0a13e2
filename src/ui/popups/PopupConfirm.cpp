#include "PopupConfirm.h"

#include <algorithm>

#include "ui/Make.h"
#include "ui/Price.h"

using namespace engine;

PopupConfirm* PopupConfirm::setUp() {
  title.clear();
  message.clear();
  popup->onDestroy([this](Popup*) { answerNo(); });
  return this;
}

void PopupConfirm::setCountryTitle(std::string text) {
  title = std::move(text);
  systemFontTitle = true;
}

void PopupConfirm::build() {
  answered_ = false;
  const char* panel = diamondPrice > 0 ? "popup/com/bg-blue-narrow.png" : "popup/com/bg-400x219.png";
  if (teamStyle) panel = "popup/com/bg-team.png";
  auto* background = content()->add<Sprite>({.z = -1, .height = 219_u}, panel);
  const float width = background->box().w;

  Color titleColor = teamStyle ? ink::gold : ink::peach;
  if (diamondTitle) titleColor = ink::diamond;
  TextStyle titleStyle = look(20_u, titleColor, systemFontTitle ? "" : "grobold.ttf").within(.9f * width);
  if (systemFontTitle) titleStyle = titleStyle.shaded(titleStyle.shadowColor, {.0025_h, -.0025_h});
  auto* titleLabel = addText(content(), {.at = {0, 70_u}}, title, titleStyle);
  if (goldTitle || diamondTitle) {
    titleLabel->pos({-15_u, titleLabel->pos().y});
    const Vec2 beside{titleLabel->box().w / 2 + 3_u, titleLabel->pos().y};
    content()->add<Sprite>({.at = beside, .height = 19.8_u}, diamondTitle ? "page/store/diamond.png" : "page/purchase/goldParticle.png");
  }
  addMessage(content(), {.at = {0, 20_u}}, message, .05_h, {350_u, 52_u});

  addYes();
  addButton(content(), {.at = {100_u, -50_u}, .height = 50_u}, "button/orange-150x50.png", tr("No"), [this] {
    answerNo();
    close();
  });
  content()->scale(getSceneScale());
}

void PopupConfirm::answerNo() {
  if (!std::exchange(answered_, true)) fire(no_, this);
}

// After `openAndForget` the popup is destroyed next, and answers then.
void PopupConfirm::closed() {
  if (!forgotten) answerNo();
}

void PopupConfirm::addYes() {
  const int price = diamondPrice >= 0 ? diamondPrice : goldPrice;
  std::string words = price < 0 ? tr("Yes") : intFormat(price);
  if (diamondPrice >= 0 && teamStyle) words = withPrice(tr("Create"), words);
  auto* yes = addButton(content(), {.at = {-100_u, -50_u}, .height = 50_u, .name = "Yes"}, "button/green-150x50.png", words, [this] {
    answered_ = true;
    fire(yes_, this);
    close();
  });
  const float room = yes->size().x, wide = yes->label->box().w;
  yes->label->maxWidth(.62f * room);
  if (price < 0) return;

  auto* icon = yes->holder->add<Sprite>({.height = 16_u}, diamondPrice >= 0 ? "page/store/diamond.png" : "page/purchase/goldParticle2.png");
  icon->pos({yes->label->box().w / 2 + .04_h - icon->box().w / 2, yes->label->pos().y});
  if (wide > .62f * room) icon->scale(icon->scale() * (.5f * room / wide));
  yes->setLabelOffset({-icon->box().w / 2, 3_u});
  yes->image->run(forever(sequence(tintTo({175, 175, 175}, .5f), tintTo({}, .5f))));
}
