#include "PopupLogin.h"

#include "Login.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/LocalizationManager.h"
#include "net/SocketTCP.h"
#include "net/servers/ServerManager.h"
#include "ui/Make.h"
#include "ui/fields/MyTextField.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {
constexpr const char* group = "PopupLogin";
}

void PopupLogin::build() {
  active = this;
  content()->scale(getSceneScale() * 1.2f);
  content()->add<Sprite>({.z = -1, .height = .75_h}, "popup/com/bg-new.png");
  addButton(content(), {.at = {155_u, 87_h / 256}, .height = 47_u}, "button/close.png", [this] { close(); });
  content()->add<Sprite>({.at = {0, -.2_h}, .height = .24_h}, LocalizationManager::getInstance()->turkish ? "logo-tr.png" : "logo-en.png");
  usernameField = addField(.25_h, tr("Username"));
  passwordField = addField(50_u, tr("Password"));
  passwordField->input->setSecureTextEntry(true);
  passwordField->takePasswords();
  const auto send = [this] { submit(toLower(usernameField->input->getString()), passwordField->input->getString()); };
  passwordField->submitOnReturn(send);
  auto* signIn = addButton(content(), {.at = {0, 5_u}, .width = 160_u, .height = 45_u}, "button/green-150x50.png", tr("Sign In"), send);
  signIn->labelFitH(.05_h);
  signIn->setLabelOffset({0, 2_u});
  signIn->pressScale = .95f;
}

MyTextField* PopupLogin::addField(float y, std::string hint) {
  auto* field = content()->add<MyTextField>({.at = {0, y}});
  field->setFormSize(160_u, 25_u);
  field->input->setPlaceHolder(std::move(hint));
  return field;
}

void PopupLogin::submit(std::string name, std::string secret) {
  if (name.empty()) usernameField->flashOnce();
  if (secret.empty()) passwordField->flashOnce();
  if (name.empty() || secret.empty()) return;
  connecting_ = Busy();
  username = std::move(name);
  password = std::move(secret);
  auto& lobby = *delegate()->mainSocket;
  lobby.removeConnectionListeners(group);
  lobby.listenConnection(SocketTCP::Connected, group, engine::guard(alive, [this] { logIn(); }));
  ServerManager::getInstance()->getNewServer();
}

void PopupLogin::logIn() {
  delegate()->mainSocket->removeConnectionListeners(group);
  connecting_.reset();
  ask(alive, command::login, loginRequest(username, password), [this](const Reply& reply) { answered(reply); },
      {.overlay = true, .secret = true});
}

void PopupLogin::answered(const Reply& reply) {
  if (reply.ok)
    GameManager::keepLogin(username, password, GameManager::Password::Typed, GameManager::loggedInManually);
  else if (reply.silent)
    ServerManager::getInstance()->giveUpOnServer();
  else if (undecided(reply))
    DialogSimpleAlert::show(tr("Server Maintenance"),
                            tr("We are working for a better gameplay experience. Please try again in a short while."));
  else if (const std::string former = formerPassword(password); former != password) {
    password = former;
    logIn();
  } else {
    DialogSimpleAlert::show(tr("Login Failed"), reply.error);
  }
}
