// What the framed team screens add to the kit's `listFrame`.
#pragma once

#include "teams/service/Records.h"
#include "ui/popups/Dialogs.h"

class ButtonImageWithText;

inline constexpr int longestTeamName = 15;  // bytes
inline constexpr int longestSlogan = 21;

DialogFrame centredFrame(PopupBase* popup, std::string title);
ButtonImageWithText* addFootButton(const DialogFrame& frame, float shareOfHeight, std::string words, Fn tap);

// The count of members, and the rank. A tap on the rank opens the leaderboard at this team. The origin is at the left end.
class TeamFigures : public Node {
 public:
  explicit TeamFigures(const Team& team);
  Label* membersLabel = nullptr;
};

// Fetches the team, and shows its sheet in place of the list until that closes.
void showSheetOver(PopupBase* list, int teamId);
void hideWhileOpen(PopupBase* hidden, PopupBase* open);

void showRefusal(std::string title, std::string message);  // an alert that opens with the sound of a wrong move
