// The news board: the announcements as cards in a window that scrolls.
#include "Api.h"
#include "Commands.h"
#include "NewsActions.h"
#include "NewsCard.h"
#include "core/Ask.h"
#include "engine/App.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"
#include "ui/lists/CustomScrollNode.h"
#include "ui/popups/PopupBase.h"

namespace {

class PopupNews : public OnlyPopup<PopupNews> {
 public:
  void setUp(std::vector<NewsItem> news, int unseen) {
    items = std::move(news);
    newCount = unseen;
  }

 private:
  void build() override {
    content()->scale(.9f * getSceneScale());
    const Rect window = content()->add<Sprite>({.at = {0, 1_u}, .width = 412_u, .height = 298_u}, "popup/news/bg.png")->box();
    if (items.empty())
      addText(content(), {}, tr("No news available"), look(.05_h, {51, 43, 38, 150}).plain());
    else
      addCards(window);
    const Rect frame = content()->add<Sprite>({.height = 1_h}, "popup/com/bg-cerceve-430x320.png")->box();
    addButton(content(), {.at = {frame.right() - 10_u, frame.top() - 12_u}, .height = 47_u / getSceneScale(), .name = "close"},
              "popup/news/redCloseButton.png", [this] { close(); });
  }

  void addCards(Rect window) {
    list_ = content()->add<CustomScrollNode>({.at = window.center()})->init(clipShape(window.w, window.h), -.03_h, .03_h);
    titleLabel = addText(list_->addRow(.12_h), {}, tr("News"), look(20_u, {210, 70, 16}).shaded({255, 255, 255, 80}));
    for (int i = 0; const NewsItem& item : items) {
      auto card = engine::make<NewsCard>(item, i++ < newCount);
      card->onAction = [this, &item] { followNews(item, alive); };
      card->onVote = [this, &item](int answer) { vote(item.id, answer); };
      const float height = card->height() + .025_h;
      list_->addRow(height)->add(card, {.at = {0, height / 2}});
    }
  }

  // The heading stays where it is while the list is pulled down.
  void step(float) override {
    if (list_) titleLabel->pos({0, std::max(0.f, list_->minY - list_->content->pos().y)});
  }

  void vote(std::string id, int answer) {
    close();
    ask(engine::page()->alive, command::announcements, {{"id", id}, {"voteId", answer}},
        [](const Reply&) { openNews(); },  // it shows the poll as the server has it now
        {.overlay = true, .once = true});
  }

  std::vector<NewsItem> items;
  int newCount = 0;
  CustomScrollNode* list_ = nullptr;
  Label* titleLabel = nullptr;
};

}  // namespace

void openNews(int newCount) {
  ask(engine::page()->alive, command::announcements, {},
      [newCount](const Reply& reply) {
        if (!reply.ok || !reply.result.has("announcements")) return;
        std::vector<NewsItem> items = readNews(reply.result);
        if (!items.empty()) lastReadAnnouncement() = items.front().number;
        openPopup<PopupNews>(std::move(items), newCount);
      },
      {.overlay = true});
}
