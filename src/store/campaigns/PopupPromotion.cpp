#include "PopupPromotion.h"

#include "Api.h"
#include "Commands.h"
#include "core/Ask.h"
#include "core/GameManager.h"
#include "ui/fields/MyTextField.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/Dialogs.h"

PopupBase* openPromotion() { return openPopup<PopupPromotion>(); }

void PopupPromotion::build() {
  const LineLook line{
      .title = tr("Promotion"), .message = tr("Enter your promotion code:"), .button = tr("Submit"), .hint = tr("Promotion Code")};
  field_ = lineBody(this, line, [this](std::string code) {
    submit(code);
    return false;
  });
}

void PopupPromotion::submit(const std::string& code) {
  if (code.empty()) return field_->flashOnce();
  auto answered = [this](const Reply& reply) {
    if (undecided(reply) && refused(reply, tr("Failed!"))) return;  // the code stays for another try
    close();
    if (reply.ok) {
      GameManager::fetchProfileData();
      DialogSimpleAlert::show(tr("Success!"), reply.result.text("message"));
    } else {
      DialogSimpleAlert::show(tr("Failed!"), reply.error);
    }
  };
  ask(alive, command::promotionCode, {{"code", code}}, answered, {.overlay = true, .spends = true});
}
