#include "PopupTeamMatchesAwaiting.h"

#include "Api.h"
#include "MatchesTeamNode.h"
#include "core/LocalizationManager.h"
#include "teams/service/Api.h"
#include "ui/Counters.h"
#include "ui/Make.h"

using namespace engine;

namespace {

Rect addFramedPicture(PopupBase* popup, const char* file) {
  Node* in = popup->popup->content;
  in->scale(.9f * getSceneScale());
  auto* picture = in->add<Sprite>({.height = 1_h}, file);
  if (picture->box().w > 430_u) picture->fitWidth(430_u);
  const Rect box = picture->box();
  in->add<Sprite>({.at = {0, -3_u}, .width = box.w + 22_u, .height = box.h + 35_u}, "popup/com/bg-cerceve-430x320.png");
  addButton(in, {.at = {box.right() - 5_u, box.top() - 8_u}, .z = 1, .height = 47_u, .name = "close"}, "button/close.png",
            [popup] { popup->close(); });
  return box;
}

}  // namespace

void PopupTeamMatchesAwaiting::build() {
  const bool waits = !TeamManager::getInstance()->teamMatchesRun();
  const Rect ground = addFramedPicture(this, "popup/team/team-matches-awaiting-bg.png");
  addText(content(), {.at = {0, 122_u}}, tr("Team Matches"), look(22_u, ink::gold).within(.75f * ground.w));
  addBoard(waits ? tr("Last Week's Top 5") : tr("This Week's Top 5"));
  addText(content(), {.at = {0, waits ? -100_u : -110_u}}, tr("Team Matches can only be played on weekends"),
          look(15_u, ink::gold).within(.9f * ground.w));
  if (waits) addCountdown(ground.w);
}

void PopupTeamMatchesAwaiting::addBoard(std::string heading) {
  const float width = .85_h;
  auto* board = content()->add<Node>({.at = {0, .3_h}});
  board->add<Sprite>({.anchor = corner::top, .width = width, .height = .56_h}, "popup/team/topfive-bg.png");
  Node* title = addBoardHeading(board, "popup/team/top5-cup.png", std::move(heading), .8f * width);
  title->pos({-title->familyBox().w / 2, title->pos().y});
  for (int i = 0; const TeamMatchLeadersItem& team : topFive_) {
    auto* row = board->add<MatchesTeamNode>(width, team, LeaderLook{.crownAbove = true});
    row->pos(leaderRowPlace(*row, i++));
    row->opensDetails();
  }
}

void PopupTeamMatchesAwaiting::addCountdown(float width) {
  auto* line = content()->add<Node>();
  auto* caption = addText(line, {.anchor = corner::left}, tr("%s :", tr("Remaining Time")), look(15_u).within(.425f * width));
  auto* time = addText(line, {.anchor = corner::left}, "", look(15_u, {0, 193, 255}).within(.425f * width));
  countdown(time, TeamManager::getInstance()->getTeamData().warsRemainingTime, timeIn::twoUnits);
  if (LocalizationManager::getInstance()->arabic) {
    time->anchor(corner::right);  // so that it grows away from the caption
    caption->pos({.02_h, 0});
  } else {
    time->pos({caption->box().w + .02_h, 0});
  }
  line->pos({-line->familyBox().center().x, -.39_h});
}

void PopupTeamMatches::build() {
  addFramedPicture(this,
                   LocalizationManager::getInstance()->turkish ? "popup/team/team-matches-tr.png" : "popup/team/team-matches-eng.png");
}

PopupBase* openTeamMatchesAwaiting(std::vector<TeamMatchLeadersItem> topFive) {
  return openPopup<PopupTeamMatchesAwaiting>(std::move(topFive));
}
