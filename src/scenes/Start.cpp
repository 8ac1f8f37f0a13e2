#include "Start.h"

#include "core/Ask.h"
#include "core/Signals.h"
#include "scenes/home/HomeBadges.h"
#include "scenes/lobby/NewsStrip.h"

void startScenes() {
  accountPutAside.connect(app, HomeBadges::forgetAccount);
  accountPutAside.connect(app, forgetNewsLine);
}
