#include "TeamMemberNode.h"

#include "TeamNode.h"
#include "social/friends/Api.h"
#include "teams/service/Api.h"
#include "teams/service/Emblems.h"
#include "ui/ButtonImage.h"
#include "ui/LightedSprite.h"
#include "ui/Make.h"
#include "ui/lists/Rows.h"

using namespace engine;

namespace {

std::string roleName(CaptainType role) {
  if (role == CaptainType::captain) return tr("Captain");
  return role == CaptainType::assistant ? tr("Assistant Captain") : tr("Player");
}

const char* roleButtonPicture(CaptainType role) {
  return role == CaptainType::assistant ? "popup/team/star-delete.png" : "popup/team/star-add.png";
}

void popRowButton(ButtonImage* button, bool in) {
  if (!button) return;
  button->stopActions();
  button->visible(true);
  button->disabled = !in;
  button->run(in ? scaleTo(1, .2f, ease::backOut) : sequence(scaleTo(0, .2f, ease::sineOut), call([button] { button->visible(false); })));
}

}  // namespace

TeamMemberNode::TeamMemberNode(float width, int index, const TeamMember& shown, bool isOwnTeam) : RosterRow(width, shown) {
  if (const char* mark = roleMarkPicture(member.role, index == 0)) roleBadge_ = add<LightedSprite>(badgePlace(), mark);
  addName();
  addFans(isOwnTeam);
  if (isOwnTeam && TeamManager::getInstance()->getBagDataNew().deadlineBeforeNextWeek) addBagProgress();
  addButtons();
}

Place TeamMemberNode::badgePlace() const {
  const Rect frame = avatarFrame_->box();
  return {.at = {frame.x + .01_h, -.25f * frame.h}, .height = .055_h};
}

void TeamMemberNode::addName() {
  const float x = avatarFrame_->box().right() + .02f * plate_.w;
  nameLabel_ = addText(this, {.at = {x, .02_h}, .anchor = corner::left}, member.userName, look(.05_h, ink::gold).within(.3f * plate_.w));
  roleLabel_ = addText(this, {.at = {x, -.027_h}, .anchor = corner::left}, roleName(member.role),
                       look(.04_h, {255, 255, 255, 155}, "sourcesans.ttf").plain().within(.33f * plate_.w));
  if (member.isOnline) addPresenceDot(this, {nameLabel_->box().right() + .012_h, .02_h}, .25f * plate_.h, member.isBusy);
}

void TeamMemberNode::addFans(bool isOwnTeam) {
  slideNode_ = add<Node>();
  auto* icon = slideNode_->add<Sprite>({.at = {plate_.right() - .08_h, 0}, .height = .06_h}, "popup/team/online-user.png");
  fansLabel_ = addText(slideNode_, {.at = {icon->box().x - (isOwnTeam ? .01_h : .03_h), 0}, .anchor = corner::right},
                       fanCountText(member.supporters),
                       look(isOwnTeam ? .038_h : .05_h, ink::white, "forcetogrobold").within((isOwnTeam ? .18f : .25f) * plate_.w));
}

void TeamMemberNode::addBagProgress() {
  const BagTypeNew type = TeamManager::getInstance()->getBagDataNew().bagType;
  auto* icon = add<Sprite>({.at = {plate_.center().x + .1_h, 0}, .height = .06_h}, smallBagPicture(type));
  auto* progress = addText(this, {.at = {icon->box().x - .013_h, 0}, .anchor = corner::right},
                           sformat("%i/%i", member.bagStep, member.bagLimit), look(.04_h, ink::white, "forcetogrobold").within(.12_h));
  progress->letterColor(0, int(to_string(member.bagStep).size()), ink::gold);
}

void TeamMemberNode::addButtons() {
  auto hiddenButton = [this](float fromRight, const char* picture, const char* name) {
    auto* button =
        addButton(this, {.at = {plate_.right() - fromRight, 0}, .height = .065_h, .hidden = true, .name = name}, picture, nullptr);
    button->scale(0);
    return button;
  };
  if (!member.isMe) kickButton = hiddenButton(.07_h, "popup/friendsNew/delete.png", "kick");
  if (member.role == CaptainType::member || member.role == CaptainType::assistant)
    roleButton = hiddenButton(.15_h, roleButtonPicture(member.role), "role");
}

void TeamMemberNode::highlight() {
  for (Label* label : {nameLabel_, positionLabel, fansLabel_}) recolor(label, ink::own);
}

void TeamMemberNode::animateButtons(CaptainType viewerRole) {
  if (member.role == CaptainType::captain || (member.role == CaptainType::assistant && viewerRole == CaptainType::assistant)) return;
  const bool byCaptain = viewerRole == CaptainType::captain;
  const bool in = buttonsHidden_;
  buttonsHidden_ = !in;
  slideNode_->stopActions();
  slideNode_->run(in ? moveTo({byCaptain ? -.14_h : -.062_h, 0}, .25f, ease::backOut)
                     : sequence(delay(.04f), moveTo({}, .25f, ease::backOut)));
  popRowButton(kickButton, in);
  if (byCaptain) popRowButton(roleButton, in);
}

void TeamMemberNode::setRole(CaptainType role) {
  member.role = role;
  roleLabel_->text(roleName(role));
  roleButton->changeTexture(roleButtonPicture(role));
}

void TeamMemberNode::addAssistant() {
  setRole(CaptainType::assistant);
  if (roleBadge_) return;
  roleBadge_ = add<Sprite>(badgePlace(), roleMarkPicture(CaptainType::assistant, false));
  roleBadge_->opacity(0);
  roleBadge_->run(fadeTo(255, .25f));
}

void TeamMemberNode::removeAssistant() {
  setRole(CaptainType::member);
  if (roleBadge_) std::exchange(roleBadge_, nullptr)->run(sequence(fadeTo(0, .25f), removeSelf()));
}
