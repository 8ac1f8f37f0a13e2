#pragma once

#include "Api.h"
#include "ConnectionHold.h"
#include "FigureMoves.h"
#include "Goals.h"
#include "Hints.h"
#include "MatchContext.h"
#include "MatchControls.h"
#include "MatchMenus.h"
#include "MatchPowers.h"
#include "MatchStage.h"
#include "MatchView.h"
#include "WastingReferee.h"
#include "engine/Clock.h"
#include "game/ending/MatchEnd.h"
#include "game/ending/MatchExit.h"
#include "game/ending/Rematch.h"
#include "game/local/BallPhysics.h"
#include "game/local/ComputerOpponent.h"
#include "game/local/CupOpening.h"
#include "game/local/LocalMatch.h"
#include "game/local/TutorialCourse.h"
#include "game/online/MatchChat.h"
#include "game/online/MatchLink.h"
#include "game/online/MatchSearch.h"
#include "game/online/OnlineMatch.h"
#include "game/start/MatchStart.h"

// Where the units of the match page meet: each reaches the others through it. Constructors mustn't, because not all units exist yet.
struct Match {
  explicit Match(Game& game) : page(game), alive(Alive::under(game.alive)) {}
  engine::Timer after(float seconds, Fn fn) { return engine::after(alive, seconds, std::move(fn)); }

  Game& page;
  Alive alive;  // owns every request, push and timer; ends as soon as another page is asked for
  MatchContext context;
  BallPhysics ball;

  // ---- Every match
  MatchStage stage{*this};
  MatchView view{*this};
  MatchMenus menus{*this};
  MatchControls controls{*this};
  Goals goals{*this};
  MatchPowers powers{*this};
  WastingReferee wastingReferee{*this};
  FigureMoves moves{*this};
  Hints hints{*this};
  ConnectionHold hold{*this};

  // ---- On the device
  LocalMatch local{*this};
  ComputerOpponent computer{*this};
  CupOpening cup{*this};
  TutorialCourse tutorial{*this};

  // ---- With the servers, and from the result on
  MatchSearch search{*this};
  MatchLink link{*this};
  MatchStart start{*this};
  OnlineMatch online{*this};
  MatchChat chat{*this};
  MatchEnd end{*this};
  Rematch rematch{*this};
  MatchExit exit{*this};
};
