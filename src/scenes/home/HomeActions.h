// What the home page sets going: for its smaller buttons, for the page that led here, and at every visit.
#pragma once

void reportHomeTap(const char* action);
void enterStore();
void showFanBoard();

void followDeepLink();
bool ledToTeam();    // by that link, and there are teams to go to
void greetPlayer();  // with one offer, campaign or reward at most
