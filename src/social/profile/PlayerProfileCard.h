// A player at a glance: figure, name, rank, points, fans, results and skills.
#pragma once

#include <array>

#include "core/Words.h"

class PlayerActor;
struct FPlayerStyle;

// `in->add<PlayerProfileCard>({.at = ...})->setUp(true)` shows the player as stored; the setters show another.
class PlayerProfileCard : public Node {
 public:
  PlayerProfileCard* setUp(bool ownCard);                 // only the own card's skills can be tapped
  void updateData();                                      // from the stored profile
  void onClick(Fn fn) { clickCallback = std::move(fn); }  // on the figure
  void onClickStats(Fn fn) { statsCallback = std::move(fn); }

  void setName(const std::string& name);
  void setCountry(const std::string& code);
  void setRank(int rank);  // 0: none
  void setPoints(int points);
  void setFans(int fans);
  void setWin(int count);
  void setLose(int count);
  void setDraw(int count);
  void setAvg(int average);
  void setFigure(const FPlayerStyle& style, int sizeLevel);

  std::array<Label*, 4> skillLevelLabels{};  // in the order of `SkillType`
  PlayerActor* figure = nullptr;

 private:
  void addPlates();
  void addCounts();
  void addSkills(bool ownCard);
  void updateSkills();
  void addTapArea(Rect area, const char* name, const Fn& callback);

  Node* stand_ = nullptr;  // under the figure
  Fn clickCallback;
  Fn statsCallback;
  Label* nameLabel = nullptr;
  Label* pointsLabel = nullptr;
  Label* fansLabel = nullptr;
  Label* rankLabel = nullptr;
  Label* winLabel = nullptr;
  Label* loseLabel = nullptr;
  Label* drawLabel = nullptr;
  Label* avgLabel = nullptr;
  Sprite* flag = nullptr;
};
