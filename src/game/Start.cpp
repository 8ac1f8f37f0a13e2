#include "Start.h"

#include "core/Ask.h"
#include "core/Signals.h"
#include "game/ending/RobotReportPost.h"
#include "game/request/MatchWish.h"
#include "game/skills/Api.h"

void startGame() {
  RobotReportPost::get().listen();
  accountPutAside.connect(app, [] {
    PlayerSkillManager::getInstance()->forgetAccount();
    forgetMatchRequests();
  });
}
