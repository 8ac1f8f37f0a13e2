#include "Api.h"
#include "core/Ask.h"
#include "core/Signals.h"
#include "game/request/MatchWish.h"

void startGame() {
  startSkills();
  accountPutAside.connect(app, forgetMatchRequests);
}
