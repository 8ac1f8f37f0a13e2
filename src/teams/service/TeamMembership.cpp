#include "Commands.h"
#include "Errand.h"
#include "Kept.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Sums.h"
#include "core/UserSettings.h"
#include "teams/chat/Api.h"
#include "ui/popups/PopupManager.h"

namespace {
const char* teamTypeOf(bool isPublic) { return isPublic ? "public" : "private"; }
}  // namespace

void TeamManager::memberAction(const std::string& userId, int clanId, const char* action) {
  // Ignores the answer, because the screen has changed its row already.
  memberChanges_.send(command::teamMembership, {{"userid2", userId}, {"clanid", std::to_string(clanId)}, {"action", action}});
}

void TeamManager::approveJoinRequest(const std::string& userId) {
  team_.memberApproved = saturatedSum(team_.memberApproved, 1);
  memberAction(userId, team_.clanId, "approved");
}

void TeamManager::disapproveJoinRequest(const std::string& userId) { memberAction(userId, team_.clanId, "remove"); }

void TeamManager::kickMember(const std::string& userId) {
  team_.memberApproved = saturatedDifference(team_.memberApproved, 1);
  removeMember(userId, team_.clanId);
}

void TeamManager::removeMember(const std::string& userId, int clanId) { memberAction(userId, clanId, "remove"); }

void TeamManager::upgradeMember(const std::string& userId) { memberAction(userId, team_.clanId, "upgrade"); }

void TeamManager::downgradeMember(const std::string& userId) { memberAction(userId, team_.clanId, "downgrade"); }

void TeamManager::inviteToTeam(const std::string& userId) { memberAction(userId, team_.clanId, "invite"); }

void TeamManager::applyToTeam(const TeamAsker& asker, int clanId, std::function<void(bool)> done) {
  const Body body{{"clanid", std::to_string(clanId)}, {"userid2", UserSettings::getInstance()->getUserID()}, {"action", "apply"}};
  ask(account, command::teamMembership, body, [this, done, errand = Errand(asker)](const Reply& reply) {
    if (!errand.end()) return;
    if (reply.ok || reply.error == "banned") return engine::fire(done, !reply.ok);
    if (reply.whole.text("status") != "error" || delegate()->pageState == pages::Game) {
      refused(reply, tr("Join Team"));
      return;
    }
    // What the screens show is out of date: the team is full or gone, or the player has one already.
    PopupManager::getInstance()->closeAllPopups(delegate()->pageState);
    openTeamPopup(false);
  });
}

void TeamManager::quitTeam(const TeamAsker& asker, Got<Reply> done) {
  if (!hasTeam()) return;
  kept::isTeamStatusKnown() = false;  // so that no notice says "kicked", even if the program ends before the answer
  memberChanges_.madeElsewhere();
  const Body body{{"clanid", team_.clanId}, {"action", "remove"}, {"userid2", UserSettings::getInstance()->getUserID()}};
  ask(account, command::teamMembership, body, [this, done, errand = Errand(asker)](const Reply& reply) {
    if (reply.ok) {  // forgets the team at once, because the fetch may fail
      closeTeamChat();
      loseTeam();
    }
    fetchTeamData(true, [done, errand, reply] {
      if (errand.end()) engine::fire(done, reply);
    });
  });
}

void TeamManager::createTeam(const TeamAsker& asker, const std::string& name, const std::string& description, int icon, bool isPublic,
                             std::function<void(bool)> done) {
  auto answered = [this, done, errand = Errand(asker)](const Reply& reply) {
    if (!reply.ok && !undecided(reply)) {
      if (errand.end()) engine::fire(done, false);
      return;
    }
    if (reply.ok) GameManager::fetchProfileData();  // for the diamonds
    closeTeamChat();
    fetchTeamData(true, [this, done, errand, reply] {
      if (!errand.end()) return;
      if (!hasTeam()) refused(reply, tr("Create Team"));
      engine::fire(done, hasTeam() || reply.ok);
    });
  };
  kept::isTeamStatusKnown() = false;  // so that no notice says "accepted"
  memberChanges_.madeElsewhere();
  ask(account, command::saveTeam, {{"name", name}, {"description", description}, {"icon", icon}, {"type", teamTypeOf(isPublic)}}, answered,
      {.spends = true});
}

void TeamManager::updateTeam(const TeamAsker& asker, int clanId, const std::string& description, int icon, int minSupporter, bool isPublic,
                             Got<Reply> done) {
  const Body body{{"clanid", clanId},
                  {"name", ""},
                  {"description", description},
                  {"icon", icon},
                  {"min_supporter", minSupporter},
                  {"type", teamTypeOf(isPublic)}};
  ask(account, command::saveTeam, body, [this, done, errand = Errand(asker)](const Reply& reply) {
    auto tellAsker = [done, errand, reply] {
      if (errand.end()) engine::fire(done, reply);
    };
    if (reply.ok)
      fetchTeamData(true, tellAsker);
    else
      tellAsker();
  });
}

void TeamManager::getAwaitingRequests(const TeamAsker& asker, Got<std::vector<TeamMember>> done) {
  memberChanges_.fetch(account, command::teamDetail, {{"status", "awaiting"}}, [done, errand = Errand(asker)](const Reply& reply) {
    if (!errand.end(reply) || !reply.ok) return;
    std::vector<TeamMember> applicants;
    for (const Json& member : reply.result.array("awaiting_users")) applicants.push_back(createMemberFromJSON(member));
    engine::fire(done, applicants);
  });
}
