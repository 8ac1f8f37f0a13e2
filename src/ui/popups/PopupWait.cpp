#include "PopupWait.h"

#include "ui/Make.h"

PopupWait* PopupWait::setUp() {
  title.clear();
  message.clear();
  popup->closableByBackKey = false;
  return this;
}

void PopupWait::build() {
  content()->add<Sprite>({.z = -1, .height = .75_h}, "popup/com/bg-430x320.png");
  addText(content(), {.at = {0, .265625_h}}, title, look(.0625_h, ink::peach).within(.74_h));
  addMessage(content(), {}, message, .05_h, {290_u, 75_u});
  popup->closableByBackKey = closable;
  if (closable) addButton(content(), {.at = {.46875_h, .33203125_h}, .height = .146875_h}, "button/close.png", [this] { close(); });
}
