// The frames that dialogs share, and the ready question.
#pragma once

#include "DialogSimpleAlert.h"
#include "PopupBase.h"
#include "PopupConfirm.h"
#include "core/Stored.h"
#include "ui/ButtonImageWithText.h"
#include "ui/lists/CustomScrollNode.h"

class MyTextField;

struct DialogLook {
  std::string panel = "popup/com/bg-430x320.png";
  float height = .75_h;
  bool closeButton = false;
};
struct DialogFrame {  // null where there is none
  Sprite* panel = nullptr;
  Label* title = nullptr;
  ButtonImage* close = nullptr;
  Sprite* strip = nullptr;
};
struct ConfirmLook {
  std::string title, message{};
  int diamondPrice = -1, goldPrice = -1;
  bool teamStyle = false;
  bool goldTitle = false, diamondTitle = false;  // a coin or diamond beside the title
};
struct LineLook {
  std::string title, message, button, hint{};
  int maxLength = 15;
  bool masked = false;
};

// Called in `build`: panel, title and, if wanted, a cross in the corner.
DialogFrame dialogBody(PopupBase* popup, std::string title, DialogLook dialog = {});
// The frame around a scrolling list, and that list: it fills the panel and passes beneath the title.
DialogFrame listFrame(PopupBase* popup, std::string title);
void fitList(CustomScrollNode* list, const DialogFrame& frame);
template <class L = CustomScrollNode>
L* addList(const DialogFrame& frame) {
  L* list = frame.panel->parent()->add<L>();
  fitList(list, frame);
  return list;
}
// Asks for one line of text. `submit` gets it, and returns whether to close the popup.
MyTextField* lineBody(PopupBase* popup, LineLook line, std::function<bool(std::string)> submit);
void addOkButton(PopupBase* popup, std::string words = tr("Okay"));

PopupConfirm* confirm(ConfirmLook question, Fn yes, Fn no = {});

// Blinks until it has been tapped once.
ButtonImage* addInfoButton(Node* in, Vec2 at, Stored<bool> seen, std::string title, std::string message);
