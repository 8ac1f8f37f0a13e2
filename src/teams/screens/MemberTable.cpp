#include "MemberTable.h"

#include "TeamFrame.h"
#include "core/UserSettings.h"
#include "game/figure/Api.h"
#include "social/profile/Api.h"
#include "ui/Make.h"
#include "ui/lists/PagedList.h"
#include "ui/lists/Rows.h"

namespace {

struct NumberedLine {
  int rank;
  MemberLine member;
};

class MemberTableScrollNode : public PagedList<NumberedLine> {
  Node* row(Node* in, const NumberedLine& line, bool) override {
    const MemberLine& member = line.member;
    std::vector<std::string> texts;
    for (const MemberLine::Cell& cell : member.cells) texts.push_back(cell.text);
    BoardRow* made = addBoardRow(in, member.name, std::move(texts), [id = member.userId] { showUserProfile(id); });
    made->setRank(line.rank);
    for (size_t i = 0; i < made->cellLabels.size(); ++i)
      if (member.cells[i].color) recolor(made->cellLabels[i], *member.cells[i].color);
    if (member.userId == UserSettings::getInstance()->getUserID())
      for (Label* label : {made->rankLabel, made->nameLabel}) recolor(label, ink::own);
    addHeadFigure(made, &member.style, made->headHeight, made->headAt);
    return made;
  }
};

class PopupMemberTable : public OnlyPopup<PopupMemberTable> {
 public:
  void setUp(std::string title, std::vector<std::string> headings, std::vector<MemberLine> lines) {
    title_ = std::move(title);
    headings_ = std::move(headings);
    for (MemberLine& line : lines) lines_.push_back({int(lines_.size()) + 1, std::move(line)});
  }

 private:
  void build() override {
    const DialogFrame frame = centredFrame(this, title_);
    frame.strip->picture("popup/taraftar/topBg.png");
    frame.strip->stretch(frame.panel->box().w, .23_h);  // room for the headings
    frame.title->pos({0, frame.panel->box().top() - .075_h});
    addBoardHeadings(content()->add<Node>({.z = frame.title->z()}), headings_);
    addList<MemberTableScrollNode>(frame)->open({lines_});
  }

  std::string title_;
  std::vector<std::string> headings_;
  std::vector<NumberedLine> lines_;
};

}  // namespace

PopupBase* openMemberTable(std::string title, std::vector<std::string> headings, std::vector<MemberLine> lines) {
  return openPopup<PopupMemberTable>(std::move(title), std::move(headings), std::move(lines));
}
