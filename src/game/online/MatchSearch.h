#pragma once

#include <string>

#include "engine/Clock.h"
#include "engine/Life.h"

class DialogSimpleAlert;
class Json;
class PopupConfirm;
class PopupSearchMatch;
struct Match;

// The waiting for an opponent: the search screen, the choice between a person and a robot, and the lobby's answers.
class MatchSearch {
 public:
  explicit MatchSearch(Match& match);

  void begin();     // prepares every match that is neither cup nor training
  void entered();   // the page is open: starts the first search screen's animations
  void withdraw();  // takes the search request back when the page is left

  void onEventStartWaiting();
  void makeMatchmakingRequest();
  void searchAgainWithRobot();  // the match server could not be reached
  void opponentDisconnectDuringSearch();
  void callOff(std::string title, std::string message);  // says why there is no match after all, then goes on
  bool calledOff() const;
  void closeScreen();
  void closeAlert();

  engine::Weak<PopupSearchMatch> popupSearchMatch;  // open while it exists

 private:
  void hideField();
  void forgetLastMatch();
  void openScreen();
  void latencyCheckFake();  // decides whether to ask for a person or a robot
  void warnOfSlowLine();
  void makeMatchmakingRequestAfterTest();
  void stopTimers();
  void found();
  void matchServerAssigned(const Json& push);
  void opponentToSimulate(const Json& push);

  Match& match_;
  engine::Weak<DialogSimpleAlert> searchAlert;
  engine::Weak<PopupConfirm> slowLineWarning_;
  engine::Timer nextStep_, retry_, expandOffer_;
  int searchRetries = 0;
  bool awaitMatchServer = false, awaitSimulatedOpponent = false;
  bool holdSearchActivation = true;
};
