// One announcement on the news board: title, text, and a button or a poll.
#pragma once

#include "NewsRecords.h"
#include "core/Words.h"

class ButtonImageWithText;

// Its origin is the middle of its upper edge. It is laid out downwards.
class NewsCard : public Node {
 public:
  NewsCard(const NewsItem& item, bool isNew);
  float height() const { return depth_; }

  Fn onAction;
  std::function<void(int answer)> onVote;

 private:
  void addHeading(const NewsItem& item, float y);
  void addParagraph(const std::string& text, TextStyle style);
  void addPoll(const NewsItem& item);
  ButtonImageWithText* addActionButton(std::string words, Fn tap);

  float depth_ = 0;
};
