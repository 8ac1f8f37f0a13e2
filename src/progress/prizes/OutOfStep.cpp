#include "OutOfStep.h"

#include "core/Delegate.h"
#include "engine/Clock.h"
#include "store/boosters/Api.h"

void logInAnew(Alive::Token askedOn) {
  const int page = delegate()->pageState;
  if (!askedOn && page == pages::Game) return void(engine::after(account, 1, [askedOn] { logInAnew(askedOn); }));
  if (page != pages::Splash) delegate()->leaveFor("Splash", false);
}

bool outOfStep(const Reply& reply, std::string title, Alive::Token askedOn) {
  if (reply.ok) return false;
  if (undecided(reply)) {
    if (askedOn || delegate()->pageState != pages::Game) refused(reply, std::move(title));
    SpecialProductManager::getInstance()->getSpecialProductData(true);
  } else {
    logInAnew(askedOn);
  }
  return true;
}
