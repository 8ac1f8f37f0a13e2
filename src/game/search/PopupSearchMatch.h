#pragma once

#include <optional>
#include <string>

#include "PlayerCard.h"
#include "engine/Clock.h"
#include "ui/popups/PopupBase.h"

class ExpandSearch;
class PopupConfirm;
class StakePot;
class Vault;

// What the player sees while an opponent is being found, and until their match starts. The match page drives it.
// The user stands on the left, whichever side they will play on.
class PopupSearchMatch : public PopupBase {
 public:
  PopupSearchMatch();
  PopupSearchMatch* setUp();

  // Shown at the next `onChanged`.
  PlayerCard::Player user;
  std::optional<PlayerCard::Player> opponent;  // none: still searching, with changing faces
  void setRanked(bool on) { ranked_ = on; }
  void onChanged();

  // Shown at once.
  void setTitle(std::string text);
  void setSearchMinRange(int fans);
  void setSearchMaxRange(int fans);
  void setLast5Matches(const std::string& results, bool ofUser) { card(ofUser)->setLast5Matches(results); }
  void startCountdown(float seconds) { countdown_ = engine::Deadline::in(seconds); }

  // The steps, in their order.
  void activate();
  void showFullSearchButton();
  void hideFullSearchButton();
  void foundStep1();  // there is an opponent
  void animateTeamLeagueVS();
  void foundStep2();  // both players are known
  void foundBonusMatch();

  PlayerActor* figure(bool ofUser) const { return card(ofUser)->figure; }

 private:
  void build() override;
  void step(float dt) override;
  PlayerCard* card(bool ofUser) const { return ofUser ? userCard_ : opponentCard_; }
  void addEmblem(bool sponsored);
  void addSearchPanel();
  void switchFansToLast5(float delay);
  void swingInTeamFlag(int flagIndex, bool ofUser);
  Vault* createBank();

  std::string title_;
  int minRange_ = 0, maxRange_ = 0;
  engine::Deadline countdown_;
  float shuffleClock = 0;
  bool ranked_ = false, playersKnown_ = false, teamFlagsShown_ = false, bonusShown_ = false;

  Sprite* background_ = nullptr;
  Node *flag_ = nullptr, *root_ = nullptr, *emblem_ = nullptr, *searchPanel_ = nullptr;
  Label *titleLabel_ = nullptr, *minLabel_ = nullptr, *maxLabel_ = nullptr;
  PlayerCard *userCard_ = nullptr, *opponentCard_ = nullptr;
  StakePot* pot_ = nullptr;  // in place of the emblem
  engine::Weak<ExpandSearch> expandSearch_;
  engine::Weak<PopupConfirm> expandSearchConfirm;
};
