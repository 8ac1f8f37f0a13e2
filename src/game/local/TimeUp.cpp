#include "TimeUp.h"

#include "GuardedScore.h"
#include "core/AudioManager.h"
#include "core/RobotMatches.h"
#include "core/Stored.h"
#include "game/ending/MatchResult.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/ScoreBoard.h"
#include "game/page/Match.h"
#include "progress/missions/Api.h"
#include "rooms/cups/Api.h"

namespace {

bool drawIsPlayedOut(const MatchContext& context) {
  const bool stillOpen = !context.objective().failed;
  if (context.customMatch()) return context.localRules.goldenGoal && stillOpen;
  if (context.has(RoomFeature::refereeEndsAnyTime)) return false;
  return (context.setup.cupMatch && stillOpen) || context.setup.specialRoomMatch;
}

void tellOfObjective(Match& match, const std::string& title, const char* jingle, float jingleAfter) {
  match.after(jingleAfter, [jingle] { sound(jingle); });
  showCupAlert(title, match.context.objective().alertText(), engine::guard(match.alive, [&match] { match.end.endGameFinal(); }));
}

void endCupMatch(Match& match, int own, int other) {
  match.local.clearAway();

  auto* cups = ZebCupManager::getInstance();
  cups->checkIfObjectiveFailedAtEnd(own, other);
  cups->bookMatch(own, other);  // first, because many players quit the game as soon as they have won
  if (own <= other) return match.end.endGameFinal();
  if (cups->objective.failed) return tellOfObjective(match, tr("Objective Failed"), "forGoldLose.wav", .25f);

  DailyMissionManager::getInstance()->handleEvent(DailyMissionEventType::WinOfflineMatches, 1, "");
  if (!cups->objective.available) return match.end.endGameFinal();
  tellOfObjective(match, tr("Objective Completed"), "forGoldWin.wav", .1f);
}

void countRobotResult(int own, int other) {
  Stored<int> robots = robotsToBeat();
  Stored<int> winsInARow = robotWinsInARow();
  if (own < other)
    winsInARow.set(0);
  else if (own > other && robots > 0)
    robots.add(-1);
  else if (own > other)
    winsInARow.add(1);
}

}  // namespace

void timeUp(Match& match) {
  MatchContext& context = match.context;
  const MatchResult::Pair score = guardedScore();
  const int own = MatchResult::of(score, context.mySide);
  const int other = MatchResult::of(score, context.opponentSide());
  if (own == other && drawIsPlayedOut(context)) {
    match.stage.scoreBoard->makeGold();
    match.local.secondsLeft = noTimeLimit;
    return;
  }

  context.menuPaused = true;
  sound("end.wav");
  if (context.setup.cupMatch) return endCupMatch(match, own, other);
  if (context.setup.tutorialMatch) return match.tutorial.finish();
  countRobotResult(own, other);
  match.end.reportRobotResult(score[0], score[1]);
}
