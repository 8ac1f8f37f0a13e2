#include "PlainPage.h"

#include "Delegate.h"
#include "net/ServerManager.h"
#include "ui/Make.h"

void PlainPage::build() {
  cover(content()->add<Sprite>("page/splash/bgBlue.jpg"));
  addText(content(), {.at = {0, .1_h}}, title_, look(.11_h, ink::gold));
  addButton(content(), {.at = {0, -.2_h}, .height = .16_h, .name = "servers"}, "button/orange-150x50.png", tr("Servers"),
            [] { ServerManager::getInstance()->backToServerList(); });
}

void PlainPage::onBack() { delegate()->showExitDialog(); }
