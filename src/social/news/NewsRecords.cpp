#include "NewsRecords.h"

#include <algorithm>
#include <numeric>

#include "core/Json.h"
#include "core/Words.h"
#include "engine/Files.h"

namespace {

// Limits far beyond any real news board. They only keep a huge reply from stalling the game.
constexpr size_t mostAnnouncements = 100;
constexpr size_t mostAnswers = 20;
constexpr size_t longestText = 4000;
constexpr size_t longestLine = 300;

std::string packagedPicture(std::string path) {
  if (path == "game/forGoldParticle.png") return "page/purchase/goldParticle.png";
  const bool inside = !path.starts_with('/') && path.find("..") == std::string::npos;
  const bool picture = path.ends_with(".png") || path.ends_with(".jpg");
  return inside && picture && !engine::findFile(path).empty() ? path : "";
}

void readPoll(NewsItem& item, const Json& announcement) {
  item.pollQuestion = cut(announcement.text("pollQuestion"), longestLine);
  item.yourChoice = announcement.number("pollAnswers.yourChoice", -1);
  item.pollResult = announcement.number("pollResult", -1);
  const auto answers = announcement.array("pollAnswers.answers");
  const auto results = announcement.array("pollAnswers.results");
  for (size_t i = 0; i < std::min(answers.size(), mostAnswers); ++i) {
    item.answers.push_back(cut(answers[i].text(""), longestLine));
    item.results.push_back(i < results.size() ? std::max(0, results[i].number("")) : 0);
  }
}

}  // namespace

int NewsItem::percentOf(size_t answer) const {
  const int64_t votes = std::accumulate(results.begin(), results.end(), int64_t(0));
  return votes > 0 ? int(int64_t(100) * results[answer] / votes) : 0;
}

std::vector<NewsItem> readNews(const Json& result) {
  std::vector<NewsItem> items;
  for (const Json& announcement : result.array("announcements")) {
    if (items.size() == mostAnnouncements) break;
    if (!announcement.isObject()) continue;
    NewsItem item{.id = announcement.text("id"),
                  .number = announcement.number("id"),
                  .icon = packagedPicture(announcement.text("icon")),
                  .title = cut(announcement.text("title"), longestLine),
                  .text = cut(announcement.text("text"), longestText),
                  .button = cut(announcement.text("button"), longestLine),
                  .time = cut(announcement.text("time"), longestLine),
                  .param1 = announcement.text("param1"),
                  .param3 = announcement.text("param3"),
                  .isPoll = announcement.text("type") == "poll"};
    if (item.isPoll) readPoll(item, announcement);
    items.push_back(std::move(item));
  }
  return items;
}
