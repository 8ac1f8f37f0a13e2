#include "WeekendPanels.h"

#include "MatchesTeamNode.h"
#include "TeamMatchRewardNode.h"
#include "ui/Make.h"

using namespace engine;

namespace {

void springOut(Node* row, Vec2 to, int index) {
  row->pos({0, to.y});
  row->scale(0);
  row->run(sequence(delay(.1f + .1f * float(index)), eased(ease::backOut, together(moveTo(to, .2f), scaleTo(1, .2f)))));
}

}  // namespace

WeekendPanels::WeekendPanels(const TeamMatchesPageData& page, const Taps& taps) {
  const float height = .56_h;
  const float bottom = .3_h - height;
  const float rewardsWidth = 197_u;
  float leadersWidth = 1_w - 3 * .02_h - rewardsWidth;
  if (leadersWidth > 1.5f * rewardsWidth) leadersWidth = .5_w;
  const float gap = (1_w - rewardsWidth - leadersWidth) / 3;
  const Rect leaders{gap - .5_w, bottom, leadersWidth, height};
  const Rect rewards{.5_w - gap - rewardsWidth, bottom, rewardsWidth, height};
  const Rect ownRank{leaders.x, bottom - .02_h - 45_u, leadersWidth, 45_u};

  addLeaders(leaders, page);
  addRewards(rewards, page);
  addOwnRank(ownRank, page.myRankDetail);
  addPlayButton({rewards.center().x, ownRank.center().y}, page, taps.play);
  addTapArea(leaders, "leaders", taps.leaders);
  addTapArea(rewards, "rewards", taps.rewards);
  addTapArea(ownRank, "ownRank", taps.ownRank);
}

// The origin of the returned node is the middle of the panel's upper edge.
Node* WeekendPanels::addPanel(Rect place, const char* picture, const char* icon, std::string heading) {
  auto* panel = add<Node>({.at = {place.center().x, place.top()}});
  panel->add<Sprite>({.anchor = corner::top, .width = place.w, .height = place.h}, picture);
  Node* title = addBoardHeading(panel, icon, std::move(heading), place.w - .16_h);
  title->pos({-place.w / 2 + .04_h, title->pos().y});
  return panel;
}

void WeekendPanels::addLeaders(Rect place, const TeamMatchesPageData& page) {
  Node* panel = addPanel(place, "popup/team/topfive-bg.png", "popup/team/top5-cup.png", tr("Leaderboard"));
  for (int i = 0; const TeamMatchLeadersItem& team : page.topTeams) {
    auto* row = panel->add<MatchesTeamNode>(place.w, team, LeaderLook{});
    springOut(row, leaderRowPlace(*row, i), i);
    ++i;
  }
}

void WeekendPanels::addRewards(Rect place, const TeamMatchesPageData& page) {
  Node* panel = addPanel(place, "popup/team/team-match-reward-bg.png", "popup/team/header-diamond.png", tr("Rewards"));
  const RewardItem* reached = reachedTier(page);
  for (int i = 0; const RewardItem& tier : page.rewards) {
    auto* row = panel->add<TeamMatchRewardNode>(place.w, tier, &tier == reached);
    springOut(row, {-place.w / 2, -.09_h - row->rowHeight * (float(i) + .5f)}, i);
    ++i;
  }
}

void WeekendPanels::addOwnRank(Rect place, const TeamMatchLeadersItem& team) {
  add<Sprite>({.at = place.center(), .width = place.w, .height = place.h}, "popup/team/my-rank-bg.png")->opacity(190);
  auto* row = add<MatchesTeamNode>(place.w, team, LeaderLook{.ownTeam = true});
  row->pos(place.center() - Vec2{row->background->box().w / 2, 0});
}

void WeekendPanels::addPlayButton(Vec2 at, const TeamMatchesPageData& page, Fn play) {
  auto* button = addButton(this, {.at = at, .height = 45_u}, "popup/team/team-match-button.png", tr("Play Match"),
                           [this, play] { run(sequence(delay(.1f), call(play))); });
  const Vec2 size = button->size();
  const float y = 3_u;
  button->labelFitH(13.5_u);
  button->label->maxWidth(.56f * size.x);
  button->setLabelOffset({-.15f * size.x, y});

  Node* face = button->holder;
  addText(face, {.at = {.3f * size.x, y}, .anchor = corner::right}, to_string(page.diamondToPlayMatch),
          look(13.5_u).plain().outlined(1.2_u, {20, 33, 61}).within(.1f * size.x));
  face->add<Sprite>({.at = {.315f * size.x, y}, .anchor = corner::left, .height = 14_u}, "page/purchase/diamondMarket.png");
  const Vec2 badge = size / 2 - Vec2{3_u, 4_u};
  face->add<Sprite>({.at = badge, .height = 20_u}, "popup/team/team-match-left-bg.png");
  matchesLeftLabel =
      addText(face, {.at = badge + Vec2{0, .002_h}, .name = "matchesLeft"}, to_string(page.matchLeftCount), look(.03_h).within(14_u));
}

void WeekendPanels::addTapArea(Rect place, const char* name, Fn tap) {
  addButton(this, {.at = place.center(), .width = place.w, .height = place.h, .name = name}, "nothing.png", std::move(tap));
}
