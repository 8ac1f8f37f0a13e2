#include "PopupChangeUsername.h"

#include "Login.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/OfflineProfile.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "store/money/Api.h"
#include "ui/Make.h"
#include "ui/Price.h"
#include "ui/fields/MyTextField.h"
#include "ui/popups/Dialogs.h"

namespace {

void announceNewName(Fn then) {
  sound("correct.wav");
  DialogSimpleAlert::show(tr("Success"), tr("Username has changed."), std::move(then));
}

void logInUnderNewName() {
  engine::after(engine::page()->alive, .1f, [] {
    delegate()->justLoggedIn = true;
    delegate()->page("Splash");
  });
}

}  // namespace

void PopupChangeUsername::build() {
  price = delegate()->offline ? 0 : delegate()->number("usernameChangePrice");
  priceInGold = delegate()->number("usernameChangeGold") != 0;
  const LineLook line{.title = tr("Change Username"),
                      .message = tr("Type your new username:"),
                      .button = tr("Change"),
                      .hint = tr("New Username"),
                      .maxLength = 10};
  field_ = lineBody(this, line, [this](const std::string& name) {
    submit(name);
    return false;
  });
  field_->cutToLength = true;
  auto* button = static_cast<ButtonImageWithText*>(content()->child("submit"));
  button->labelFitH(15_u);
  button->setLabelOffset({0, 2_u});
  if (price > 0) showPrice(button);
}

void PopupChangeUsername::showPrice(ButtonImageWithText* button) {
  button->setText(withPrice(tr("Change"), to_string(price)));
  button->label->maxWidth(.68f * button->size().x);
  auto* icon = button->holder->add<Sprite>({.height = 12_u}, priceInGold ? "page/purchase/goldParticle.png" : "page/store/diamond.png");
  const float halfIcon = icon->box().w / 2;
  button->setLabelOffset({-halfIcon, 3_u});
  icon->pos({button->label->box().right() + .05_h - halfIcon, 3_u});
}

void PopupChangeUsername::submit(const std::string& name) {
  if (name.empty()) return field_->flashOnce();
  const std::string tooPoor = priceInGold ? tr("You don't have enough gold to change your username.")
                                          : tr("You don't have enough diamond to change your username.");
  if (!payable({.amount = price, .diamonds = !priceInGold}, tooPoor)) return;
  auto rename = [this, name] {
    if (delegate()->offline)
      renameOffline(name);
    else
      renameOnline(name);
  };
  confirm({.title = tr("Are you sure?"), .message = tr("Your username will be changed.")}, engine::guard(alive, rename));
}

void PopupChangeUsername::renameOffline(const std::string& name) {
  OfflineProfile::getInstance()->setUsername(name);
  UserSettings::getInstance()->setUsername(name);
  close();
  announceNewName([] { delegate()->gotoCurrentGameModeScene(false); });
}

void PopupChangeUsername::renameOnline(const std::string& name) {
  renameAccount(alive, name, [this](const Reply& reply) {
    if (!refused(reply, tr("Failed"))) announceAndLogInAgain();
  });
}

void PopupChangeUsername::announceAndLogInAgain() {
  engine::after(engine::page()->alive, 3, [self = engine::Weak(this), overlay = Busy()]() mutable {
    overlay.end();
    if (self) self->close();
    announceNewName(logInUnderNewName);
  });
}
