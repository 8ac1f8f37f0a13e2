#include "FacebookLogin.h"

#include "Commands.h"
#include "ui/popups/DialogSimpleAlert.h"

void askToLink(Alive::Token owner, const FacebookLogin& login, Done done, bool overlay) {
  ask(std::move(owner), command::linkAccount, {{"token", login.token}, {"facebookid", login.id}, {"facebookname", login.name}},
      std::move(done), {.overlay = overlay, .secret = true});
}

void showFacebookFailure() { DialogSimpleAlert::show(tr("Failed"), tr("Connection to Facebook failed or canceled.")); }
