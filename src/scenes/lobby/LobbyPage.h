// The page "Menu", where online play begins: the two ways to a match, the player's card, and what goes on at the server.
#pragma once

#include "scenes/hub/HubPage.h"

class Json;
class LiveMatchesBoard;
class PlayerProfileCard;

class LobbyPage : public HubPage {
 public:
  static bool running();

 private:
  void build() override;
  void entered() override;
  void leaving() override;
  void onBack() override;

  void addCard();
  void addPlayButtons();
  void addBoard();
  void addFoot();
  void fetchSeasonData();
  void showSeason(const Json& state);
  static void followLinks();

  LiveMatchesBoard* liveBoard = nullptr;
  PlayerProfileCard* profileCard = nullptr;
  Label* onlineCountLabel = nullptr;
};
