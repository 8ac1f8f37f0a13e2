// The three bags that a team fills on weekdays.
#pragma once

class PopupBase;

PopupBase* openTeamBags();  // shows them as `TeamManager` has them, and fetches nothing
