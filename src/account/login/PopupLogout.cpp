#include "PopupLogout.h"

#include "Api.h"
#include "Login.h"
#include "PopupChangePassword.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "ui/Make.h"
#include "ui/fields/MyTextField.h"
#include "ui/popups/Dialogs.h"

void PopupLogout::build() {
  const DialogFrame frame = dialogBody(this, tr("My Account"), {.panel = "popup/com/bg-new-title.png", .closeButton = true});
  frame.title->pos({0, 93_u});
  frame.close->pos({150_u, 85_h / 256});
  content()->scale(getSceneScale() * 1.2f);
  content()->add<Sprite>({.at = {0, -.015_h}, .height = .46_h}, "popup/account/overlay.png");
  addRow(42_u, tr("Username:"), UserSettings::getInstance()->getUsername());
  addRow(7_u, tr("Password:"), "••••••••");
  addAction(-75_u, tr("Change Password"), [this] {
    openPopup<PopupChangePassword>();
    close();
  });
  addAction(75_u, tr("Logout"), [this] { askForPassword(); });
}

void PopupLogout::addRow(float y, std::string caption, std::string value) {
  addText(content(), {.at = {-130_u, y}, .anchor = engine::corner::left}, std::move(caption), look(14_u, ink::gold).within(124_u));
  addText(content(), {.at = {0, y}, .anchor = engine::corner::left}, std::move(value), look(14_u).within(132_u));
}

void PopupLogout::addAction(float x, std::string words, Fn tap) {
  auto* button = addButton(content(), {.at = {x, -.15_h}, .height = .125_h}, "button/green-150x50.png", std::move(words), std::move(tap));
  button->labelFitH(11_u);
  button->label->maxWidth(.285_h);
  button->setLabelOffset({0, 2.25_u});
}

void PopupLogout::askForPassword() {
  popup->setHiddenByOwner(true);
  openPopup<PopupLogoutEnterPassword>()->onClose(engine::guard(alive, [this] { popup->setHiddenByOwner(false); }));
}

void PopupLogoutEnterPassword::build() {
  const LineLook line{
      .title = tr("Logout"), .message = tr("Type your password:"), .button = tr("Logout"), .hint = tr("Password"), .masked = true};
  field_ = lineBody(this, line, [this](const std::string& password) {
    submit(password);
    return false;
  });
}

void PopupLogoutEnterPassword::submit(const std::string& password) {
  if (password.empty()) return field_->flashOnce();
  if (mustKeepSession()) return;
  const UserSettings& user = *UserSettings::getInstance();
  if (user.passwordMatches(password) || user.passwordMatches(formerPassword(password))) return GameManager::loggedOut();
  DialogSimpleAlert::show(tr("Wrong Password"),
                          tr("You need to enter your current password to be able to logout. The password you entered does not match."));
}
