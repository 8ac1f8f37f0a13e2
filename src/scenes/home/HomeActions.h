// Actions of the home page: of its smaller buttons, for links from other pages, and at every visit.
#pragma once

void reportHomeTap(const char* action);
void enterStore();
void showFanBoard();

void followDeepLink();
bool ledToTeam();    // whether the link leads to the team, and teams are available
void greetPlayer();  // with one offer, campaign or reward at most
