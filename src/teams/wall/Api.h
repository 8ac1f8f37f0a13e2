// The wall, a team's home. Players come to it through `TeamManager::openTeamPopup`.
#pragma once

class PopupBase;

PopupBase* openTeamWall(bool openMatches);  // `onWillClose` and `onClose` are the manager's
void closeTeamWall();
void startTeamInvitation();   // as the button of the open wall does; nothing without one
void removeTeamInvitation();  // from the open wall, once the server has another request of the player's, or none
void openDeepLinkWall();      // its bare backdrop, while the home page waits for the team
void closeDeepLinkWall();
