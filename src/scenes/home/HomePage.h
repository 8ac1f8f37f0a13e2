// The page "Modes", from which every feature is reached. It places its parts, which then look after themselves.
#pragma once

#include <optional>

#include "HomeBadges.h"
#include "scenes/hub/HubPage.h"

class OnlineBoard;
class StoreSign;
class TimedBag;

class HomePage : public HubPage {
 public:
  static HomePage* running();  // null while another page is up or on its way

  HomeBadges& badges() { return *badges_; }
  StoreSign& storeSign() { return *storeSign_; }
  void updateTimers();

 private:
  void build() override;
  void entered() override;
  void leaving() override;
  void onBack() override;

  void addPodium();
  void addStoreSign();
  ButtonImage* addCornerButtons();  // returns the news button
  void addBalances();
  void updatePlayerData();
  void startOnline();

  OnlineBoard* onlineBoard_ = nullptr;
  StoreSign* storeSign_ = nullptr;
  TimedBag* timedBag_ = nullptr;
  Node* balances_ = nullptr;
  std::optional<HomeBadges> badges_;
};
