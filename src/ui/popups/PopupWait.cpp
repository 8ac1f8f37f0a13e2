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
  addText(content(), {.at = {0, 85_u}}, title, look(20_u, ink::peach).within(.74_h));
  addMessage(content(), {}, message, .05_h, {290_u, 75_u});
  popup->closableByBackKey = closable;
  if (closable) addButton(content(), {.at = {150_u, .33203125_h}, .height = 47_u}, "button/close.png", [this] { close(); });
}
