// The answers of a poll, one under the other: to choose from while it is open, with their shares afterwards.
#pragma once

#include "NewsRecords.h"
#include "core/Words.h"

// Its origin is the middle of its upper edge.
class NewsPoll : public Node {
 public:
  static float rowStep() { return .1_h; }
  explicit NewsPoll(const NewsItem& item);

  int selectedAnswer = -1;
  Fn onSelected;

 private:
  struct Row {
    Node* node;
    Label* answer;
    Sprite* dot;
  };
  Row addRow(const NewsItem& item, int index);
  void showResult(const Row& row, const NewsItem& item, int index);
  void select(int index);

  std::vector<Row> rows_;
  Sprite* tick_ = nullptr;
};
