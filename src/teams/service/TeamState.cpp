#include <algorithm>
#include <limits>

#include "Commands.h"
#include "Errand.h"
#include "Kept.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "teams/chat/Api.h"

TeamManager* TeamManager::getInstance() {
  static auto* instance = new TeamManager;
  return instance;
}

void TeamManager::putAccountAside() {
  loseTeam();
  inviteCount_ = 0;
  noticeWaits_ = false;
  nextTeamFetch_ = {};
  badge.forget();
  teamScreenOpened = false;
  lastTeamMatchWon = false;
  lastMatchInviteTime = 0;
}

void TeamManager::eraseAllData() {
  StoreTogether together;
  kept::seenInviteCount() = 0;
  kept::isTeamStatusKnown() = false;
  kept::isThereATeam() = false;
  noticeWaits_ = false;  // the player has left, and was not kicked
  inviteCount_ = 0;
  badge.forget();
}

bool TeamManager::hasEnoughSupporters() const { return UserSettings::getInstance()->getSupporters() >= clanCreateMinSupporters; }

bool TeamManager::hasEnoughDiamond() const { return UserSettings::getInstance()->getDiamond() >= clanCreateDiamond; }

bool TeamManager::canCreateTeam() const { return hasEnoughDiamond() && hasEnoughSupporters() && !hasTeam(); }

bool TeamManager::teamMatchesHoldMembers() const {
  return teamMatchesRun() && team_.memberApproved >= delegate()->number("clanMinUserPlayMatch");
}

std::string TeamManager::getHighestRankMember() const { return memberIds_.empty() ? "" : memberIds_.front(); }

void TeamManager::fetchTeamData(bool force, Fn done) {
  fetchFailed_ = false;
  if (delegate()->teamDisabled || delegate()->offline) return engine::fire(done);
  if (delegate()->pageState == pages::Modes) checkShowWarning();
  if (!force && nextTeamFetch_.left() > 0) return engine::fire(done);
  nextTeamFetch_ = {};  // without a good answer the next visit asks again
  memberChanges_.fetch(account, command::teamDetail, {{"reqtype", "login"}}, [this, done](const Reply& reply) {
    fetchFailed_ = !reply.ok || !reply.result.isObject();
    if (!fetchFailed_) {
      nextTeamFetch_ = engine::Deadline::in(5 * 60);
      takeOwnTeam(reply.result);
    }
    if (delegate()->pageState == pages::Modes) checkShowWarning();
    engine::fire(done);
  });
}

void TeamManager::updateTeamData(const TeamAsker& asker, Fn done) {
  if (nextChange_.left() > 0) return engine::fire(done);
  fetchTeamData(true, [done, errand = Errand(asker)] {
    if (errand.end()) engine::fire(done);
  });
}

void TeamManager::loseTeam() {
  if (hasTeam()) badge.forget();
  hasTeamFlag_ = false;
  team_ = {};
  myRole_ = CaptainType::none;
  memberIds_.clear();
  bagData_ = {};
  bagDataNew_ = {};
  teamMatchesPage_ = {};
}

void TeamManager::takeOwnTeam(const Json& result) {
  if (result.isObject("clan")) {
    Team own = createTeamFromJSON(result.object("clan"));
    own.isMyTeam = true;
    if (own.clanId != team_.clanId) badge.forget();
    team_ = std::move(own);
    hasTeamFlag_ = true;
  } else {
    loseTeam();
    inviteCount_ = std::max(0, result.number("invite_count"));
    if (kept::seenInviteCount() > inviteCount_) kept::seenInviteCount() = inviteCount_;  // or past invitations would hide new ones
  }
  checkTeamStatus(hasTeam());

  if (result.has("user")) myRole_ = getMemberTypeFromString(result.text("user.role"));
  if (result.has("users")) {
    memberIds_.clear();
    for (const Json& id : result.array("users")) memberIds_.push_back(std::to_string(id.id("")));
  }
  for (const Json& reward : result.array("warschest.rewards"))
    team_.chestRewards.push_back({reward.flag("collected"), reward.text("reward"), reward.number("value")});
  if (result.has("bag")) bagData_ = createSingleBagFromJson(result.object("bag"));
  if (result.has("multibag")) bagDataNew_ = createBagDataFromJson(result.object("multibag"));

  nextChange_.at = std::numeric_limits<double>::infinity();
  for (const engine::Deadline& change :
       {team_.warsRemainingTime, teamMatchesPage_.timeLeft, bagDataNew_.timeLeftDeadline, bagDataNew_.timeLeftNextWeek})
    expectChange(change);
}

void TeamManager::expectChange(const engine::Deadline& change) {
  if (change.left() > 0) nextChange_.at = std::min(nextChange_.at, change.at);
}

// The stored status is what the player knows. So a change that needs a notice is stored only when the notice is shown.
void TeamManager::checkTeamStatus(bool hasTeamNow) {
  StoreTogether together;
  if (hasTeamNow) kept::lastTeamName() = team_.name;
  const bool changed = kept::isTeamStatusKnown() && kept::isThereATeam() != hasTeamNow;
  noticeWaits_ = changed && !(hasTeamNow && teamScreenOpened);
  if (!noticeWaits_) storeTeamStatus(hasTeamNow);
}

void TeamManager::storeTeamStatus(bool hasTeamNow) {
  StoreTogether together;
  kept::isTeamStatusKnown() = true;
  kept::isThereATeam() = hasTeamNow;
}

void TeamManager::getBadgeCount(std::function<void(int)> answer) {
  if (!badge.isDue()) return engine::fire(answer, badge.count());
  auto take = [this, answer](int count, TeamBadge::Of what) {
    badge.take(count, what);
    engine::fire(answer, badge.count());
  };
  if (!hasTeam()) return take(inviteCount_ - kept::seenInviteCount(), TeamBadge::Of::others);
  countNewChatMessages(engine::guard(account, [this, take](int unread) {
    if (unread > 0) return take(unread, TeamBadge::Of::messages);
    take(myRole_ == CaptainType::member ? 0 : team_.memberAwaiting, TeamBadge::Of::others);
  }));
}

void TeamManager::getTeamDetail(const TeamAsker& asker, int teamId, Got<TeamWithMembers> done) {
  const Body body{{"clanid", std::to_string(teamId)}};
  memberChanges_.fetch(account, command::teamDetail, body, [this, done, errand = Errand(asker)](const Reply& reply) {
    if (!reply.ok || !reply.result.isObject("clan")) {
      errand.end(reply);
      return;
    }
    const bool isOwn = hasTeam() && reply.result.number("clan.clanid") == team_.clanId;
    TeamWithMembers found{createTeamFromJSON(reply.result.object("clan"), isOwn ? team_ : Team{})};
    found.team.joinStatus = reply.result.text("user.status");
    for (const Json& member : reply.result.array("approved_users")) found.members.push_back(createMemberFromJSON(member));
    if (!isOwn) {
      if (errand.end()) engine::fire(done, found);
      return;
    }
    team_ = found.team;
    myRole_ = getMemberTypeFromString(reply.result.text("user.role"));
    updateOnline(account, std::move(found.members), [done, errand, team = found.team](const std::vector<TeamMember>& members) {
      if (errand.end()) engine::fire(done, TeamWithMembers{team, members});
    });
  });
}
