#include "PopupSignup.h"

#include "account/links/Api.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/UserSettings.h"
#include "net/servers/ServerManager.h"
#include "ui/Make.h"
#include "ui/fields/MyTextField.h"
#include "ui/popups/Dialogs.h"

using namespace engine;

namespace {

constexpr int longestName = 11;

std::string suggestedName() {
  std::string name = delegate()->facebookName;
  if (name.empty()) name = GameServicesManager::getInstance()->gameServicesName;
  std::erase(name, ' ');
  return cut(toLower(convertUnicode(name)), longestName);
}

Body request(const std::string& name) {
  const auto& d = *delegate();
  Body body{{"username", toLower(name)}};
  if (!d.facebookToken.empty()) body.add("token", d.facebookToken).add("facebookid", d.facebookId).add("facebookname", d.facebookName);
  if (const auto& id = GameServicesManager::getInstance()->gameServicesId; !id.empty()) body.add("gameServicesId", id);
  const std::string country = UserSettings::getInstance()->getSelectedCountry();
  return body.add("country", country.empty() ? Bridge::getInstance()->getCountryCode() : country);
}

}  // namespace

PopupSignup* PopupSignup::setUp() {
  popup->closableByBackKey = false;
  return this;
}

void PopupSignup::build() {
  const float width = content()->add<Sprite>({.z = -1, .height = .75_h}, "popup/com/bg-430x320.png")->box().w;
  addText(content(), {.at = {0, 85_u}}, tr("Enter Your Username"), look(20_u, ink::peach).within(.8f * width));
  const bool twoLines = LocalizationManager::getInstance()->russian;
  const TextStyle style = look(12_u);
  auto* note = addText(content(), {.at = {0, 46_u}}, tr("( Usernames with insults will get banned )"),
                       twoLines ? style.boxed({.8f * width, 50_u}) : style.within(.9f * width));
  if (twoLines) note->anchor({.5f, .75f});

  nameField = content()->add<MyTextField>({.at = {0, -5_u}});
  nameField->maxLength = longestName - 1;  // because the field accepts one character more
  nameField->cutToLength = true;
  nameField->makeGreen();
  nameField->setFormSize(240_u, 35_u);
  nameField->input->setPlaceHolder(tr("Username"));
  if (delegate()->facebookName.empty()) nameField->enableFlash();
  nameField->input->setString(suggestedName());
  nameField->updateCursor();
  const auto send = [this] { submit(nameField->input->getString()); };
  nameField->submitOnReturn(send);
  addButton(content(), {.at = {0, -105_u}, .height = 50_u}, "button/green-150x50.png", tr("Okay"), send);
}

void PopupSignup::submit(const std::string& name) {
  if (name.empty()) {
    DialogSimpleAlert::show(tr("Register Failed"), tr("Please enter a username."));
    return;
  }
  username = name;
  ask(alive, command::signUp, request(name), [this](const Reply& reply) { answered(reply); },
      {.overlay = true, .secret = true, .once = true, .limit = 60});  // waits long, because the answer has the only password
}

void PopupSignup::answered(const Reply& reply) {
  const std::string name = reply.whole.text("username"), secret = reply.whole.text("password");
  if (reply.ok && !name.empty() && !secret.empty()) {  // without both, nobody could ever log in
    username = name;
    password = secret;
    return fire(signupCallback, this);
  }
  if (reply.silent) return ServerManager::getInstance()->giveUpOnServer();
  DialogSimpleAlert::show(tr("Register Failed"), reply.error, guard(alive, [this] { nameField->flashOnce(); }));
}
