#pragma once

#include <array>
#include <memory>

#include "core/Page.h"

struct Match;

// The match page: it hosts a match of any kind, and the rematches that follow it.
class Game : public Page {
 public:
  static Ref<Node> createScene();
  static Game* current();                    // null unless a match page is active
  static void DEACTIVATE();                  // call it when the page is left, so that no late call reaches its match
  static void enteredBackground();           // pauses a cup match or the tutorial
  static void justCameBackFromBackground();  // ends a robot match that stood still for too long
  static bool isCurrentlyPlayingMatch();     // from the kick-off to the result; never in a cup match or the tutorial
  static bool isAtStake();                   // leaving the page now would lose a match

  Game();
  ~Game() override;
  void hideButtonsOnTop();
  void showButtonsOnTop();
  Match& match() const { return *match_; }

 protected:
  void build() override;
  void entered() override;
  void step(float dt) override;
  void leaving() override;
  void back() override;

 private:
  void deactivate();
  std::unique_ptr<Match> match_;
};

// The five on-screen controls; the settings show them, too.
struct GameButtons {
  Sprite *left = nullptr, *right = nullptr, *jump = nullptr, *kick = nullptr, *lowKick = nullptr;
  std::array<Sprite*, 5> all() const { return {left, right, jump, kick, lowKick}; }
};
GameButtons createGameButtons(Node* layer, float sceneScale);  // dimmed, at their default places
void setGameButtonPositions(const GameButtons& buttons, float sceneScale);
void enableSpecialButtons(const GameButtons& buttons);  // the festive pictures
void disableSpecialButtons(const GameButtons& buttons);
