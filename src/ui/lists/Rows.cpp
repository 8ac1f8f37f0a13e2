#include "Rows.h"

#include <algorithm>

#include "ui/ButtonImage.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/fields/GenericTextField.h"

namespace {
constexpr size_t mostBoardCells = 4;
float boardCellX(size_t i) { return 50_u + 47_u * float(i); }
float boardTextX(size_t i, size_t count) { return boardCellX(i) - (i + 1 == count ? 3_u : 0); }  // clear of the last plate's round end
}  // namespace

BoardRow::BoardRow(std::string name, std::vector<std::string> cells, Fn tap) {
  const size_t count = std::min(cells.size(), mostBoardCells);
  for (size_t i = 0; i < count; ++i) {
    const bool last = i + 1 == count;
    cellPlates.push_back(
        add<Sprite>({.at = {boardCellX(i), 0}, .height = 33_u}, last ? "popup/taraftar/rightBg.png" : "popup/taraftar/middleBg.png"));
    const float room = cellPlates.back()->box().w * (last ? .7f : .8f);
    cellLabels.push_back(addText(this, {.at = {boardTextX(i, count), 0}, .z = 1}, std::move(cells[i]),
                                 look(14_u, {255, 231, 149}, "forcetogrobold").within(room)));
  }
  const float right = count > 0 ? cellPlates[0]->box().right() - 47_u : 25_u;
  const Rect plate = add<Sprite>({.at = {right, 0}, .anchor = engine::corner::right, .height = 33_u}, "popup/taraftar/leftBg.png")->box();
  headAt =
      add<Sprite>({.at = {plate.x, 0}, .anchor = engine::corner::left, .height = 33_u}, "popup/friendsNew/avatar-bg.png")->box().center();
  rankLabel =
      addText(this, {.at = {right - 1.1f * plate.w, 0}, .z = 1}, "", look(14_u, ink::white, "forcetogrobold").within(.17f * plate.w));
  nameLabel = addText(this, {.at = {plate.x + 40_u, 0}, .z = 1, .anchor = engine::corner::left}, std::move(name),
                      look(14_u, ink::gold, "forcetogrobold").within(.7f * plate.w));
  if (tap) addButton(this, {.at = plate.center(), .width = plate.w, .height = plate.h}, "nothing.png", std::move(tap));
}

void BoardRow::setRank(int rank) { rankLabel->text(intFormat(rank) + "."); }

void BoardRow::highlight() {
  recolor(rankLabel, ink::own);
  recolor(nameLabel, ink::own);
  for (Label* label : cellLabels) recolor(label, ink::own);
}

BoardRow* addBoardRow(Node* in, std::string name, std::vector<std::string> cells, Fn tap) {
  return in->add<BoardRow>(std::move(name), std::move(cells), std::move(tap));
}

std::vector<Label*> addBoardHeadings(Node* in, const std::vector<std::string>& titles, float y, float size) {
  const float room = 40_u;
  float widest = room;
  TextStyle style = look(size, {255, 205, 80});
  style.h = engine::Align::Center;
  std::vector<Label*> headings;
  for (size_t i = 0; i < titles.size(); ++i) {
    headings.push_back(addText(in, {.at = {boardTextX(i, titles.size()), y}}, stringReplace(titles[i], " ", "\n"), style));
    widest = std::max(widest, headings.back()->size().x);
  }
  for (Label* heading : headings) heading->fontSize(size * room / widest);  // all in one size
  return headings;
}

SearchBar::SearchBar(std::string hint, std::function<void(std::string)> search, Fn cancel)
    : search_(std::move(search)), cancel_(std::move(cancel)) {
  bar = add<Sprite>({.height = 20_u}, "popup/team/searchBar.png");
  const Rect box = bar->box();
  auto* label = addText(this, {.at = {-.45f * box.w, 0}, .anchor = engine::corner::left}, std::move(hint),
                        look(.6f * box.h, {0, 0, 0, 150}).plain().within(.76f * box.w));
  field = add<GenericTextField>()->init(label, {box.x, box.y - box.h / 4, .75f * box.w, 1.5f * box.h});
  field->maxLength = 16;
  field->onTyped([this] {
    if (field->getText() != searched_) setSearched("");
  });
  field->input->onReturn = [this] {
    field->input->detachWithIME();
    if (searched_.empty()) tapped();
  };
  button = addButton(this, {.at = {.42f * box.w, 0}, .height = .9f * box.h, .name = "search"}, "popup/team/searchButton.png",
                     [this] { tapped(); });
  button->extraHitNode = button->add<Sprite>({.width = 1.6f * box.h, .height = 1.6f * box.h}, "nothing.png");  // large enough for a finger
}

void SearchBar::tapped() {
  constexpr size_t shortest = 3;
  const std::string text = field->getText();
  const bool emptied = text.empty() && !asked_.empty() && cancel_;  // while the results still show
  if (!searched_.empty() || emptied) {
    asked_.clear();
    field->clear();
    engine::fire(cancel_);
  } else if (text.size() < shortest) {
    fx::refuse(field->label);
  } else {
    asked_ = text;
    engine::fire(search_, text);
  }
}

void SearchBar::answered() {
  if (field->getText() == asked_) setSearched(asked_);
}

void SearchBar::setSearched(std::string text) {
  if (text.empty() != searched_.empty()) {
    button->changeTexture(text.empty() ? "popup/team/searchButton.png" : "popup/team/searchCancel.png");
    button->fitH(.9f * bar->box().h);
  }
  searched_ = std::move(text);
}

SearchBar* addSearchBar(Node* in, Vec2 at, std::string hint, std::function<void(std::string)> search, Fn cancel) {
  return in->add<SearchBar>({.at = at}, std::move(hint), std::move(search), std::move(cancel));
}

OptionRow::OptionRow(std::string title, std::vector<std::string> values, int now, std::function<void(int)> change, const OptionLook& shape)
    : values_(std::move(values)), change_(std::move(change)), ring_(shape.ring) {
  titleLabel = addText(this, {.at = {shape.titleRight, 1.5_u}, .anchor = engine::corner::right}, std::move(title),
                       look(shape.textSize).within(shape.titleWidth));
  if (shape.box.y > 0)
    valueBox = add<Sprite>({.at = {shape.valueX, 0}, .width = shape.box.x, .height = shape.box.y}, "popup/creategame/bg-value.png");
  valueLabel = addText(this, {.at = {shape.valueX, 0}}, "", look(shape.textSize).within(.9f * shape.box.x));
  select(now);
  if (shape.readOnly) return;
  auto arrow = [&](int by, const char* name) {
    return addButton(this, {.at = {shape.valueX + float(by) * shape.arrowReach, 0}, .height = shape.arrowHeight, .name = name},
                     "popup/creategame/arrow.png", [this, by] { move(by); });
  };
  down = arrow(-1, "down");
  down->image->flip(true);
  up = arrow(1, "up");
}

void OptionRow::select(int i) {
  if (values_.empty()) return;
  selected_ = std::clamp(i, 0, int(values_.size()) - 1);
  valueLabel->text(values_[size_t(selected_)]);
}

void OptionRow::move(int by) {
  const int count = std::max(1, int(values_.size()));
  select(ring_ ? (selected_ + by + count) % count : selected_ + by);
  engine::fire(change_, selected_);
}

OptionRow* addOptionRow(Node* in, std::string title, std::vector<std::string> values, int now, std::function<void(int)> change,
                        const OptionLook& shape) {
  return in->add<OptionRow>(std::move(title), std::move(values), now, std::move(change), shape);
}
