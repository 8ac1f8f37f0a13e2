#include "PopupNewVersion.h"

#include "platform/Activity.h"
#include "ui/Make.h"

void PopupNewVersion::setUp(std::string url) {
  url_ = std::move(url);
  popup->closableByBackKey = false;
}

void PopupNewVersion::build() {
  content()->add<Sprite>({.z = -1, .height = .75_h}, "popup/com/bg-430x320.png");
  addText(content(), {.at = {0, 85_u}}, tr("A New Version Is Available"), look(20_u, ink::peach).within(.85_h));
  addText(content(), {}, tr("You need to update the game in order to continue playing."), look(.05_h).boxed({290_u, 75_u}));
  addButton(content(), {.at = {0, -.33203125_h}, .height = 50_u}, "button/green-150x50.png", tr("Update"),
            [this] { platform::openUrl(url_); });
}
