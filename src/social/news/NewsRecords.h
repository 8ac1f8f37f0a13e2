// The announcements as the server sends them, and what a poll's numbers mean.
#pragma once

#include <string>
#include <vector>

class Json;

struct NewsItem {
  std::string id{};  // a number, sent back as it came
  int number = 0;
  std::string icon{};  // a packaged picture, or empty
  std::string title{};
  std::string text{};
  std::string button{};
  std::string time{};
  std::string param1{};  // what the button does
  std::string param3{};  // the link it opens

  bool isPoll = false;
  std::string pollQuestion{};
  std::vector<std::string> answers{};
  std::vector<int> results{};  // one for each answer
  int yourChoice = -1;
  int pollResult = -1;  // the answer that has won

  bool takesVotes() const { return isPoll && yourChoice == -1 && pollResult == -1; }
  int percentOf(size_t answer) const;  // rounded down
};

std::vector<NewsItem> readNews(const Json& result);  // the newest first
