#include "Api.h"
#include "account/login/LoginChanges.h"
#include "core/Signals.h"

void startAccount() {
  accountPutAside.connect(app, [] { FacebookManager::getInstance()->forgetAccount(); });
  accountPutAside.connect(app, abandonLoginChanges);
  splashEntered.connect(app, abandonLoginChanges);
}
