#include <algorithm>

#include "Commands.h"
#include "Errand.h"
#include "Kept.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "teams/chat/Api.h"

namespace {
// The home page asks at every visit; the servers needn't hear of each.
bool askedLately(std::optional<double> moment) { return moment && engine::seconds() - *moment < 5 * 60; }
}  // namespace

TeamManager* TeamManager::getInstance() {
  static auto* instance = new TeamManager;
  return instance;
}

void TeamManager::putAccountAside() {
  team_ = {};
  hasTeamFlag_ = false;
  myRole_ = CaptainType::none;
  memberIds_.clear();
  bagData_ = {};
  bagDataNew_ = {};
  teamMatchesPage_ = {};
  forgetCountsAndNotices();
  lastTeamFetch_.reset();
  lastBadgeQuery_.reset();
  teamScreenOpened = false;
  invitesSeen = false;
  requestsSeen = false;
  lastTeamMatchWon = false;
  lastMatchInviteTime = 0;
}

void TeamManager::eraseAllData() {
  StoreTogether together;
  kept::seenInviteCount() = 0;
  kept::isTeamStatusKnown() = false;
  kept::isThereATeam() = false;
  forgetCountsAndNotices();  // who leaves was not kicked
}

void TeamManager::forgetCountsAndNotices() {
  inviteCount_ = 0;
  unreadChatCount_ = 0;
  cachedBadgeCount_ = 0;
  pendingAcceptedNotice_ = false;
  pendingKickedNotice_ = false;
}

bool TeamManager::hasEnoughSupporters() const { return UserSettings::getInstance()->getSupporters() >= clanCreateMinSupporters; }

bool TeamManager::hasEnoughDiamond() const { return UserSettings::getInstance()->getDiamond() >= clanCreateDiamond; }

bool TeamManager::canCreateTeam() const { return hasEnoughDiamond() && hasEnoughSupporters() && !hasTeam(); }

bool TeamManager::teamMatchesHoldMembers() const {
  return team_.warsRemainingTime < 1 && team_.memberApproved >= delegate()->number("clanMinUserPlayMatch");
}

std::string TeamManager::getHighestRankMember() const { return memberIds_.empty() ? "" : memberIds_.front(); }

void TeamManager::fetchTeamData(bool force, Fn done) {
  if (delegate()->teamDisabled || delegate()->offline) return engine::fire(done);
  if (delegate()->pageState == pages::Modes) checkShowWarning();
  if (!force && askedLately(lastTeamFetch_)) return engine::fire(done);
  lastTeamFetch_ = engine::seconds();
  ask(account, command::teamDetail, {{"reqtype", "login"}}, [this, done](const Reply& reply) {
    if (reply.ok && reply.result.isObject()) takeOwnTeam(reply.result);
    if (delegate()->pageState == pages::Modes) checkShowWarning();
    engine::fire(done);
  });
}

void TeamManager::takeOwnTeam(const Json& result) {
  hasTeamFlag_ = result.isObject("clan");
  if (hasTeamFlag_) {
    team_ = createTeamFromJSON(result.object("clan"));
    team_.isMyTeam = true;
  } else {
    inviteCount_ = result.number("invite_count");
    team_ = {};
    myRole_ = CaptainType::none;
    memberIds_.clear();
  }
  checkTeamStatus(hasTeamFlag_);

  if (result.has("user")) myRole_ = getMemberTypeFromString(result.text("user.role"));
  if (result.has("users")) {
    memberIds_.clear();
    for (const Json& id : result.array("users")) memberIds_.push_back(std::to_string(id.id("")));
  }
  for (const Json& reward : result.array("warschest.rewards"))
    team_.chestRewards.push_back({reward.flag("collected"), reward.text("reward"), reward.number("value")});
  if (result.has("bag")) bagData_ = createSingleBagFromJson(result.object("bag"));
  if (result.has("multibag")) bagDataNew_ = createBagDataFromJson(result.object("multibag"));
}

void TeamManager::checkTeamStatus(bool hasTeamNow) {
  StoreTogether together;
  const bool changed = kept::isTeamStatusKnown() && kept::isThereATeam() != hasTeamNow;
  pendingAcceptedNotice_ = changed && hasTeamNow;
  pendingKickedNotice_ = changed && !hasTeamNow;
  if (hasTeamNow) kept::lastTeamName() = team_.name;
  kept::isTeamStatusKnown() = true;
  kept::isThereATeam() = hasTeamNow;
}

void TeamManager::getBadgeCount(std::function<void(int)> answer) {
  auto settle = [this, answer](int count) {
    cachedBadgeCount_ = std::clamp(count, 0, 99);
    engine::fire(answer, cachedBadgeCount_);
  };
  if (invitesSeen || requestsSeen) {
    invitesSeen = requestsSeen = false;
    return settle(0);
  }
  if (askedLately(lastBadgeQuery_)) return settle(cachedBadgeCount_);
  lastBadgeQuery_ = engine::seconds();
  if (!hasTeam()) return settle(std::max(0, inviteCount_) - kept::seenInviteCount());
  countNewChatMessages(engine::guard(account, [this, settle](int unread) {
    if (unread > 0) unreadChatCount_ = unread;
    const int applicants = myRole_ == CaptainType::member ? 0 : team_.memberAwaiting;
    settle(unread > 0 ? unread : applicants);
  }));
}

void TeamManager::getTeamDetail(const TeamAsker& asker, int teamId, Got<TeamWithMembers> done) {
  ask(account, command::teamDetail, {{"clanid", std::to_string(teamId)}}, [this, done, errand = Errand(asker)](const Reply& reply) {
    if (!reply.ok || !reply.result.isObject("clan")) {
      errand.end(reply);
      return;
    }
    TeamWithMembers found{createTeamFromJSON(reply.result.object("clan"))};
    found.team.joinStatus = reply.result.text("user.status");
    for (const Json& member : reply.result.array("approved_users")) found.members.push_back(createMemberFromJSON(member));
    if (!hasTeam() || found.team.clanId != team_.clanId) {
      if (errand.end()) engine::fire(done, found);
      return;
    }
    // A detail tells nothing of the chest.
    found.team.chestRewards = team_.chestRewards;
    team_ = found.team;
    myRole_ = getMemberTypeFromString(reply.result.text("user.role"));
    updateOnline(account, std::move(found.members), [done, errand, team = found.team](const std::vector<TeamMember>& members) {
      if (errand.end()) engine::fire(done, TeamWithMembers{team, members});
    });
  });
}
