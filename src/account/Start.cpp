#include "Start.h"

#include "account/links/Api.h"
#include "account/login/Api.h"
#include "core/Ask.h"
#include "core/Signals.h"

void startAccount() {
  accountPutAside.connect(app, [] { FacebookManager::getInstance()->forgetAccount(); });
  accountPutAside.connect(app, forgetPasswordInDoubt);
}
