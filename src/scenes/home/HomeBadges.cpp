#include "HomeBadges.h"

#include "Api.h"
#include "ModeRow.h"
#include "core/Sums.h"
#include "engine/Clock.h"
#include "engine/Label.h"
#include "game/skills/Api.h"
#include "progress/missions/Api.h"
#include "social/friends/Api.h"
#include "social/news/Api.h"
#include "teams/service/Api.h"
#include "ui/ButtonImage.h"
#include "ui/Counters.h"
#include "ui/CurrencyBar.h"

namespace {
constexpr int badgeMinutes = 10;  // without a visit, before the counts are asked for again
double lastBadgeMinute = 0;       // since the epoch
bool countsCame = false;          // whether the last request for them was answered
int newestAnnouncement = 0;
}  // namespace

HomeBadges::HomeBadges(const ModeRow& row, ButtonImage* newsButton)
    : team_(row.badge(Mode::team)),
      missions_(row.badge(Mode::missions)),
      skills_(row.badge(Mode::upgrade)),
      social_(row.badge(Mode::social)),
      alive_(Alive::under(row.alive)) {
  const float s = getSceneScale();
  news_ = newsButton->holder->add<Badge>({.at = Vec2{12_u, 14_u} * s * s, .name = "newsBadge"}, s * 14_u);
  const auto countSkills = [this] { updateSkillBadge(); };
  PlayerSkillManager::getInstance()->fetched.connect(alive_, countSkills);
  CurrencyBar::balancesChanged.connect(alive_, countSkills);
}

void HomeBadges::updateMissionsBadge() {
  if (!missions_) return;
  DailyMissionManager* missions = DailyMissionManager::getInstance();
  missions_->show(missions->notificationCount());
  nextMissions_.stop();
  // Announces the next day's missions without fetching them, because that would begin their day while the player may be away.
  if (const engine::Deadline next = missions->nextMissions(); next.left() > 0)
    nextMissions_ = engine::after(alive_, next, [this] { missions_->show(missionsADay); });
  else  // the server hasn't answered yet
    nextMissions_ =
        engine::after(alive_, engine::Deadline::in(60), [missions] { missions->fetchMissionData(ModesScene::updateMissionsBadge, false); });
}

void HomeBadges::updateTeamBadge() {
  if (team_) TeamManager::getInstance()->getBadgeCount(guard(alive_, [this](int count) { team_->show(count); }));
}

void HomeBadges::hideTeamBadge() {
  if (team_) team_->show(0);
}

void HomeBadges::updateSkillBadge() {
  if (!skills_) return;
  const PlayerSkillManager& skills = *PlayerSkillManager::getInstance();
  const int count = skills.getNotificationCount();
  const bool neverSeen = count == 0 && skills.showSkillExclamation();
  skills_->label->scale(neverSeen ? 1.25f : 1);
  if (neverSeen)
    skills_->show("!");
  else
    skills_->show(count);
}

void HomeBadges::updateFriendsAndNews(bool force) {
  const bool fresh = countsCame && engine::minutesSince(lastBadgeMinute) < badgeMinutes;
  lastBadgeMinute = engine::wholeEpochMinutes();
  if (fresh && !force) return createBadges();
  countsCame = false;
  FriendManager::getInstance()->fetchPendingCounts([this, shown = Alive::Token(alive_)](int, std::optional<int> announcement) {
    countsCame = true;
    newestAnnouncement = announcement.value_or(newestAnnouncement);
    if (shown) createBadges();
  });
}

void HomeBadges::askAtNextVisit() { lastBadgeMinute = 0; }

void HomeBadges::forgetAccount() {
  askAtNextVisit();
  newestAnnouncement = 0;
}

void HomeBadges::createBadges() {
  const FriendManager& friends = *FriendManager::getInstance();
  if (social_) social_->show(friends.pendingRequests());

  const int lastRead = lastReadAnnouncement();
  newAnnouncements_ = lastRead == -1 ? 0 : std::clamp(saturatedDifference(newestAnnouncement, lastRead), 0, 9);
  news_->show(newAnnouncements_);
}

bool HomeBadges::leadsToRequests() const {
  constexpr int tooManyRequests = 50;
  return social_ && social_->visible() && FriendManager::getInstance()->pendingRequests() < tooManyRequests;
}

int HomeBadges::takeNews() {
  news_->show(0);
  return std::exchange(newAnnouncements_, 0);
}
