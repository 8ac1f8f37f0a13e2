// The top of the wall: the team, its bag and its fans, and the buttons that the player's role allows.
#pragma once

#include "TeamBanner.h"
#include "teams/service/Records.h"

class Badge;
class PopupBase;

class WallHeader : public TeamBanner {
 public:
  WallHeader(Fn close, Fn showTeamMatches);
  void updateInfo();
  void showOnlineCount(int count);

  const CaptainType role;  // the player's, when the header was made

 private:
  void addCornerButtons(Fn close, Fn showTeamMatches);
  void addBagButton();
  void showSlogan(const std::string& slogan);
  void setUpperLeftPositions();
  void setButtonBagLabelText();
  void updateWhenClosed(PopupBase* popup);
  void openMembers();
  void openRequests();

  Label* sloganLabel_ = nullptr;
  Label* onlineLabel_ = nullptr;
  ButtonImageWithText* bagButton_ = nullptr;
  ButtonImageWithText* fansButton_ = nullptr;
  Badge* requestsBadge_ = nullptr;
  Badge* matchesLeftBadge_ = nullptr;
};
