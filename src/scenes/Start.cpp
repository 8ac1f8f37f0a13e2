#include "Start.h"

#include "core/Ask.h"
#include "core/Signals.h"
#include "scenes/home/HomeBadges.h"
#include "scenes/lobby/NewsStrip.h"

void startScenes() {
  splashEntered.connect(app, HomeBadges::askAtNextVisit);
  accountPutAside.connect(app, HomeBadges::forgetAccount);
  accountPutAside.connect(app, forgetNewsLine);
}
