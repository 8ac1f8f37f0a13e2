#include "RobotReport.h"

#include "RobotReportPost.h"
#include "core/Version.h"
#include "game/bot/OfflineAI.h"
#include "game/local/GuardedScore.h"
#include "game/page/Match.h"

namespace {

constexpr int forfeitGoals = 3;

}  // namespace

void RobotReport::matchBegins() {
  sent_ = false;
  if (match_.context.setup.robotMatch)
    RobotReportPost::get().robotMatchBegins(body(forfeit(), false, 0));
  else
    RobotReportPost::get().otherMatchBegins();
}

void RobotReport::timeUp(std::array<int, 2> score, Done answered) { send(body(score, true, 0), std::move(answered)); }

void RobotReport::leave(Done answered) {
  const auto& computer = match_.computer.offlineAI;
  const MatchContext& context = match_.context;
  MatchResult::Pair score = guardedScore();
  const int behind = MatchResult::of(score, context.opponentSide()) - MatchResult::of(score, context.mySide);
  if (!computer || behind < forfeitGoals) score = forfeit();
  send(body(score, false, computer ? int(match_.local.secondsLeft) : 90), std::move(answered));
}

void RobotReport::send(const Body& report, Done answered) {
  sent_ = true;
  RobotReportPost::get().send(report, engine::guard(match_.alive, std::move(answered)));
}

std::array<int, 2> RobotReport::forfeit() const {
  return match_.context.mySide == 1 ? std::array{0, forfeitGoals} : std::array{forfeitGoals, 0};
}

Body RobotReport::body(std::array<int, 2> score, bool played, int timeLeft) const {
  const MatchContext& context = match_.context;
  Body report{{"type", played ? "TimeUp" : "PlayerDisconnect"},
              {"robotSide", context.opponentSide()},
              {"won", MatchResult::leader(score)},
              {"score1", score[0]},
              {"score2", score[1]},
              {"userid1", match_.start.players[1].id},
              {"userid2", match_.start.players[2].id},
              {"leagueid", context.setup.roomType},
              {"timeleft", timeLeft},
              {"bonusmatchfactor", context.setup.bonusMatchFactor},
              {"specialroom", context.setup.specialRoomMatch}};
  if (played) report.add("gameLength", context.setup.matchTime);
  return report.add("takefive", false).add(context.mySide == 1 ? "user1Version" : "user2Version", gameVersion);
}
