#include "TeamNode.h"

#include "teams/service/Api.h"
#include "ui/ButtonImage.h"
#include "ui/Make.h"

using namespace engine;

std::string memberCountText(int members) { return sformat("%i/%i", members, TeamManager::getInstance()->clanMemberCountMax); }

std::string fanCountText(int fans) { return fans == 0 ? "-" : intFormat(fans); }

TeamNode::TeamNode(float width, const Team& team, bool highlighted, Fn tap)
    : accent_(highlighted ? ink::own : ink::gold), plain_(highlighted ? ink::own : ink::white) {
  const bool ranked = team.listKind == TeamListKind::plain;
  plate_ = add<Sprite>({.at = {(ranked ? .032f : .005f) * width, 0}, .anchor = corner::left, .width = .9f * width, .height = .1_h},
                       team.listKind == TeamListKind::invitation ? "popup/team/invite-bg.png" : "popup/team/team-member-bg.png")
               ->box();
  if (ranked) addText(this, {}, sformat("%i.", team.rank), look(.4f * plate_.h, plain_, "forcetogrobold").within(.06f * width));
  auto* logo = add<Sprite>({.at = {plate_.x + .025f * plate_.w, 0}, .anchor = corner::left, .height = .9f * plate_.h},
                           TeamManager::getFlagPathByIndex(team.icon));
  addName(team, logo->box().right() + .02f * plate_.w);
  addMemberCount(team, highlighted);
  addFans(team);

  auto* rowButton = addButton(this, {.at = plate_.center(), .width = plate_.w, .height = .9f * plate_.h}, "nothing.png", std::move(tap));
  rowButton->onPress([this](ButtonImage*) { setPressed(true); });
  rowButton->onRelease([this](ButtonImage*) { setPressed(false); });
  setPressed(false);
}

void TeamNode::addName(const Team& team, float left) {
  const bool invites = team.listKind == TeamListKind::invitation;
  const float y = invites ? .175f * plate_.h : 0;
  auto* name = addText(this, {.at = {left, y}, .anchor = corner::left, .scale = invites ? .8f : 1}, team.name,
                       look(.52f * plate_.h, accent_, "forcetogrobold").within(.31f * plate_.w));
  if (invites)
    addText(this, {.at = {left, -.24f * plate_.h}, .anchor = corner::left}, tr("%s invited you", team.invitorName),
            look(.3f * plate_.h).within(.4f * plate_.w));
  if (team.isPublic) return;
  lock_ = add<Sprite>({.at = {name->box().right() + (invites ? .02f : .01f) * plate_.w, y},
                       .anchor = corner::left,
                       .height = (invites ? .35f : .4f) * plate_.h},
                      "popup/team/locked-team.png");
  lock_->tint(accent_);
}

void TeamNode::addMemberCount(const Team& team, bool highlighted) {
  const float x = plate_.center().x + .125f * plate_.w;
  add<Sprite>({.at = {x, 0}, .anchor = corner::left, .height = .5f * plate_.h}, "popup/team/team-members.png");
  auto* count = addText(this, {.at = {x - .02_h, 0}, .anchor = corner::right}, memberCountText(team.memberApproved),
                        look(.4f * plate_.h, plain_, "forcetogrobold"));
  if (!highlighted) count->letterColor(0, team.memberApproved > 9 ? 2 : 1, ink::gold);
}

void TeamNode::addFans(const Team& team) {
  const int fewest = TeamManager::getInstance()->clanListViewUserCount;
  const bool offered = team.listKind == TeamListKind::invitation || team.listKind == TeamListKind::suggestion;
  const float x = plate_.right() - .05f * plate_.w;
  if (team.memberApproved < fewest && !offered) {
    TextStyle style = look(.3f * plate_.h, accent_).boxed({.24f * plate_.w, .85f * plate_.h});
    style.shrink = true;
    note_ = addText(this, {.at = {x + .02f * plate_.w, 0}, .anchor = corner::right}, tr("Need at least %i players", fewest), style);
    return;
  }
  auto* icon = add<Sprite>({.at = {x, 0}, .height = .5f * plate_.h}, "popup/team/online-user.png");
  addText(this, {.at = {icon->box().x - .02f * plate_.w, 0}, .anchor = corner::right}, fanCountText(team.totalSupporter),
          look(.4f * plate_.h, plain_, "forcetogrobold").within(.2f * plate_.w));
}

void TeamNode::setPressed(bool pressed) {
  setCascadeOpacity(this, pressed ? 150 : 255);
  if (note_) note_->opacity(150);
  if (lock_) lock_->opacity(125);
}
