#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/Json.h"
#include "core/MatchSetup.h"
#include "core/Words.h"
#include "game/local/Pitch.h"
#include "match/Rules.h"

struct ZebCupObjective;

// What all units of the page share: which match this is, which side the user plays, and how far the match has come.
struct MatchContext {
  MatchContext();  // from the match that was launched

  MatchSetup& setup;  // `delegate()->match`
  std::map<std::string, std::string> pageParams;
  std::string returnPage, returnAction;
  std::string param(const std::string& name) const;         // empty where there is none
  std::map<std::string, std::string> returnParams() const;  // `returnAction`: "OK"
  bool has(RoomFeature feature) const { return setup.has(feature); }
  bool customMatch() const;
  const ZebCupObjective& objective() const;  // outside the cups an empty one

  // ---- The field
  Vec2 stadiumExtraSize{};  // what the large stadium adds, on each side and above
  float fieldScale = 1;

  // ---- The players
  int mySide = 0;  // 1 left, 2 right; 0 until it is known
  int opponentSide() const { return otherSide(mySide); }

  // ---- The rules
  Json gameSettings;
  match::Rules localRules, onlineRules;
  const match::Rules& rules() const { return onlineRunning ? onlineRules : localRules; }
  std::vector<std::string> selectedItems;  // the user's powers in a match on the device

  // ---- How far it has come
  bool buttonsHidden = false;  // from the search to the kick-off
  bool matchFound = false, allPlayersFetched = false, everyoneReady = false;
  bool onlineRunning = false;  // the match client plays, not `LocalMatch`
  bool matchStarted = false, matchOver = false;
  bool endShown = false;  // from the result until its popup opens; the back key does nothing then
  bool backKeyExit = false, leaving = false;
  bool opponentGone = false, opponentConnectionLost = false;
  int rematchCount = 0;
  int powersUsed = 0;  // by the user

  // ---- In play
  bool ballInPlay = false;  // not between a goal and the next whistle
  bool ballSounds = true;
  static constexpr int framesAfterWhistle = 60;
  int resetFrames = 0;                 // how many of them are left
  int lastScore1 = 0, lastScore2 = 0;  // as last announced
  int score(int side) const { return side == 2 ? lastScore2 : lastScore1; }
  int lastGoalSide = 0;          // the goal that the ball went into
  bool menuPaused = false;       // by the menu, an alert or the end; only on the device
  bool connectionPause = false;  // play is held, because somebody's connection is bad
  float frameFactor = 0;         // the time of this frame, in steps of 1/60 s
};
