#include "Explanations.h"

#include <algorithm>

#include "Rewards.h"
#include "TeamMatchRewardNode.h"
#include "teams/service/Api.h"
#include "ui/Make.h"
#include "ui/popups/Dialogs.h"

using namespace engine;

namespace {

// Adds a picture on the left, and on the right a column that begins with the text. Returns the column.
Node* explain(PopupBase* popup, std::string title, std::string text, const char* picture, float share) {
  Node* in = popup->popup->content;
  const DialogFrame frame = dialogBody(popup, std::move(title), {.panel = "popup/com/bg-new-title.png"});
  frame.title->pos({0, 92_u});
  const Rect panel = frame.panel->box();
  in->add<Sprite>({.at = {-.295f * panel.w, 0}, .height = share * panel.h}, picture);
  auto* column = in->add<Node>({.at = {.16f * panel.w, 0}});
  addMessage(column, {.at = {0, .085_h}}, std::move(text), 12_u, {180_u, .24_h});
  addOkButton(popup);
  return column;
}

// Adds a heading, and returns the node for the line below it.
Node* addOutcome(Node* column, std::string heading) {
  addText(column, {.at = {0, -.09_h}}, std::move(heading), look(14_u, ink::gold).within(180_u));
  return column->add<Node>();
}

void centreOutcome(Node* line, float scale) {
  line->scale(std::min(scale, 180_u / line->familyBox().w));
  line->pos({-line->familyBox().center().x, -.16_h});
}

}  // namespace

void PopupTeamRewardsInfo::build() {
  constexpr int anyTopTier = 5;
  Node* column =
      explain(this, tr("Ranking Rewards"),
              tr("Earn points for your team to rank higher and earn better rewads. Rewards will be divided to all team members."),
              "popup/team/reward-icon-big.png", .36f);
  const TeamMatchesPageData& page = TeamManager::getInstance()->getTeamMatchesData();
  if (page.rewards.empty()) return;
  const RewardItem* reached = reachedTier(page);
  const bool pays = reached && reached->rewardValue > 0;
  const RewardItem& tier = pays ? *reached : page.rewards.back();
  const int place = pays ? int(reached - page.rewards.data()) + 1 : anyTopTier;

  Node* line = addOutcome(column, pays ? tr("Current Reward") : tr("Closest Reward"));
  const auto* caption = addText(line, {.anchor = corner::left}, getTextForIndex(place, tier.rankLimit), look(.035_h).within(.5_h));
  Node* reward = addRewardText(line, tier.rewardType, tier.rewardValue);
  reward->pos({caption->box().right() + reward->familyBox().w / 2 + .02_h, 0});
  centreOutcome(line, 1.5f);
}

void PopupTeamChestInfo::build() {
  Node* column = explain(
      this, tr("Team Chest"),
      tr("Win matches to add gold to the chest. Gold in the chest will be split equally to all team members when Team Matches end."),
      "popup/team/chest-icon-big.png", .4f);
  Node* line = addOutcome(column, tr("Total Reward"));
  const auto* total = addText(line, {}, intFormat(TeamManager::getInstance()->getTeamMatchesData().totalGoldCount), look(18_u));
  line->add<Sprite>({.at = {total->box().right() + .01_h, 0}, .anchor = corner::left, .height = .06_h}, "page/purchase/goldParticle.png");
  centreOutcome(line, 1);
}
