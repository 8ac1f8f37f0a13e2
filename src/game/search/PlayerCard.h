#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/GameManager.h"
#include "core/Words.h"

class PlayerActor;

// One side of the search screen: a figure on its stage, and what is known of the player below it.
class PlayerCard : public Node {
 public:
  struct Team {
    int flagIndex = 0;
    std::string name{};
    int id = 0;
  };
  struct Player {
    FPlayerStyle style{};
    std::string name{}, country{};
    int rank = 0, fans = 0;
    std::optional<Team> team{};
    float figureScale = 1;
  };

  explicit PlayerCard(bool user);
  void show(const Player& player);
  void setLast5Matches(const std::string& results);  // "0" lost, "1" draw, "2" won; the latest last
  void fadeLast5(int opacity);

  PlayerActor* figure = nullptr;
  Node* stats = nullptr;  // the plate below the figure; the search panel is added here to cover it

 private:
  void showRank(int rank);
  void askTeamRank(int teamId);

  Sprite *countryFlag_ = nullptr, *teamFlag_ = nullptr;
  Label *name_ = nullptr, *teamName_ = nullptr, *fans_ = nullptr, *rank_ = nullptr;
  Node* lastFive_ = nullptr;
  std::vector<Sprite*> results_;
  bool teamAsked_ = false;
};
