#include "Api.h"
#include "core/Ask.h"
#include "core/Signals.h"

void startSocial() {
  accountEnded.connect(app, [] {
    NotificationManager::getInstance()->eraseAccount();
    FriendManager::getInstance()->clearData();
  });
  accountPutAside.connect(app, [] {
    NotificationManager::getInstance()->putAccountAside();
    FriendManager::getInstance()->init();
  });
}
