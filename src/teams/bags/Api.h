// The three bags that a team fills on weekdays.
#pragma once

class PopupBase;

PopupBase* openTeamBags();  // as the manager has them; it fetches nothing
