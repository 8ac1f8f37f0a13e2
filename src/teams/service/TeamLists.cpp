#include <algorithm>

#include "Commands.h"
#include "Errand.h"
#include "Kept.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "engine/Random.h"

namespace {

std::vector<Team> readTeams(const Json& result, std::string_view path, TeamListKind kind) {
  std::vector<Team> teams;
  for (const Json& entry : result.array(path)) {
    Team& team = teams.emplace_back(TeamManager::createTeamFromJSON(entry));
    team.listKind = kind;
    if (kind == TeamListKind::invitation) team.invitorName = entry.text("invitor_user");
  }
  return teams;
}

PageOf<Team> readRanking(const Json& result) {
  return {readTeams(result, "list", TeamListKind::plain), result.number("pager.page"), result.number("pager.pages")};
}

PageOf<Team> readOffer(const Json& result) {
  std::vector<Team> teams = readTeams(result, "list.invited", TeamListKind::invitation);
  if (!teams.empty()) kept::seenInviteCount() = int(teams.size());
  for (Team& team : readTeams(result, "list.suggestion", TeamListKind::suggestion))
    if (std::ranges::find(teams, team.clanId, &Team::clanId) == teams.end()) teams.push_back(std::move(team));
  return {std::move(teams)};
}

PageOf<Team> readFound(const Json& result) { return {readTeams(result, "list", TeamListKind::searchResult)}; }

}  // namespace

void TeamManager::askForTeams(const TeamAsker& asker, const Body& body, bool spread, std::function<PageOf<Team>(const Json&)> read,
                              Got<PageOf<Team>> done) {
  auto answered = [read, done, errand = Errand(asker), waits = asker.waits](const Reply& reply) {
    if (!errand.end() || (reply.silent && waits && refused(reply, tr("Info")))) return;
    engine::fire(done, reply.ok && reply.result.has("list") ? read(reply.result) : PageOf<Team>{.ok = false});
  };
  auto send = [this, body, answered] { ask(account, command::teamList, body, answered); };
  if (!spread) return send();
  constexpr int longestDelay = 10'000;  // milliseconds; a longer configured delay is cut, or the loading overlay would end too early
  engine::after(engine::page()->alive, float(engine::roll(std::min(maxDelayForServerRequest, longestDelay) + 1)) / 1000, send);
}

void TeamManager::getTeamRankList(const TeamAsker& asker, int clanId, Got<PageOf<Team>> done) {
  askForTeams(asker, {{"clanid", clanId}, {"listtype", "all"}}, true, readRanking, std::move(done));
}

void TeamManager::getTeamRankPage(const TeamAsker& asker, int page, Got<PageOf<Team>> done) {
  askForTeams(asker, {{"paged", std::to_string(page)}}, true, readRanking, std::move(done));
}

void TeamManager::getTeamOffer(const TeamAsker& asker, Got<PageOf<Team>> done) {
  askForTeams(asker, {{"listtype", "suggestion"}}, true, readOffer, std::move(done));
}

void TeamManager::searchTeam(const TeamAsker& asker, const std::string& term, Got<PageOf<Team>> done) {
  askForTeams(asker, {{"term", term}}, false, readFound, std::move(done));
}
