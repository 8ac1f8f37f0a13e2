#include "OutOfStep.h"

#include "core/Delegate.h"
#include "core/GameManager.h"

void logInAnew() {
  if (delegate()->pageState != pages::Splash) delegate()->leaveFor("Splash", false);
}

bool outOfStep(const Reply& reply, std::string title) {
  if (reply.ok) return false;
  if (reply.silent) {
    refused(reply, std::move(title));
    GameManager::fetchProfileData();
  } else {
    logInAnew();
  }
  return true;
}
