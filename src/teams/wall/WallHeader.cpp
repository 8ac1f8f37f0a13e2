#include "WallHeader.h"

#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/Stored.h"
#include "teams/bags/Api.h"
#include "teams/screens/Api.h"
#include "teams/service/Api.h"
#include "teams/service/Emblems.h"
#include "ui/Counters.h"
#include "ui/Effects.h"
#include "ui/popups/PopupBase.h"

using namespace engine;

namespace {

Stored<bool> isBagClicked() { return Stored<bool>(Of::Account, "isBagClicked"); }

const char* currentBag(const BagDataNew& bags) { return smallBagPicture(bags.deadlineBeforeNextWeek ? bags.bagType : BagTypeNew::bronze); }

}  // namespace

WallHeader::WallHeader(Fn close, Fn showTeamMatches) : role(TeamManager::getInstance()->getMyRole()) {
  const Team& team = TeamManager::getInstance()->getTeamData();
  addCornerButtons(std::move(close), std::move(showTeamMatches));
  unroll(cut(team.name, 60), [this] { openMembers(); });
  sloganLabel_ = addText(headerContent, {.anchor = corner::topLeft}, "", {});
  popIn(sloganLabel_);
  onlineLabel_ = addText(headerContent, {.anchor = corner::topLeft, .hidden = true}, "", look(.13f * headerHeight, {148, 187, 0}).plain());
  addBagButton();
  fansButton_ = addCounter(.47f * headerWidth, "popup/team/online-user.png", .3f, "",
                           [id = team.clanId] { showTeamLeaderboard(id, TeamListButton::goToTop); });
  fansButton_->name("teamFans");
  updateInfo();
}

void WallHeader::addCornerButtons(Fn close, Fn showTeamMatches) {
  const TeamManager& teams = *TeamManager::getInstance();
  const Vec2 badgePlace = Vec2{-14_u, 15_u} * getSceneScale();
  addCornerButton("button/close.png", std::move(close))->name("closeWall");
  if (role != CaptainType::member && !teams.getTeamData().isPublic) {
    ButtonImage* requestsButton = addCornerButton("popup/team/user-add-button.png", [this] { openRequests(); });
    requestsButton->name("joinRequests");
    requestsBadge_ = requestsButton->add<Badge>({.at = badgePlace}, 17_u, "popup/team/red-notification-single.png");
  }
  if (role == CaptainType::captain)
    addCornerButton("button/settingsMenu.png", [this] { updateWhenClosed(openTeamSettings()); })->name("teamSettings");
  ButtonImage* teamMatchesButton = addCornerButton("popup/team/team-war.png", std::move(showTeamMatches));
  teamMatchesButton->name("teamMatches");
  teamMatchesButton->visible(!delegate()->teamMatchDisabled);
  matchesLeftBadge_ = teamMatchesButton->add<Badge>({.at = badgePlace}, 18_u, "popup/team/team-match-left-bg.png");
}

void WallHeader::addBagButton() {
  const BagDataNew& bags = TeamManager::getInstance()->getBagDataNew();
  bagButton_ = addCounter(.28f * headerWidth, currentBag(bags), .34f, "", [] {
    isBagClicked() = true;
    openTeamBags();
  });
  bagButton_->name("teamBags");
  const float size = bagButton_->size().y;
  if (bags.deadlineBeforeNextWeek) fx::sparkle(bagButton_->image, 1.35f * size);
  if (!isBagClicked()) bagButton_->image->run(forever(sequence(shake({.002_h, .002_h}, .6f), moveTo({}, 0), delay(4))));
}

void WallHeader::updateInfo() {
  const Team& team = TeamManager::getInstance()->getTeamData();
  showSlogan(team.description);
  fansButton_->setText(team.totalSupporter > 0 ? intFormat(team.totalSupporter) : "-");
  showCrest();
  setButtonBagLabelText();
  setUpperLeftPositions();
  if (requestsBadge_) requestsBadge_->show(team.memberAwaiting);
  matchesLeftBadge_->show(team.matchLeftCount);
}

// In two lines at most, so that the count of those online stays on the banner.
void WallHeader::showSlogan(const std::string& slogan) {
  const float width = .26f * headerWidth;
  TextStyle style{.size = .13f * headerHeight, .color = {255, 255, 255, 200}};
  sloganLabel_->style(style);
  sloganLabel_->text(stringReplace(cut(slogan, 200), "\n", " "));
  if (sloganLabel_->box().w <= width) return;
  if (LocalizationManager::getInstance()->arabic) return sloganLabel_->maxWidth(width);
  style.shrink = true;
  sloganLabel_->style(style.boxed({width, .28f * headerHeight}, Align::Start, Align::Start));
}

void WallHeader::setUpperLeftPositions() {
  const int lines = sloganLabel_->lines();
  const Vec2 at{titleLabel->pos().x, (lines > 1 ? .1f : .05f) * headerHeight};
  titleLabel->pos(at);
  sloganLabel_->pos(at);
  onlineLabel_->pos(at - Vec2{0, float(lines) * sloganLabel_->lineHeight()});
}

void WallHeader::setButtonBagLabelText() {
  const TeamManager& teams = *TeamManager::getInstance();
  const BagDataNew& bags = teams.getBagDataNew();
  bagButton_->setTexture(currentBag(bags));
  stopCountdown(bagButton_->label);
  if (!bags.deadlineBeforeNextWeek || bags.allBagsCompleted)
    countdown(bagButton_->label, bags.timeLeftNextWeek, timeIn::oneUnit);
  else if (teams.getTeamData().memberApproved < teams.clanBagOpenUserCount)
    countdown(bagButton_->label, bags.timeLeftDeadline, timeIn::oneUnit);
  else
    bagButton_->setText(sformat("%i/%i", bags.bagStep, bags.bagMax));
}

void WallHeader::showOnlineCount(int count) {
  onlineLabel_->text(sformat("%i %s", count, tr("Online")));
  if (onlineLabel_->visible()) return;
  onlineLabel_->visible(true);
  onlineLabel_->opacity(0);
  onlineLabel_->run(fadeTo(255, .5f));
}

void WallHeader::updateWhenClosed(PopupBase* popup) {
  if (popup) popup->onClose(guard(alive, [this](PopupBase*) { updateInfo(); }));
}

void WallHeader::openMembers() {
  TeamManager& teams = *TeamManager::getInstance();
  teams.getTeamDetail(behindOverlay(alive), teams.getTeamData().clanId,
                      [this](const TeamWithMembers& team) { updateWhenClosed(openTeamMembers(team)); });
}

void WallHeader::openRequests() {
  const Fn update = guard(alive, [this] { updateInfo(); });
  const auto refresh = guard(alive, [update](PopupBase*) { TeamManager::getInstance()->fetchTeamData(true, update); });
  TeamManager::getInstance()->getAwaitingRequests(
      behindOverlay(alive), [refresh](const std::vector<TeamMember>& applicants) { openJoinRequests(applicants)->onClose(refresh); });
}
