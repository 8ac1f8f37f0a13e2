#include "Api.h"
#include "PopupLogin.h"
#include "PopupSignup.h"
#include "PopupTutorialEnd.h"

void openLogin(Fn closed) { openPopup<PopupLogin>()->onClose(std::move(closed)); }
void openSignup(std::function<void(std::string, std::string)> signedUp) {
  openPopup<PopupSignup>()->onSignup([signedUp = std::move(signedUp)](PopupSignup* popup) { signedUp(popup->username, popup->password); });
}
void openTutorialEnd() { openPopup<PopupTutorialEnd>(); }
