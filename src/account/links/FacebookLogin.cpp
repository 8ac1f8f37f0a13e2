#include "FacebookLogin.h"

#include "Commands.h"
#include "core/GameManager.h"
#include "ui/popups/DialogSimpleAlert.h"

void askToLink(Alive::Token owner, const FacebookLogin& login, Done done) {
  ask(std::move(owner), command::linkAccount, {{"token", login.token}, {"facebookid", login.id}, {"facebookname", login.name}},
      std::move(done), {.overlay = true, .secret = true});
  GameManager::getInstance()->hideLoading();
}

void showFacebookFailure() {
  GameManager::getInstance()->hideLoading();
  DialogSimpleAlert::show(tr("Failed"), tr("Connection to Facebook failed or canceled."));
}
