// The wall, a team's home. Players come to it through `TeamManager::openTeamPopup`.
#pragma once

class PopupBase;

PopupBase* openTeamWall(bool openMatches);  // `onWillClose` and `onClose` are the manager's
void closeTeamWall();
void startTeamInvitation();   // like the button of the open wall; does nothing if none is open
void removeTeamInvitation();  // call it when the server has another request of the player's instead, or none
void openDeepLinkWall();      // its bare backdrop, while the home page waits for the team
void closeDeepLinkWall();
