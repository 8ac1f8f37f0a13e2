#include "PopupTeamMatch.h"

#include <algorithm>
#include <cmath>

#include "Api.h"
#include "Explanations.h"
#include "InfoTicker.h"
#include "PopupTeamMatchesList.h"
#include "WeekendPanels.h"
#include "core/Bridge.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "teams/service/Api.h"
#include "teams/wall/TeamBanner.h"
#include "ui/Counters.h"
#include "ui/ParallaxBackground.h"
#include "ui/popups/PopupInfo.h"

using namespace engine;

namespace {

void showTeamMatchRules() {
  PopupInfo::show(tr("Team Matches"),
                  tr("You can play matches with other team’s players in this section. You can play Team Matches with diamond. Each match "
                     "you win adds 3 points to your team. Also, each win of the team members fills the team chest with golds. The gold in "
                     "team chest will be distributed to all team members equally at the end of team matches. Highest ranked teams will get "
                     "special rewards."));
}

}  // namespace

void PopupTeamMatch::setUp() { popup->fullScreen = popup->pageStyle = true; }

void PopupTeamMatch::build() {
  Bridge::getInstance()->reportGAIPageView("Team Matches");
  const TeamMatchesPageData& page = TeamManager::getInstance()->getTeamMatchesData();
  content()->add<ParallaxBackground>({.z = -5})->setup("popup/team/team-matches-bg.jpg");
  addHeader(page);
  const WeekendPanels::Taps taps{.leaders = [this] { openStandings(0); },
                                 .ownRank = [this] { openStandings(TeamManager::getInstance()->getTeamData().clanId); },
                                 .rewards = [] { openPopup<PopupTeamRewardsInfo>(); },
                                 .play = [this] { actions_->playMatchButtonOnTap(); }};
  actions_.emplace(alive, content()->add<WeekendPanels>(page, taps)->matchesLeftLabel);
  addInfoTicker(content(), page.specialMatches);
  addHelp();
}

void PopupTeamMatch::addHeader(const TeamMatchesPageData& page) {
  auto* banner = content()->add<TeamBanner>();
  banner->addCornerButton("button/close.png", [this] { close(); })->name("close");
  banner->addCornerButton("popup/team/team-report-button-icon.png", [this] { openReport(); })->name("report");
  const CaptainType role = TeamManager::getInstance()->getMyRole();
  if (role == CaptainType::captain || role == CaptainType::assistant)
    banner->addCornerButton("popup/team/alert-team-button.png", [this] { actions_->callTeam(); })->name("callTeam");
  banner->unroll(tr("Team Matches"), [this] { close(); });
  setTime(*banner, page.timeLeft);
  addChest(*banner, page.totalGoldCount);

  const float crest = .53f * banner->headerHeight;
  chatBadge = banner->headerContent->add<Badge>({.at = {.03_h + .9f * crest, .4f * crest}, .z = 1, .name = "chatBadge"}, crest / 2,
                                                "popup/team/team-match-left-bg.png");
}

void PopupTeamMatch::setTime(TeamBanner& banner, Deadline end) {
  auto* time = addText(banner.headerContent, {.at = banner.titleLabel->pos(), .anchor = corner::topLeft}, "",
                       look(.18f * banner.headerHeight, {255, 255, 255, 200}).within(.3f * banner.headerWidth));
  end.at = std::max(end.at, Deadline::in(1).at);  // so that the player sees the screen before it closes
  if (std::isfinite(end.at)) countdown(time, end, timeIn::twoUnits, [this] { close(); });
  banner.popIn(time);
}

void PopupTeamMatch::addChest(TeamBanner& banner, int gold) {
  auto* chest = banner.addCounter(.34f * banner.headerWidth, "popup/team/chest-icon.png", .45f, intFormat(gold),
                                  [] { openPopup<PopupTeamChestInfo>(); });
  chest->name("chest");
  banner.popIn(chest->holder->add<Sprite>(
      {.at = {chest->label->box().right() + .01_h, 0}, .anchor = corner::left, .height = .22f * banner.headerHeight},
      "page/purchase/goldParticle.png"));
}

void PopupTeamMatch::addHelp() {
  auto* button =
      addButton(content(), {.at = {-.5_w + 12_u, -.5_h + 10_u}, .z = 1, .height = 35_u, .name = "info"}, "nothing.png", showTeamMatchRules);
  button->holder->add<Sprite>({.height = 15_u}, "popup/rooms/infoIcon.png")->opacity(80);
  if (std::exchange(UserSettings::getInstance()->sawInfoTeamMatch, true)) return;
  Stored<bool>(Of::Account, "sawInfoTeamMatch") = true;
  showTeamMatchRules();
}

void PopupTeamMatch::increaseChatBadgeCount(int n) {
  chatBadgeCount += n;
  if (chatBadgeCount > 0) chatBadge->show(chatBadgeCount > 99 ? "+99" : to_string(chatBadgeCount));
}

void PopupTeamMatch::openReport() {
  if (TeamMatchActions::hasEnoughMembers()) TeamManager::getInstance()->fetchTeamMatchesReport(behindOverlay(alive), openTeamMatchReport);
}

void PopupTeamMatch::openStandings(int aroundTeam) {
  auto* teams = TeamManager::getInstance();
  teams->fetchTeamMatchesLeaderBoard(behindOverlay(alive), aroundTeam, 1, [teams](const TeamMatchesLeaderBoard& board) {
    openPopup<PopupTeamMatchesList>(teams->getTeamData().clanId, board);
  });
}

PopupBase* openTeamMatches() { return openPopup<PopupTeamMatch>(); }

void raiseTeamMatchesChatBadge(int n) {
  if (auto* screen = PopupTeamMatch::getActivePopup()) screen->increaseChatBadgeCount(n);
}
