#include <algorithm>

#include "Commands.h"
#include "Errand.h"

void TeamManager::updateOnline(const TeamAsker& asker, std::vector<TeamMember> members, Got<std::vector<TeamMember>> done) {
  if (members.empty()) return engine::fire(done, members);
  std::vector<std::string> ids;
  for (const TeamMember& member : members) ids.push_back(member.userId);
  auto answered = [members, done, errand = Errand(asker)](const Reply& reply) mutable {
    enum { online = 1, busy = 2 };
    for (TeamMember& member : members) {
      if (!reply.whole.has(member.userId)) continue;
      member.onlineState = reply.whole.object(member.userId).number("status");
      member.isBusy = member.onlineState == busy;
      member.isOnline = member.isBusy || member.onlineState == online;
    }
    if (errand.end()) engine::fire(done, members);
  };
  ask(account, command::presence, {{"uids", ids}}, answered, {.anyStatus = true});
}

void TeamManager::getOnlineCount(const TeamAsker& asker, std::function<void(int)> done) {
  if (memberIds_.empty()) return engine::fire(done, 0);
  auto answered = [this, done, errand = Errand(asker)](const Reply& reply) {
    auto isThere = [&](const std::string& id) { return reply.whole.object(id).number("status") > 0; };
    if (errand.end() && reply.ok) engine::fire(done, int(std::ranges::count_if(memberIds_, isThere)));
  };
  ask(account, command::presence, {{"uids", memberIds_}}, answered, {.anyStatus = true});
}
