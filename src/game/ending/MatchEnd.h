#pragma once

#include <optional>

#include "MatchResult.h"
#include "RobotReport.h"
#include "core/Busy.h"
#include "engine/Life.h"
#include "game/result/EndRecord.h"

class Json;
struct Match;

// From the result to the popup that shows it.
class MatchEnd {
 public:
  explicit MatchEnd(Match& match);

  void listen();
  void matchBegins();  // both players are known
  void reset();        // for the next match on this page

  void endGameCall(const Json& message);           // the server's message about the result
  void reportRobotResult(int score1, int score2);  // a robot match's time is up: reports it, then ends the match
  void endGameFinal();                             // the last steps; a cup match needs only these

  RobotReport robotReport;
  EndRecord record;              // of the present match; the result shows it
  bool seriesUndecided = false;  // from the first result of a series to its last

 private:
  void showSpectator(const MatchResult& result);
  void endGame(const MatchResult& result);
  void clearField();
  SideResult sideResult(int side, const MatchResult& result) const;
  void fillRecord(const MatchResult& result);
  void decideSeries(const MatchResult& result);
  void fetchRanks();
  void fetchGains(const MatchResult& result);
  void takeGains(const Json& profile, const MatchResult& result);
  void tellOpponentLeft(bool withoutPoint);
  void endGameFinalStep0();  // the team's wall
  void endGameFinalStep1();  // an advertisement
  void endGameFinalStep2();  // the popup
  void openResult();
  void returnToRoomIn(int seconds);

  Match& match_;
  engine::Alive steps_;  // of the present match
  Series series_;
  std::optional<Busy> overlay_{};  // during the last steps
};
