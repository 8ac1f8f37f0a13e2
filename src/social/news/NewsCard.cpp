#include "NewsCard.h"

#include "NewsPoll.h"
#include "ui/Make.h"

using namespace engine;

namespace {
float cardWidth() { return 1.2_h; }
float textWidth() { return .95f * cardWidth(); }
}  // namespace

NewsCard::NewsCard(const NewsItem& item, bool isNew) {
  auto* top = add<Sprite>({.anchor = corner::top, .width = cardWidth()}, item.isPoll ? "popup/news/top2.png" : "popup/news/top.png");
  const float cap = top->box().h;
  addHeading(item, -cap / 2);
  depth_ = cap + .02_h;
  if (!item.pollQuestion.empty())
    addParagraph(item.pollQuestion, look(.05_h, {30, 30, 30}, "sourcesans.ttf").boxed({textWidth(), 0}, Align::Center, Align::Start));
  if (!item.text.empty())
    addParagraph(item.text, look(.04_h, {80, 80, 80}, "sourcesans.ttf").boxed({textWidth(), 0}, Align::Start, Align::Start));
  if (item.isPoll)
    addPoll(item);
  else if (!item.button.empty())
    addActionButton(item.button, [this] { fire(onAction); });
  depth_ = std::max(depth_ + .01_h, 2 * cap);

  auto* middle = add<Sprite>({.at = {0, 1 - cap}, .z = -2, .anchor = corner::top, .width = cardWidth(), .height = depth_ - 2 * cap + 2},
                             "popup/news/middle.png");  // reaches a pixel under top and bottom, so that no seam shows
  auto* bottom = add<Sprite>({.at = {0, -depth_}, .z = -1, .anchor = corner::bottom, .width = cardWidth()}, "popup/news/bottom.png");
  if (isNew)
    for (Sprite* piece : {top, middle, bottom}) piece->tint({255, 255, 150});
}

void NewsCard::addHeading(const NewsItem& item, float y) {
  float left = -textWidth() / 2;
  float right = textWidth() / 2;
  if (!item.icon.empty()) {
    auto* icon = add<Sprite>({.at = {left, y}, .anchor = corner::left, .height = .058_h}, item.icon);
    if (icon->box().w > .2_h) icon->fitWidth(.2_h);
    left = icon->box().right() + .02_h;
  }
  if (!item.isPoll) {
    auto* date = addText(this, {.at = {right, y}, .anchor = corner::right}, item.time,
                         look(.035_h, {0, 0, 0, 130}, "coolvetica.ttf").plain().within(.3_h));
    right = date->box().x - .02_h;
  }
  const TextStyle style = item.isPoll ? look(.05_h).shaded({0, 0, 0, 80}) : look(.05_h, {51, 43, 38}).plain();
  addText(this, {.at = {left, y}, .anchor = corner::left}, item.title, style.within(right - left));
}

void NewsCard::addParagraph(const std::string& text, TextStyle style) {
  depth_ += addText(this, {.at = {0, -depth_}, .anchor = corner::top}, text, style.plain())->box().h + .02_h;
}

void NewsCard::addPoll(const NewsItem& item) {
  auto* poll = add<NewsPoll>({.at = {0, -depth_}}, item);
  depth_ += float(item.answers.size()) * NewsPoll::rowStep() + .015_h;
  if (!item.takesVotes()) return;
  auto* vote = addActionButton(tr("Vote"), [this, poll] { fire(onVote, poll->selectedAnswer); });
  vote->setOpacity(100);
  vote->onPressFilter([poll](ButtonImage*) { return poll->selectedAnswer != -1; });
  poll->onSelected = [vote] { vote->setOpacity(255); };
}

ButtonImageWithText* NewsCard::addActionButton(std::string words, Fn tap) {
  auto* button = addButton(this, {.at = {0, -depth_ - .05_h}, .height = .1_h}, "popup/news/button.png", std::move(words), std::move(tap));
  button->label->style(look(.04_h, {109, 24, 22}).within(.84f * button->size().x));
  button->setLabelShadowColor({255, 183, 87, 112});
  depth_ += .11_h;
  return button;
}
