#include "Pieces.h"

#include "core/UserSettings.h"
#include "ui/Make.h"
#include "ui/popups/PopupBase.h"

ButtonImage* addCornerClose(PopupBase* popup, const char* picture) {
  return addButton(popup->popup->content, {.at = {.5_w - 30_u, .5_h - 30_u}, .height = 42.3_u, .name = "close"}, picture,
                   [popup] { popup->close(); });
}

const char* soundIcon() {
  return UserSettings::getInstance()->isMuted() ? "popup/settings/sound-closed.png" : "popup/settings/sound-open.png";
}
