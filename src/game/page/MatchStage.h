#pragma once

#include <array>
#include <initializer_list>
#include <memory>

#include "Api.h"
#include "engine/Life.h"

namespace engine {
class Particles;
}
class MenuInGame;
class MenuInGameUseItem;
class PlayerActor;
class PopupGameEnd;
class PopupSelectItems;
class ScoreBoard;
class SmileyNode;
class Stadium;

// One value for each side; the index is the side, 1 or 2.
template <class T>
struct BySide {
  std::array<T, 2> both{};
  T& operator[](int side) { return both[side == 2]; }
  const T& operator[](int side) const { return both[side == 2]; }
  auto begin() const { return both.begin(); }
  auto end() const { return both.end(); }
};

inline void setVisible(std::initializer_list<Node*> nodes, bool visible) {
  for (Node* node : nodes) node->visible(visible);
}

// The nodes of the match page, and where a place on the pitch is drawn.
class MatchStage {
 public:
  explicit MatchStage(Match& match);
  void build();

  PlayerActor* player(int side) const { return side == 2 ? player2 : player1; }
  PlayerActor* myPlayer() const;  // the left one until the side is known
  PlayerActor* opponent() const;
  Vec2 figurePlace(Vec2 field) const;
  Vec2 ballPlace(Vec2 field) const;
  void applyBallSize(float size);
  void showBall(int kind, bool special);  // kind 1 to 5
  bool hasSpecialLook(int side) const;    // that side owns the festive bundle, and the user wants to see it
  void hideReferees();
  void hideWarningSigns();

  Node* uiRoot = nullptr;  // origin in the middle of the frame; popups lie here, too
  Node* world = nullptr;   // the field, scaled to the frame
  Node *goalBackLayer = nullptr, *trailBatch = nullptr, *playersLayer = nullptr, *controlsLayer = nullptr, *effectsLayer = nullptr;

  Stadium* stadium = nullptr;
  ScoreBoard* scoreBoard = nullptr;
  MenuInGame* menuInGame = nullptr;
  MenuInGameUseItem* useItemMenu = nullptr;
  SmileyNode* smileyNode = nullptr;
  engine::Weak<PopupSelectItems> popupSelectItems;  // null in matches without powers, and for spectators
  engine::Weak<PopupGameEnd> popupGameEnd;

  PlayerActor *player1 = nullptr, *player2 = nullptr;
  BySide<Sprite*> shadows, kickEffects, warningSigns;
  BySide<Node*> referees;
  Sprite *ball = nullptr, *bombSprite = nullptr, *explosionSprite = nullptr, *ballFreezeSprite = nullptr;
  std::array<engine::TextureRef, 8> explosionPictures;
  engine::Particles *fireball = nullptr, *unfreezeParticles = nullptr;
  std::array<engine::Particles*, 4> sizeUpParticles{};
  BySide<PlayerActor*> ghosts;  // show where the server has the players; null without `Delegate::debugHead`
  Sprite* ballGhost = nullptr;

  Sprite *goalBanner = nullptr, *tutorialArrow = nullptr;
  Node* counterNode = nullptr;
  Node* pauseOverlay = nullptr;  // never shown in a cup match or the tutorial
  Label *pauseTitleLabel = nullptr, *pauseCountdownLabel = nullptr;
  Sprite* pauseSpinner = nullptr;
  Label *latencyLabel = nullptr, *watchersLabel = nullptr;
  Node* watchersNode = nullptr;
  Sprite* watchersEye = nullptr;

  float ballScale = .8f, ballOffsetY = 0, shadowScale = 1;

 private:
  Node* addFieldLayer();
  void buildMenus();
  void buildField();
  void buildBall();
  void buildGhosts();
  void buildSigns();
  void buildPauseOverlay();
  void buildLatency();
  Match& match_;
};
