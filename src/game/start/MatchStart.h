#pragma once

#include "MatchPlayers.h"
#include "engine/Clock.h"
#include "engine/Life.h"

namespace engine {
class Node;
}
struct Match;

// How many seconds the server may take for its next message.
namespace patience {
inline constexpr float handshake = 30;
inline constexpr float friendJoins = 150;  // the friend may still be looking at the last result
inline constexpr float firstSnapshot = 20;
}  // namespace patience

// From two known players to the kick-off: the pick of powers, the settings and the countdown.
class MatchStart {
 public:
  explicit MatchStart(Match& match);

  // In their order. A match on the device takes the same steps, without a server.
  void onAllPlayersConnected();
  void onAllPlayersFetched();
  void openPick();
  void onPopupSelectItemsClosed();
  void onEveryoneReady();
  bool onGameSettings(const Json& settings);  // false: they are incomplete
  void onEveryoneReadyStep2();
  void firstSnapshotCame();
  void startMatchCounter();
  void showCounterDigit(int value);  // 2, 1, 0 show the digits 3, 2, 1; online the host sets the pace
  void hideMatchCounter();
  void startMatch();

  void awaitServer(float seconds);  // calls the match off unless the next message comes in time
  void stop();                      // cancels the steps that are still to come
  void reset();                     // for the next match on this page

  MatchPlayers players;

 private:
  engine::Timer later(float seconds, void (MatchStart::*step)());
  void meetComputer();
  void showCupPlayers();  // on the score board
  void placeSmileyButton();
  void pointAtOwnFigure();
  void startTimedOut();
  void refreshProfile();
  void endCountdown();
  void applyKickOffFeatures();
  void reportStart() const;

  Match& match_;
  engine::Alive steps_;  // of the present match
  engine::Timer step2_, waitingOverlay_, serverLimit_;
  engine::Weak<engine::Node> digit_;
  bool picking_ = false;
};
