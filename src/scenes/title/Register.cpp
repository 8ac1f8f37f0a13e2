#include "Register.h"

#include "TitleArt.h"
#include "account/links/Api.h"
#include "account/login/Api.h"
#include "core/AudioManager.h"
#include "core/GameManager.h"
#include "core/LocalizationManager.h"
#include "net/servers/ServerManager.h"
#include "ui/Make.h"

Ref<Node> Register::createScene() { return engine::make<Register>(); }

void Register::build() {
  sound("but1.wav");
  auto* art = content()->add<TitleArt>(LocalizationManager::getInstance()->turkish ? "logo-tr.png" : "logo-en.png");
  art->settle();
  art->sweep();
  auto button = [this](float y, const char* picture, std::string words, Fn tap) {
    addButton(content(), {.at = {0, y}, .height = 50_u}, picture, std::move(words), std::move(tap))->label->maxWidth(.35_h);
  };
  button(-45_u, "button/green-150x50.png", tr("New Player"), [] { GameManager::showRegisterDialog(false); });
  button(-105_u, "button/orange-150x50.png", tr("Log In"), [art] {
    art->stopSweep();
    openLogin([art] { art->sweep(); });
  });
}

void Register::entered() { GameServicesManager::getInstance()->checkLoginGameServicesFromMenu(); }

void Register::onBack() { ServerManager::getInstance()->backToServerList(); }
