// The wall, a team's home. Players come to it through `TeamManager::openTeamPopup`.
#pragma once

class PopupBase;

PopupBase* openTeamWall(bool openMatches);  // `TeamManager` sets its `onWillClose` and `onClose`
void closeTeamWall();
void startTeamInvitation();   // like the button of the open wall; does nothing if none is open
void removeTeamInvitation();  // removes the player's card from the wall; call it when the server has dropped the invitation
void openDeepLinkWall();      // shows the wall's bare backdrop while the home page waits for the team
void closeDeepLinkWall();
