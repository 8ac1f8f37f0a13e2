#include "PopupChangePassword.h"

#include "Login.h"
#include "ui/fields/MyTextField.h"
#include "ui/popups/Dialogs.h"

void PopupChangePassword::build() {
  const LineLook line{
      .title = tr("Change Password"), .message = tr("Type your new password:"), .button = tr("Change"), .hint = tr("New password")};
  field_ = lineBody(this, line, [this](const std::string& password) {
    submit(password);
    return false;
  });
  field_->takePasswords();
}

void PopupChangePassword::submit(const std::string& password) {
  if (password.empty()) return field_->flashOnce();
  changePassword(alive, password, [this](const Reply& reply) {
    if (refused(reply, tr("Password Change Failed"))) return;
    close();
    DialogSimpleAlert::show(tr("Password Changed"), tr("Your password is changed successfully."));
  });
}
