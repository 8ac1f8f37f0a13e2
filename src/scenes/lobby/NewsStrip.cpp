#include "NewsStrip.h"

#include "Commands.h"
#include "core/Ask.h"
#include "core/LocalizationManager.h"
#include "engine/Clock.h"
#include "net/ServerSettings.h"
#include "ui/LabelMarqueeNode.h"

namespace {

constexpr size_t longestNews = 1000;
constexpr int newsFreshMinutes = 15;
constexpr const char* arabicNews = "انضم إلى المسابقة الآن واربح مكافآت في الموسم! يمكنك إرسال الشكاوى والاقتراحات الخاصة بك إلى ";

std::string newsText;
double lastNewsMinutes = 0;  // since the epoch, when the text was asked for
engine::Weak<LabelMarqueeNode> newsStrip;

void fetchNews() {
  ask(account, command::newsLine, {}, [askedAt = engine::wholeEpochMinutes()](const Reply& reply) {
    if (!reply.silent) lastNewsMinutes = askedAt;
    if (!reply.whole.isText("news")) return;
    newsText = cut(reply.whole.text("news"), longestNews);
    if (newsStrip) newsStrip->setString(newsText);
  });
}

}  // namespace

void addNewsStrip(Node* in, Place place, float height) {
  auto* strip = in->add<LabelMarqueeNode>(std::move(place))->init({.stripColor = {0, 0, 0}, .height = height});
  if (LocalizationManager::getInstance()->arabic) return strip->setString(arabicNews + serverSettings().supportAddress);
  if (engine::minutesSince(lastNewsMinutes) <= newsFreshMinutes) return strip->setString(newsText);
  newsStrip = strip;
  fetchNews();
}

void forgetNewsLine() {
  newsText.clear();
  lastNewsMinutes = 0;
}
