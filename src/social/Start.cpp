#include "Api.h"
#include "core/Ask.h"
#include "core/Signals.h"

void startSocial() {
  accountEnded.connect(app, [] {
    NotificationManager::getInstance()->unscheduleAllNotifications();
    FriendManager::getInstance()->clearData();
  });
}
