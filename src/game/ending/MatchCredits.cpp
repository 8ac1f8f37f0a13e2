#include "MatchCredits.h"

#include <cmath>
#include <cstdlib>

#include "MatchResult.h"
#include "account/links/Api.h"
#include "core/RobotMatches.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "game/page/Match.h"
#include "game/skills/Api.h"
#include "game/start/MatchSettings.h"
#include "progress/bags/Api.h"
#include "progress/missions/Api.h"
#include "teams/service/Api.h"

namespace {

using Mission = DailyMissionEventType;

void credit(Mission type, int amount = 1, const std::string& text = "") {
  DailyMissionManager::getInstance()->handleEvent(type, amount, text);
}

std::string seasonRoomName(int league) {
  switch (league) {
    case leagueId::amateur:
      return "Amateur";
    case leagueId::star:
      return "Star";
    case leagueId::legend:
      return "Legend";
    case leagueId::champions:
      return "Champions";
    case leagueId::fantastic:
      return "Fantastic";
    default:
      return "";
  }
}

std::string specialRoomName(int league) {
  switch (league) {
    case leagueId::fireball:
      return "Fire Ball";
    case leagueId::randomItem:
      return "Random Item";
    case leagueId::bomb:
      return "Bomb";
    default:
      return "";
  }
}

std::string friendlyModeName(int league) {
  if (league == leagueId::noPowers) return "Arena";
  return league == leagueId::chaos ? "Chaos" : specialRoomName(league);
}

void creditSeasonWin(const Match& match, const MatchResult& result) {
  const auto [score1, score2] = result.score;
  if (score1 == 0 || score2 == 0) credit(Mission::WinSeasonWithoutConceding, 1, "Season");
  if (match.context.powersUsed == 0) credit(Mission::WinSeasonWithoutPowers);
  if (TeamManager::getInstance()->hasTeam()) credit(Mission::WinSeasonInTeam);
  credit(Mission::WinSeasonByGoalDifference, std::abs(score1 - score2), "Season");
  credit(Mission::WinSeasonMatches, 1, "Season");
  credit(Mission::GetSeasonPoints, 3);
}

void creditRoomWin(int league) {
  if (const std::string room = seasonRoomName(league); !room.empty()) credit(Mission::WinRoomMatches, 1, room);
  if (const std::string room = specialRoomName(league); !room.empty()) credit(Mission::WinSpecialRoomMatches, 1, room);
}

void creditFriendlyMatch(Match& match) {
  const MatchContext& context = match.context;
  const Json& mine = match.start.players[context.mySide].data;
  const Json& other = match.start.players[context.opponentSide()].data;
  const bool teammates = mine.flag("clan.hasclan") && mine.id("clan.clanid") == other.id("clan.clanid");
  if (context.setup.teamWallMatch || teammates) credit(Mission::PlayTeammateMatches);
  credit(Mission::PlayFriendlyMatches);
  credit(Mission::PlayTimedFriendlyMatch, context.gameSettings.number("time"),
         sformat("%d", std::lround(goalAreaOf(context.gameSettings) * 100)));
  credit(Mission::PlayFriendlyMatchesInMode, 1, friendlyModeName(std::atoi(context.param("params_leagueID").c_str())));
}

Stored<int> storedCounter(std::string name) { return Stored<int>(Of::Account, std::move(name), 0, Key::Scrambled); }

void countDown(Stored<int> counter) {
  if (counter > 0) counter.add(-1);
}

// A beginner who keeps losing is given robots again.
void countLoss() {
  constexpr int beginnerFans = 100, tooManyLosses = 5;
  Stored<int> losses = storedCounter("consecutiveLostCount");
  losses.set(UserSettings::getInstance()->getSupporters() < beginnerFans ? losses + 1 : 0);
  if (losses < tooManyLosses) return;
  losses.set(0);
  robotsToBeat().set(robotsForBeginners);
}

void countWin() {
  if (Stored<int> wins = storedCounter("winCountForShowRate"); wins < 3) wins.add(1);
  countDown(storedCounter("seasonWinsBeforeTake5"));
  storedCounter("consecutiveLostCount").set(0);
  TimedBag::bagCountChanged();
}

}  // namespace

void creditMissions(Match& match, const MatchResult& result) {
  const MatchSetup& setup = match.context.setup;
  const bool season = setup.countsForSeason();
  if (result.won == match.context.mySide) {
    if (season) creditSeasonWin(match, result);
    creditRoomWin(setup.roomType);
  } else if (result.won == 0 && season) {
    credit(Mission::TieSeasonMatches, 1, "Season");
    credit(Mission::GetSeasonPoints);
  }
  if (setup.multiplayerMatch && result.reason == MatchResult::Reason::timeUp) creditFriendlyMatch(match);
}

void creditCounters(const MatchResult& result, int mySide, bool againstRobot) {
  const StoreTogether together;
  const int mine = result.of(result.score, mySide);
  const int other = result.of(result.score, otherSide(mySide));
  const bool draw = result.won == 0;
  const bool won = result.won == mySide;
  const bool lost = !draw && !won;
  auto& services = *GameServicesManager::getInstance();
  countDown(storedCounter("countToShowFirstBundle"));
  if (againstRobot) PlayerSkillManager::getInstance()->processRobotMatchResult(int(won) - int(lost));
  if (draw) return services.onMatchTie(mine, other);

  if (won) {
    countWin();
    services.onMatchWon(mine, other);
  } else {
    countLoss();
    services.onMatchLose(mine, other);
  }
  if (!againstRobot) robotWinsInARow().set(0);
}
