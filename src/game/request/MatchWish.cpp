#include "MatchWish.h"

#include <algorithm>
#include <map>

#include "core/Delegate.h"
#include "core/Stored.h"
#include "core/Words.h"
#include "engine/Clock.h"

namespace {

constexpr int winsOnTheWall = 3;

std::map<std::string, int> requestCounts;
double lastCountReset = 0;  // minutes since the epoch

Stored<double> lastBetTime() { return Stored<double>(Of::Account, "lastGoldMultTime", 0, Key::Scrambled); }

}  // namespace

Body MatchWish::request(const std::string& friendId) const {
  return {{"fid", friendId.empty() ? "0" : friendId},
          {"time", seconds},
          {"matches", friendId.empty() ? winsOnTheWall : wins},
          {"ball", ball},
          {"goalarea", goalArea / 100.},
          {"leagueID", league},
          {"goldValue", bet},
          {"stadium", stadium}};
}

bool countRequestTo(const std::string& friendId) {
  constexpr int mostRequests = 3;
  if (engine::minutesSince(lastCountReset) > 1) {
    requestCounts.clear();
    lastCountReset = engine::wholeEpochMinutes();
  }
  ++requestCounts[friendId];
  return requestCounts[friendId] <= mostRequests;
}

void forgetMatchRequests() { requestCounts.clear(); }

void noteBet() { lastBetTime().set(engine::wholeEpochSeconds()); }

double betCooldown() { return std::max(0., delegate()->number("friendBetDelay") - engine::secondsSince(lastBetTime())); }
