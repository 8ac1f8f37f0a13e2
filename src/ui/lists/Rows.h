// Rows that several screens share: a line of a table of players, a search bar, and a value between two arrows.
#pragma once

#include "core/Words.h"

class ButtonImage;
class GenericTextField;

// Rank, a place for a head, a name, and up to four numbers; 33 units high.
class BoardRow : public Node {
 public:
  BoardRow(std::string name, std::vector<std::string> cells, Fn tap);
  void setRank(int rank);
  void highlight();  // for the player's own row, or one that was searched for

  Label* rankLabel = nullptr;
  Label* nameLabel = nullptr;
  std::vector<Label*> cellLabels;
  std::vector<Sprite*> cellPlates;
  Vec2 headAt{};  // for `addHeadFigure(row, style, row->headHeight, row->headAt)`
  float headHeight = 33_u;
};
BoardRow* addBoardRow(Node* in, std::string name, std::vector<std::string> cells, Fn tap);
// Over the cells.
std::vector<Label*> addBoardHeadings(Node* in, const std::vector<std::string>& titles, float y = 77_u, float size = 10_u);

// Searches for texts of at least three bytes. After `answered`, its lens is a cross that clears the field, until the text changes.
// 20 units high.
class SearchBar : public Node {
 public:
  SearchBar(std::string hint, std::function<void(std::string)> search, Fn cancel);
  void answered();

  Sprite* bar = nullptr;
  GenericTextField* field = nullptr;  // takes 16 bytes
  ButtonImage* button = nullptr;

 private:
  void tapped();
  void setSearched(std::string text);

  std::function<void(std::string)> search_;
  Fn cancel_;
  std::string asked_;
  std::string searched_;
};
SearchBar* addSearchBar(Node* in, Vec2 at, std::string hint, std::function<void(std::string)> search, Fn cancel = {});

struct OptionLook {
  float textSize = 13_u;
  float titleRight = -62_u;
  float titleWidth = 112_u;
  float valueX = 64_u;
  Vec2 box{160_u, 24_u};    // 0 high: no picture behind the value
  float arrowReach = 94_u;  // from the value
  float arrowHeight = 22_u;
  bool ring = true;  // the first value follows the last
  bool readOnly = false;
};

class OptionRow : public Node {
 public:
  OptionRow(std::string title, std::vector<std::string> values, int now, std::function<void(int i)> change, const OptionLook& shape);
  void select(int i);  // without `change`
  int selected() const { return selected_; }

  Label* titleLabel = nullptr;
  Label* valueLabel = nullptr;
  Sprite* valueBox = nullptr;
  ButtonImage* down = nullptr;  // both arrows are null if the row is read-only
  ButtonImage* up = nullptr;

 private:
  void move(int by);

  std::vector<std::string> values_;
  std::function<void(int)> change_;
  int selected_ = 0;
  bool ring_;
};
// `change` runs at every tap on an arrow, also where the value stays.
OptionRow* addOptionRow(Node* in, std::string title, std::vector<std::string> values, int now, std::function<void(int i)> change,
                        const OptionLook& shape = {});
