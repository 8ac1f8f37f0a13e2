#include "PopupTeamDetails.h"

#include "Api.h"
#include "TeamFrame.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "teams/chat/Api.h"
#include "teams/lists/TeamMemberScrollNode.h"
#include "teams/service/Api.h"
#include "ui/ButtonImageWithText.h"
#include "ui/Effects.h"
#include "ui/LightedSprite.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/PopupManager.h"

using namespace engine;

namespace {

bool onMatchPage() { return delegate()->pageState == pages::Game; }

void goToOwnTeam() {
  PopupManager::getInstance()->closeAllPopups(delegate()->pageState);
  TeamManager::getInstance()->openTeamPopup(false);
}

}  // namespace

PopupBase* openTeamSheet(const TeamWithMembers& team, const std::string& highlightUserId) {
  return openPopup<PopupTeamDetails>(team, highlightUserId);
}

void PopupTeamDetails::setUp(TeamWithMembers team, std::string highlightUserId) {
  team_ = std::move(team.team);
  members_ = std::move(team.members);
  highlightUserId_ = std::move(highlightUserId);
  requested_ = team_.joinStatus == "awaiting";
}

bool PopupTeamDetails::isOwnTeam() const {
  const auto& teams = *TeamManager::getInstance();
  return teams.hasTeam() && teams.getTeamData().clanId == team_.clanId;
}

bool PopupTeamDetails::isTeamFull() const { return team_.memberApproved >= TeamManager::getInstance()->clanMemberCountMax; }

bool PopupTeamDetails::lacksFans() const { return UserSettings::getInstance()->getSupporters() < team_.minSupporter; }

void PopupTeamDetails::build() {
  const DialogFrame frame = listFrame(this, "");
  frame.panel->picture("popup/team/detailBg.png");
  frame.strip->picture("popup/team/detailSplatter.png");
  content()->add<Sprite>({.at = {0, -.04_h}, .height = .475_h}, TeamManager::getFlagPathByIndex(team_.icon))->opacity(100);
  addHeader(frame);
  addList<TeamMemberScrollNode>(frame)->addItems(members_, isOwnTeam(), highlightUserId_);

  const bool offered = isOwnTeam() ? !onMatchPage() : !TeamManager::getInstance()->hasTeam();
  if (offered && !delegate()->teamDisabled) actionButton_ = addFootButton(frame, .18f, actionWords(), [this] { act(); });
}

void PopupTeamDetails::addHeader(const DialogFrame& frame) {
  const Rect band = frame.strip->box();
  Node* header = content()->add<Node>({.at = {0, band.top() - .45f * band.h}, .z = 91});
  const Rect logo =
      header->add<LightedSprite>({.at = {-.4f * band.w, 0}, .height = .65f * band.h}, TeamManager::getFlagPathByIndex(team_.icon))->box();
  figures_ = header->add<TeamFigures>(team_);
  figures_->pos({.42f * band.w - figures_->familyBox().w, .06f * logo.h});

  const float left = logo.right() + .035_h;
  const float room = figures_->pos().x - left - .02_h;
  auto* name =
      addText(header, {.at = {left, .225f * logo.h}, .anchor = corner::left}, team_.name, look(.05_h, ink::gold).within(room - .065_h));
  addText(header, {.at = {left, -.23f * logo.h}, .anchor = corner::left}, team_.description, look(.036_h, ink::white, "").within(room));
  if (team_.isPublic) return;
  auto* lock = header->add<Sprite>({.at = {name->box().right() + .025_h, name->pos().y}, .anchor = corner::left, .height = .04_h},
                                   "popup/team/locked-team.png");
  lock->opacity(125);
  lock->tint(ink::gold);
}

std::string PopupTeamDetails::actionWords() const {
  if (isOwnTeam()) return tr("Go To Team");
  if (isTeamFull()) return tr("Team is Full");
  if (requested_) return tr("Cancel Request");
  return lacksFans() ? tr("Not Enough Fans") : tr("Join");
}

void PopupTeamDetails::act() {
  if (TeamManager::getInstance()->hasTeam()) {
    if (isOwnTeam() && !onMatchPage()) goToOwnTeam();
  } else if (isTeamFull()) {
    fx::refuse(figures_->membersLabel);
  } else if (requested_) {
    afterAMoment([this] { cancelRequest(); });
  } else if (lacksFans()) {
    DialogSimpleAlert::show(tr("Not Enough Fans"), tr("You must have at least %s fans to join this team.", intFormat(team_.minSupporter)));
  } else if (team_.isPublic) {
    confirm({.title = tr("Join Team"), .message = tr("Are you sure you want to join %s?", team_.name), .teamStyle = true},
            guard(alive, [this] { joinTeam(); }));
  } else {
    joinTeam();
  }
}

void PopupTeamDetails::joinTeam() {
  TeamManager::getInstance()->applyToTeam(behindOverlay(alive), team_.clanId, [this](bool banned) {
    if (banned)
      afterAMoment([this] { showBanned(); });
    else if (team_.isPublic)
      enterTeam();
    else
      afterAMoment([this] { showRequestSent(); });
  });
}

void PopupTeamDetails::afterAMoment(Fn show) {
  overlay_.emplace();
  after(alive, 1, [this, show] {
    overlay_.reset();
    show();
  });
}

void PopupTeamDetails::showBanned() {
  showRefusal(tr("Failed"), tr("You were kicked from %s, you can't join again before 24 hours.", team_.name));
}

void PopupTeamDetails::showRequestSent() {
  sound("correct.wav");
  DialogSimpleAlert::show(tr("Request Sent"), tr("Your join request is sent to %s.", team_.name));
  requested_ = true;
  actionButton_->setText(actionWords());
}

void PopupTeamDetails::enterTeam() {
  if (onMatchPage()) return actionButton_->visible(false);
  closeTeamChat();
  sound("correct.wav");
  goToOwnTeam();
}

// First checks whether the player was accepted meanwhile, because the server takes it as leaving the team if a member cancels.
void PopupTeamDetails::cancelRequest() {
  const auto fetched = [this] {
    overlay_.reset();
    const TeamManager& teams = *TeamManager::getInstance();
    if (teams.hasTeam()) return showAccepted();
    if (!teams.fetchFailed()) return takeRequestBack();
    refused({}, tr("Info"));
  };
  overlay_.emplace();
  TeamManager::getInstance()->fetchTeamData(true, guard(alive, fetched));
}

void PopupTeamDetails::showAccepted() {
  TeamManager& teams = *TeamManager::getInstance();
  teams.teamScreenOpened = true;  // or the home page would say it again
  teams.checkTeamStatus(true);
  DialogSimpleAlert::show(tr("Congratulations"), tr("Your join request for %s is accepted!", teams.getTeamData().name));
  actionButton_->setText(actionWords());
  actionButton_->visible(isOwnTeam() && !onMatchPage());
}

void PopupTeamDetails::takeRequestBack() {
  sound("correct.wav");
  DialogSimpleAlert::show(tr("Request Canceled"), tr("Your join request for %s is canceled.", team_.name));
  TeamManager::getInstance()->removeMember(UserSettings::getInstance()->getUserID(), team_.clanId);
  requested_ = false;
  actionButton_->setText(actionWords());
}
