// What a player without a team sees: join one, found one, or look at the leaderboard.
#pragma once

#include "store/offers/Api.h"
#include "ui/popups/PopupBase.h"

class Badge;
class ButtonImage;

class PopupTeam : public OnlyPopup<PopupTeam> {
 public:
  void setUp();

 private:
  void build() override;
  void onUserInformationFetch();  // the three choices, and the count of invitations
  void showMaintenance();
  void addInfo();
  ButtonImage* addChoice(Vec2 at, const char* picture, std::string words, float wait, Fn tap);
  void join();
  void create();
  void makeWayForForm();
  void openForm();
  void lookAgain();  // opens the wall if the player has a team by now, else this screen again

  FreeCorners corners_;
  Label* titleLabel_ = nullptr;
  Badge* badge_ = nullptr;
  ButtonImage* createButton_ = nullptr;
  ButtonImage* joinButton_ = nullptr;
  ButtonImage* leaderboardButton_ = nullptr;
  ButtonImage* closeButton_ = nullptr;
  ButtonImage* infoButton_ = nullptr;
};
