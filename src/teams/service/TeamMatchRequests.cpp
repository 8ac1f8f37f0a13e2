#include "Commands.h"
#include "Errand.h"
#include "core/UserSettings.h"

namespace {

Done withStandings(const TeamAsker& asker, TeamManager::Got<TeamMatchesLeaderBoard> done, Fn failed) {
  return [done, failed, errand = Errand(asker)](const Reply& reply) {
    if (!errand.end(reply)) return;
    if (!reply.ok) return engine::fire(failed);
    TeamMatchesLeaderBoard board;
    board.fromJson(reply.result);
    engine::fire(done, board);
  };
}

}  // namespace

void TeamManager::fetchTeamMatchesData(const TeamAsker& asker, Got<TeamMatchesPageData> done, Fn failed) {
  ask(account, command::teamMatchesPage, Body::literal("{}"), [this, done, failed, errand = Errand(asker)](const Reply& reply) {
    if (reply.ok) {
      teamMatchesPage_.fromJson(reply.result);
      team_.matchLeftCount = teamMatchesPage_.matchLeftCount;
      expectChange(teamMatchesPage_.timeLeft);
      if (teamMatchesPage_.timeLeft.left() <= 0) nextChange_ = {};  // the weekend is over, so `updateTeamData` has to fetch
    }
    if (!errand.end(reply)) return;
    if (reply.ok)
      engine::fire(done, teamMatchesPage_);
    else
      engine::fire(failed);
  });
}

void TeamManager::fetchTeamMatchesReport(const TeamAsker& asker, Got<TeamMatchReportStruct> done) {
  ask(account, command::teamMatchesList, {{"listtype", "matchesreport"}}, [done, errand = Errand(asker)](const Reply& reply) {
    if (!errand.end(reply) || !reply.ok) return;
    TeamMatchReportStruct report;
    for (const Json& member : reply.result.array("list")) report.emplace_back().fromJson(member);
    engine::fire(done, report);
  });
}

void TeamManager::fetchTeamMatchesLeaderBoard(const TeamAsker& asker, int clanId, int page, Got<TeamMatchesLeaderBoard> done, Fn failed) {
  Body body{{"perpage", 10}, {"listtype", "all"}};
  if (clanId != 0)
    body.add("clanid", clanId);
  else
    body.add("paged", page);
  ask(account, command::teamMatchesList, body, withStandings(asker, std::move(done), std::move(failed)));
}

void TeamManager::fetchTeamTopFive(const TeamAsker& asker, bool old, Got<TeamMatchesLeaderBoard> done) {
  ask(account, command::teamMatchesList, {{"listtype", old ? "top5old" : "top5"}}, withStandings(asker, std::move(done), {}));
}

void TeamManager::buyMoreMatch(const TeamAsker& asker, Got<Reply> done) {
  if (!hasTeam()) return;
  auto answered = [this, done, errand = Errand(asker)](Reply reply) {
    if (reply.ok) {
      teamMatchesPage_.moreMatch = 1;
      team_.matchLeftCount = teamMatchesPage_.matchLeftCount = reply.result.number("matchLeftCount");
    }
    if (undecided(reply)) reply.ok = teamMatchesPage_.moreMatch;  // extra matches are sold only once, so the page shows whether they were
    if (errand.end()) engine::fire(done, reply);
  };
  auto lookAgain = [this](Fn next) {
    const auto seen = [next](const TeamMatchesPageData&) { next(); };
    fetchTeamMatchesData(account, seen, next);
  };
  ask(account, command::teamMatchAction, {{"action", "morematch"}}, answered, {.spends = true, .inDoubt = lookAgain});
}

void TeamManager::callTeamToMatches(const TeamAsker& asker, Fn done) {
  // The player's name goes in first, so that a team called "XXX" keeps its own.
  const std::string name = stringReplace(UserSettings::getInstance()->getUsername(), "%", "%%");
  const std::string text = sformat(stringReplace(tr("XXX needs you! %s is calling you for the team matches."), "XXX", name), team_.name);
  auto answered = [this, done, errand = Errand(asker)](const Reply& reply) {
    if (reply.ok) teamMatchesPage_.timeLeftToCallTeam = engine::Deadline::in(reply.result.number("lefttime"));
    if (errand.end(reply) && reply.ok) engine::fire(done);
  };
  ask(account, command::teamMatchAction, {{"action", "calltoteam"}, {"text", text}}, answered, {.once = true});
}
