#pragma once

#include "EndRecord.h"

class PlayerActor;

// The layout of a result: title, score, both players, and the statistics or the standing of a series.
class EndView : public Node {
 public:
  struct Side {
    PlayerActor* figure = nullptr;
    Label* score = nullptr;
    Label* secondLine = nullptr;  // rank or team
    Label* allWins = nullptr;     // in all matches between the two; only in a series for stakes
  };
  struct Row {
    Label* value = nullptr;
    Node* deltaGroup = nullptr;
    Sprite* arrow = nullptr;
    Label* delta = nullptr;
  };
  enum class Trend { Up, Down, Level };

  EndView(const EndRecord& record, const MatchSetup& match);
  void updateRanks();
  void showAllWins(int own, int opponent);
  static void showValue(const Row& row, const StatRow& stat, int counted);  // `counted`: how much of the change is added so far
  Trend trend(int delta) const;
  static void showDelta(Row& row, Trend trend, int delta);
  int prizeShown() const;  // half the pot after a draw

  const EndRecord& record;
  const Pot pot;
  Sprite* background = nullptr;
  Node* figuresGroup = nullptr;  // the players, who stay while the pot is poured
  Node* content = nullptr;       // within it: all else
  Label* titleLabel = nullptr;
  Label* rewardLabel = nullptr;  // null without stakes
  Side own;
  Side opponent;
  Row gold;  // a series has no rows
  Row fans;
  Row points;

 private:
  void addTitle(const MatchSetup& match);
  void addScore(const MatchSetup& match);
  void addPlayer(Side& side, bool isOwn);
  void addSeries(bool withHistory);
  void addStats(const MatchSetup& match);
  void addRow(Row& row, float y);
  void showDeltas(const MatchSetup& match);
  void addRewardArea();

  const bool teamLeague_;
};
