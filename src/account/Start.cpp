#include "Api.h"
#include "account/login/Rename.h"
#include "core/Signals.h"

void startAccount() {
  accountPutAside.connect(app, [] { FacebookManager::getInstance()->forgetAccount(); });
  accountPutAside.connect(app, abandonRename);
  splashEntered.connect(app, abandonRename);
}
