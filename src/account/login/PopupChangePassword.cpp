#include "PopupChangePassword.h"

#include "Commands.h"
#include "core/Ask.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "ui/Dialogs.h"
#include "ui/MyTextField.h"

void PopupChangePassword::build() {
  const LineLook line{
      .title = tr("Change Password"), .message = tr("Type your new password:"), .button = tr("Change"), .hint = tr("New password")};
  field_ = lineBody(this, line, [this](const std::string& password) {
    submit(password);
    return false;
  });
  field_->cutToLength = true;
}

void PopupChangePassword::submit(const std::string& password) {
  if (password.empty()) return field_->flashOnce();
  const Fn announce = engine::guard(alive, [this] {
    close();
    DialogSimpleAlert::show(tr("Password Changed"), tr("Your password is changed successfully."));
  });
  // The answer outlives popup and page: the next login needs it.
  auto answered = [password, announce, shown = Alive::Token(alive)](const Reply& reply) {
    if (reply.ok)
      GameManager::keepLogin(std::string(UserSettings::getInstance()->username), password, GameManager::Password::Typed, announce);
    else if (shown)
      refused(reply, tr("Password Change Failed"));
  };
  ask(app, command::changePassword, {{"password", password}}, answered, {.overlay = true, .secret = true});
}
