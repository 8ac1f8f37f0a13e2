#include <gtest/gtest.h>

#include <numeric>

#include "Play.h"
#include "ui/lists/PagedList.h"
#include "ui/popups/Dialogs.h"

namespace {

// The numbers from 0 to 299, ten a page.
struct NumberList : PagedList<int> {
  static PageOf<int> pageOf(int page, int shifted = 0) {
    std::vector<int> numbers(10);
    std::iota(numbers.begin(), numbers.end(), (page - 1) * 10 - shifted);
    return {numbers, page, 30};
  }
  Node* row(Node* in, const int& number, bool) override {
    in->tag(number);
    return in;
  }
  bool own(const int& number) const override { return number == 147; }
  bool same(const int& a, const int& b) const override { return a == b; }
  void fetch(int page, std::function<void(PageOf<int>)> done) override {
    asked.push_back(page);
    const PageOf<int> got = page == repeated ? pageOf(page + 1) : pageOf(page, page > 20);
    engine::after(alive, .05f, [=, this] { done(failing ? PageOf<int>{.ok = false} : got); });
  }
  std::vector<int> inView() const {  // from the top
    std::map<float, int> rows;
    for (const Node* row : content->children())
      if (const float y = content->pos().y + row->pos().y; std::abs(y) < viewHeight / 2) rows[-y] = row->tag();
    std::vector<int> numbers;
    for (auto [depth, number] : rows) numbers.push_back(number);
    return numbers;
  }
  std::vector<int> asked;
  bool failing = false;
  int repeated = 0;  // a page that gets the numbers of the next one, as if the list had moved up
};

struct PopupNumbers : PopupBase {
  void build() override { (list = addList<NumberList>(listFrame(this, "")))->open(NumberList::pageOf(15)); }
  NumberList* list = nullptr;
};

}  // namespace

TEST(PagedList, ScrollsToBothEndsWithoutAGapOrARowTwice) {
  Play t;
  NumberList& list = *openPopup<PopupNumbers>()->list;
  EXPECT_EQ(std::ranges::count(list.inView(), 147), 1);
  for (const auto& [speed, last] : {std::pair(2000.f, 298), std::pair(-2000.f, 0)}) {
    for (int i = 0; i < 600; ++i) {
      list.velocity = speed;
      t.step();
      const std::vector<int> seen = list.inView();
      ASSERT_GE(seen.size(), 4u);
      ASSERT_EQ(seen.back() - seen.front() + 1, int(seen.size()));
      ASSERT_LT(list.content->children().size(), 26u);
    }
    EXPECT_EQ(std::ranges::count(list.inView(), last), 1);
  }
  EXPECT_EQ(list.asked.size(), 29u);
}

TEST(PagedList, APageAboveThatIsKnownAlreadyIsNotTheFirst) {
  Play t;
  NumberList& list = *openPopup<PopupNumbers>()->list;
  list.repeated = 14;
  ASSERT_TRUE(t.until([&] {
    list.velocity = -2000;
    return std::ranges::count(list.inView(), 0) == 1;
  }));
}

TEST(PagedList, AsksAgainAfterAPauseAndForgetsPagesOfAnEarlierFilling) {
  Play t;
  NumberList& list = *openPopup<PopupNumbers>()->list;
  list.failing = true;
  t.step(40);
  EXPECT_EQ(list.asked.size(), 1u);
  list.failing = false;
  ASSERT_TRUE(t.until([&] { return list.asked.size() == 2; }));
  list.open({{1, 2, 3}});
  t.step(30);
  EXPECT_EQ(list.records().size(), 3u);
}
