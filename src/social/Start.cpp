#include "Start.h"

#include "core/Ask.h"
#include "core/Signals.h"
#include "social/friends/Api.h"
#include "social/news/Api.h"
#include "social/news/ComeBacks.h"

void startSocial() {
  accountEnded.connect(app, [] { NotificationManager::getInstance()->unscheduleAllNotifications(); });
  accountPutAside.connect(app, [] {
    NotificationManager::getInstance()->putAccountAside();
    ComeBacks::get().putAccountAside();
    FriendManager::getInstance()->init();
  });
}
