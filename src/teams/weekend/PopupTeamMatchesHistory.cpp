#include "PopupTeamMatchesHistory.h"

#include <charconv>

#include "game/figure/Api.h"
#include "social/boards/Api.h"
#include "social/profile/Api.h"
#include "teams/screens/TeamFrame.h"
#include "ui/Make.h"

using namespace engine;

namespace {

int goalsOf(const TeamMatchDetail::Side& side) {
  int goals = 0;
  std::from_chars(side.score.data(), side.score.data() + side.score.size(), goals);
  return goals;
}

class TeamMatchesScrollNodeItem : public Node {
 public:
  TeamMatchesScrollNodeItem(const TeamMatchDetail& match, bool realStyles)
      : ground_(add<Sprite>({.height = 33_u}, "popup/team/team-member-bg.png")->box()), realStyles_(realStyles) {
    pos({.04f * ground_.w, 0});
    addText(this, {.at = {-.55f * ground_.w, 0}}, to_string(match.index) + ".", words(ink::white).within(.08f * ground_.w));
    addText(this, {}, "-", words({180, 180, 180}));
    addSide(match.first, match.second, -1);
    addSide(match.second, match.first, 1);
  }

 private:
  static TextStyle words(Color color) { return look(14_u, color, "forcetogrobold"); }

  void addSide(const TeamMatchDetail::Side& side, const TeamMatchDetail::Side& other, float direction) {
    const bool lost = goalsOf(side) < goalsOf(other);
    const Color color = outcomeColor(goalsOf(side), goalsOf(other));
    auto at = [&](float share) { return Vec2{direction * share * ground_.w, 0}; };
    add<Sprite>({.at = at(.4f), .height = ground_.h}, lost ? "popup/team/red-bg.png" : "popup/team/green-bg.png");
    addHeadFigure(this, realStyles_ ? &side.style : nullptr, .8f * ground_.h, at(.4f), direction > 0, side.userId);
    addText(this, {.at = at(.1f), .anchor = direction < 0 ? corner::right : corner::left}, side.name,
            words(color).within(.22f * ground_.w));
    addText(this, {.at = at(.05f)}, side.score, words(ink::white).within(.07f * ground_.w));
    addButton(this, {.at = at(.3f), .width = .4f * ground_.w, .height = ground_.h}, "nothing.png",
              [id = side.userId] { showUserProfile(id); });
  }

  Rect ground_;
  bool realStyles_;
};

}  // namespace

void TeamMatchesScrollNode::addItems(LastTeamMatches firstPage) {
  hideLoading();
  open(std::move(firstPage));
}

Node* TeamMatchesScrollNode::row(Node* in, const TeamMatchDetail& match, bool) {
  return in->add<TeamMatchesScrollNodeItem>(match, realStyles);
}

void PopupTeamMatchesHistory::build() {
  list = addList<TeamMatchesScrollNode>(centredFrame(this, tr("Last Matches")));
  list->showLoading();
}
