#include "NewsPoll.h"

#include "ui/Make.h"
#include "ui/lists/Rows.h"

using namespace engine;

namespace {

namespace pollInk {
constexpr Color black{0, 0, 0};
constexpr Color blue{71, 120, 179};
constexpr Color green{127, 166, 39};
constexpr Color red{153, 49, 31};
constexpr Color grey{100, 100, 100};
}  // namespace pollInk

float pollWidth() { return 1.15_h; }

struct AnswerLook {
  Color words;
  Color dot;
  Color bar;
  const char* tick = nullptr;
};

AnswerLook lookOfAnswer(const NewsItem& item, int index) {
  using namespace pollInk;
  const bool chosen = index == item.yourChoice;
  if (item.pollResult == -1) return chosen ? AnswerLook{blue, blue, blue, "popup/news/tick2.png"} : AnswerLook{black, grey, green};
  if (index == item.pollResult) return {green, chosen ? green : grey, green, "popup/news/tick1.png"};
  return chosen ? AnswerLook{red, red, red} : AnswerLook{black, grey, grey};
}

}  // namespace

NewsPoll::NewsPoll(const NewsItem& item) {
  for (int i = 0; i < int(item.answers.size()); ++i) {
    rows_.push_back(addRow(item, i));
    if (!item.takesVotes()) showResult(rows_.back(), item, i);
  }
  tick_ = add<Sprite>({.height = .09_h, .hidden = true}, "popup/news/tick2.png");
}

NewsPoll::Row NewsPoll::addRow(const NewsItem& item, int index) {
  const float w = pollWidth();
  auto* row = addButton(this, {.at = {0, -(float(index) + .5f) * rowStep()}, .width = w, .height = .08_h}, "empty.png",
                        [this, index] { select(index); });
  row->image->tint({225, 225, 225});
  row->noPressScale = true;
  if (!item.takesVotes()) row->disable();
  auto* answer = addText(row, {.at = {-.4f * w, 0}, .anchor = corner::left}, item.answers[size_t(index)],
                         look(.05_h, pollInk::black).plain().within(.87f * w));
  auto* dot = row->add<Sprite>({.at = {-.46f * w, 0}, .height = .05_h}, "empty.png");
  dot->tint(pollInk::grey);
  return {row, answer, dot};
}

void NewsPoll::showResult(const Row& row, const NewsItem& item, int index) {
  const float w = pollWidth();
  const AnswerLook colors = lookOfAnswer(item, index);
  const int percent = item.percentOf(size_t(index));
  row.dot->tint(colors.dot);
  if (colors.tick) row.node->add<Sprite>({.at = row.dot->pos(), .height = .09_h}, colors.tick);

  const float barWidth = (.27f + .004f * float(percent)) * w;
  const float barLeft = .5f * w - barWidth;
  row.node->add<Sprite>({.at = {barLeft, 0}, .anchor = corner::left, .width = barWidth, .height = .08_h}, "empty.png")->tint(colors.bar);
  TextStyle words = look(.05_h, colors.words).plain().boxed({barLeft - row.answer->pos().x - .02f * w, .08_h}, Align::Start);
  words.shrink = true;  // beside the long bar of a clear winner, several lines of text shrink less than a single one
  row.answer->style(words);
  const TextStyle figures = look(.045_h).plain().within(.12_h);
  addText(row.node, {.at = {.48f * w, 0}, .anchor = corner::right}, "%" + to_string(percent), figures)->opacity(190);
  const Rect count =
      addText(row.node, {.at = {barLeft + .02f * w, 0}, .anchor = corner::left}, to_string(item.results[size_t(index)]), figures)->box();
  row.node->add<Sprite>({.at = {count.right() + .024_h, 0}, .height = .038_h}, "popup/news/icon.png")->opacity(150);
}

void NewsPoll::select(int index) {
  selectedAnswer = index;
  for (int i = 0; i < int(rows_.size()); ++i) {
    recolor(rows_[size_t(i)].answer, i == index ? pollInk::blue : pollInk::black);
    rows_[size_t(i)].dot->tint(i == index ? pollInk::blue : pollInk::grey);
  }
  const Row& chosen = rows_[size_t(index)];
  tick_->pos(chosen.node->pos() + chosen.dot->pos());
  tick_->visible(true);
  fire(onSelected);
}
