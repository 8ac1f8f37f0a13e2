// The daily report and the report of the team matches: a small table of the first three members.
#include <algorithm>
#include <array>

#include "CardParts.h"
#include "MessageNodeBase.h"
#include "teams/chat/MessageItem.h"

using namespace engine;

namespace {

class ReportNode : public MessageNodeBase {
 public:
  ButtonImage* firstButton() const override { return detailsButton_; }

 protected:
  struct Look {
    const char* icon;
    std::string title;
    Color titleColor;
    const char* table;
    const char* rule;
    std::array<std::string, 5> columns;
    Color columnColor;
    std::array<Color, 4> valueColors;
    Bubble bubble;
    Color hintColor;
  };
  struct Row {
    std::string name;
    std::array<std::string, 4> values;
  };

  void createBody(const Look& report, const std::vector<Row>& rows, const MessageDetail& detail) {
    constexpr size_t shownRows = 3;
    const Rect title = addCardHeading(card, report.icon, report.title, report.titleColor)->box();
    auto* ground = card->add<Sprite>({.at = {title.x, title.y - .03_h}, .anchor = corner::topLeft, .height = .17_h}, report.table);
    ground->opacity(100);
    table_ = ground->box();
    for (int column = 0; column < 5; ++column)
      addCell(column, 0, report.columns[column], look(.03_h, report.columnColor, "sourcesans.ttf"));
    for (size_t i = 0; i < std::min(rows.size(), shownRows); ++i) createUserRow(report, rows[i], int(i) + 1);

    maxWidth = table_.right() + .035_h;
    maxHeight = .058_h - table_.y;
    addMessageAge(card, {table_.right(), title.y}, detail);
    createBackgroundWithParts(report.bubble);
    if (rows.size() > shownRows) {
      addText(card, {.at = {table_.right(), .03_h - maxHeight}, .anchor = corner::right}, tr("Tap to see details"),
              look(.03_h * getSceneScale(), report.hintColor).plain());
      detailsButton_ = addTapArea(card, {.075f * maxWidth, -.975f * maxHeight, .9f * maxWidth, .75f * maxHeight});
    }
    enlarge(1.2f);
  }

 private:
  float middleOf(int line) const { return table_.top() - (float(line) + .5f) * .042_h; }

  void addCell(int column, int line, std::string text, const TextStyle& style) {
    const Vec2 at{table_.x + (float(column) + .5f) * table_.w / 5, middleOf(line)};
    addText(card, {.at = at}, std::move(text), style.plain().within(table_.w / 5.5f));
  }

  void createUserRow(const Look& report, const Row& row, int rank) {
    card->add<Sprite>({.at = {table_.center().x, middleOf(rank) + .021_h}, .width = .9f * table_.w}, report.rule);
    addText(card, {.at = {table_.x - .02_h, middleOf(rank)}}, sformat("%i.", rank), look(.03_h, ink::white, "forcetogrobold").plain());
    addCell(0, rank, row.name, look(.03_h, ink::gold));
    for (int i = 0; i < 4; ++i) addCell(i + 1, rank, row.values[i], look(.03_h, report.valueColors[i], "forcetogrobold"));
  }

  Rect table_{};
  ButtonImage* detailsButton_ = nullptr;
};

class EndOfDayItemNode : public ReportNode {
 public:
  EndOfDayItemNode(const EndOfDayStruct& report, const MessageDetail& detail) {
    std::vector<Row> rows;
    for (const UserDayInfo& user : report.users) {
      const std::string fans = (user.gainedSupporterCount > 0 ? "+" : "") + intFormat(user.gainedSupporterCount);
      rows.push_back({user.userName, {intFormat(user.matchCount), intFormat(user.winCount), intFormat(user.loseCount), fans}});
    }
    constexpr Color pale{109, 182, 249, 200};
    createBody({.icon = "popup/team/announcement-icon.png",
                .title = tr("Daily Report"),
                .titleColor = ink::cardBlue,
                .table = "popup/team/end-of-day-bg.png",
                .rule = "popup/team/end-of-day-line.png",
                .columns = {tr("Player"), tr("Matches"), tr("Wins"), tr("Loses"), tr("Fans")},
                .columnColor = pale,
                .valueColors = {pale, pale, pale, ink::cardText},
                .bubble = Bubble::blue,
                .hintColor = {109, 182, 249, 150}},
               rows, detail);
  }
};

class TeamMatchReportItemNode : public ReportNode {
 public:
  TeamMatchReportItemNode(const TeamMatchReportBody& report, const MessageDetail& detail) {
    std::vector<Row> rows;
    for (const TeamMatchReportUserInfo& user : report.users)
      rows.push_back(
          {user.userName,
           {intFormat(user.winCount), intFormat(user.loseCount), intFormat(user.gainedPointCount), intFormat(user.gainedGoldCount)}});
    createBody({.icon = "popup/team/team-report-icon.png",
                .title = tr("Team Match Report"),
                .titleColor = ink::white,
                .table = "popup/team/team-match-report-bg.png",
                .rule = "popup/team/team-match-report-line.png",
                .columns = {tr("Player"), tr("Wins"), tr("Loses"), tr("Points"), tr("Gold")},
                .columnColor = {150, 150, 150},
                .valueColors = {ink::white, ink::white, Color{87, 179, 255}, ink::gold},
                .bubble = Bubble::grey,
                .hintColor = {171, 171, 171}},
               rows, detail);
  }
};

}  // namespace

MessageNodeBase* addCard(Node* in, const EndOfDayStruct& body, const MessageDetail& detail, float) {
  return in->add<EndOfDayItemNode>(body, detail);
}

MessageNodeBase* addCard(Node* in, const TeamMatchReportBody& body, const MessageDetail& detail, float) {
  return in->add<TeamMatchReportItemNode>(body, detail);
}
