#include "Api.h"

void openLiveMatches() {}
void addLiveTabs(PopupBase*, Node*, bool, Vec2) {}
void openMatchRequest(const std::string&) {}
void openTeamMatchRequest(std::function<void(int)>) {}
