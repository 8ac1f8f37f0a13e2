#include "OutOfStep.h"

#include "core/Delegate.h"
#include "store/Api.h"

void logInAnew() {
  if (delegate()->pageState != pages::Splash) delegate()->leaveFor("Splash", false);
}

bool outOfStep(const Reply& reply, std::string title) {
  if (reply.ok) return false;
  if (undecided(reply)) {
    refused(reply, std::move(title));
    SpecialProductManager::getInstance()->getSpecialProductData(true);
  } else {
    logInAnew();
  }
  return true;
}
