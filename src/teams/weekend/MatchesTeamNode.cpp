#include "MatchesTeamNode.h"

#include "engine/App.h"
#include "teams/service/Api.h"
#include "ui/Make.h"

using namespace engine;

namespace {

constexpr Color winnerGold{253, 228, 127};

const char* leaderGround(int rank, LeaderLook how) {
  if (how.listMode) return "popup/team/team-member-bg.png";
  if (rank == 1) return "popup/team/topfive-winner-bg.png";
  return how.ownTeam ? "popup/team/team-matches-my-item-bg.png" : "popup/team/topfive-item-bg.png";
}

TextStyle leaderText(float size, Color color, float widest) { return look(size, color, "forcetogrobold").within(widest); }

}  // namespace

MatchesTeamNode::MatchesTeamNode(float width, const TeamMatchLeadersItem& team, LeaderLook how) : teamId(team.teamId) {
  const bool winner = team.rank == 1 && !how.listMode;
  background = add<Sprite>({.at = {.032f * width, 0}, .anchor = corner::left, .width = .9f * width, .height = how.listMode ? .1_h : .083_h},
                           leaderGround(team.rank, how));
  const Rect ground = background->box();

  const auto* rank = addText(this, {.at = {.005f * width, 0}}, to_string(team.rank) + ".",
                             leaderText(.4f * ground.h, how.ownTeam ? ink::own : ink::white, .052f * width));
  const float logoX = (how.listMode ? ground.x : rank->box().right()) + .025f * ground.w;
  const auto* logo =
      add<Sprite>({.at = {logoX, 0}, .anchor = corner::left, .height = .9f * ground.h}, TeamManager::getFlagPathByIndex(team.flagIndex));
  const Color othersColor = winner ? winnerGold : ink::gold;
  const Color nameColor = how.ownTeam ? ink::own : othersColor;
  const auto* name = addText(this, {.at = {logo->box().right() + .02f * ground.w, 0}, .anchor = corner::left}, team.name,
                             leaderText(.52f * ground.h, nameColor, (how.listMode ? .25f : .4f) * ground.w));
  if (winner) addCrown(*name, how.crownAbove);

  if (how.listMode) {
    addCount(ground.center().x + .25f * ground.w, "popup/team/won.png", team.win, ink::white, .14f);
    addCount(ground.center().x + .05f * ground.w, "popup/team/lost.png", team.lose, ink::white, .14f);
  }
  addCount(ground.right() - .05f * ground.w, "popup/team/team-point.png", team.point, winner ? winnerGold : ink::white,
           how.listMode ? .14f : .2f);
}

void MatchesTeamNode::addCrown(const Label& name, bool above) {
  const Rect words = name.box();
  auto* crown =
      add<Sprite>({.anchor = above ? corner::bottom : corner::left, .height = .5f * background->box().h}, "popup/team/crown-no-border.png");
  crown->pos(above ? Vec2{words.center().x, .3f * words.h} : Vec2{words.right() + .2f * crown->box().w, 0});
}

void MatchesTeamNode::addCount(float x, const char* icon, int count, Color color, float widest) {
  const Rect ground = background->box();
  const auto* mark = add<Sprite>({.at = {x, 0}, .height = .5f * ground.h}, icon);
  addText(this, {.at = {mark->box().x - .02f * ground.w, 0}, .anchor = corner::right}, count == 0 ? "-" : intFormat(count),
          leaderText(.4f * ground.h, color, widest * ground.w));
}

void MatchesTeamNode::opensDetails() {
  const Rect ground = background->box();
  auto* area = addButton(this, {.at = ground.center(), .width = ground.w, .height = .9f * ground.h}, "nothing.png",
                         [id = teamId] { TeamManager::getInstance()->showTeamInfo(id); });
  area->onPress([this](ButtonImage*) { setCascadeOpacity(this, 150); });
  area->onRelease([this](ButtonImage*) { setCascadeOpacity(this, 255); });
}

Node* addBoardHeading(Node* in, const char* icon, std::string words, float widest) {
  auto* heading = in->add<Node>({.at = {0, -.045_h}});
  const Rect mark = heading->add<Sprite>({.anchor = corner::left, .height = .06_h}, icon)->box();
  addText(heading, {.at = {mark.right() + .01_h, 0}, .anchor = corner::left}, std::move(words), look(.05_h).within(widest));
  return heading;
}

Vec2 leaderRowPlace(const MatchesTeamNode& row, int index) {
  const Rect ground = row.background->box();
  return {-ground.w / 2, -.09_h - ground.h / 2 - float(index) * (.007_h + ground.h)};
}
