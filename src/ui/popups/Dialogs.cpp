#include "Dialogs.h"

#include "PopupInfo.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"
#include "ui/fields/MyTextField.h"

using namespace engine;

DialogFrame dialogBody(PopupBase* popup, std::string title, DialogLook dialog) {
  Node* in = popup->popup->content;
  in->scale(getSceneScale());
  DialogFrame frame;
  frame.panel = in->add<Sprite>({.z = -1, .height = dialog.height}, dialog.panel);
  const Rect panel = frame.panel->box();
  frame.title =
      addText(in, {.at = {0, .2656_h}}, std::move(title), look(20_u, ink::gold).within(panel.w * (dialog.closeButton ? .74f : .8f)));
  if (dialog.closeButton)
    frame.close =
        addButton(in, {.at = {panel.w * .48f, panel.h * .46f}, .height = .147_h}, "button/close.png", [popup] { popup->close(); });
  return frame;
}

DialogFrame listFrame(PopupBase* popup, std::string title) {
  Node* in = popup->popup->content;
  in->scale(getSceneScale() * getSceneScale());
  DialogFrame frame;
  frame.panel = in->add<Sprite>({.z = -1, .height = .82_h}, "popup/team/smiley-bg.png");
  frame.panel->scale(frame.panel->scale() * Vec2{1.15f, 1});
  const Rect panel = frame.panel->box();
  in->add<Sprite>({.z = 100}, "popup/selectCountry/bgBorder.png")->scale(frame.panel->scale());
  frame.strip = in->add<Sprite>({.at = {0, panel.top()}, .z = 90, .anchor = corner::top}, "popup/team/smiley-bg-top.png");
  frame.strip->fitWidth(panel.w);
  auto style = look(.07_h, ink::gold).within(panel.w * .45f);
  const float middle = frame.strip->box().center().y - .005_h;
  frame.title = addText(in, {.at = {panel.x + .055_h, middle}, .z = 95, .anchor = corner::left}, std::move(title), style);
  frame.close = addButton(in, {.at = {panel.right() - 10_u, panel.top() - 12_u}, .z = 105, .height = .147_h}, "button/close.png",
                          [popup] { popup->close(); });
  return frame;
}

void fitList(CustomScrollNode* list, const DialogFrame& frame) {
  const Rect panel = frame.panel->box();
  const float title = frame.strip->box().h;
  list->init(clipShape(panel.w * .97f, panel.h * .97f), -title - 4_u, 10_u);
  list->setDisabledSpaceFromTop(title);
}

MyTextField* lineBody(PopupBase* popup, LineLook line, std::function<bool(std::string)> submit) {
  Node* in = popup->popup->content;
  dialogBody(popup, std::move(line.title), {.panel = "popup/com/bg-new-title2.png", .closeButton = true});
  addMessage(in, {.at = {0, 20_u}}, std::move(line.message), .05_h, {290_u, 75_u});
  auto* field = in->add<MyTextField>({.at = {0, -20_u}});
  field->maxLength = line.maxLength;
  field->setFormSize(220_u, 30_u);
  field->input->setPlaceHolder(std::move(line.hint));
  field->input->setSecureTextEntry(line.masked);
  if (line.masked) field->takePasswords();
  const auto send = [=] {
    if (submit(field->input->getString())) popup->close();
  };
  field->submitOnReturn(send);
  addButton(in, {.at = {0, -.33203125_h}, .height = 50_u, .name = "submit"}, "button/green-150x50.png", std::move(line.button), send);
  in->scale(getSceneScale() * 1.2f);
  return field;
}

void addOkButton(PopupBase* popup, std::string words) {
  addButton(popup->popup->content, {.at = {0, -.332_h}, .height = .156_h}, "button/green-150x50.png", std::move(words),
            [popup] { popup->close(); });
}

PopupConfirm* confirm(ConfirmLook question, Fn yes, Fn no) {
  auto* popup = (new PopupConfirm)->setUp();
  popup->setTitle(std::move(question.title));
  popup->setMessage(std::move(question.message));
  popup->diamondPrice = question.diamondPrice;
  popup->goldPrice = question.goldPrice;
  popup->teamStyle = question.teamStyle;
  popup->goldTitle = question.goldTitle;
  popup->diamondTitle = question.diamondTitle;
  popup->onYes([yes = std::move(yes)](PopupConfirm*) { fire(yes); });
  if (no) popup->onNo([no = std::move(no)](PopupConfirm*) { no(); });
  popup->openAndForget();
  return popup;
}

ButtonImage* addInfoButton(Node* in, Vec2 at, Stored<bool> seen, std::string title, std::string message) {
  constexpr int quiet = 80;
  auto* button = addButton(in, {.at = at, .height = 50_u}, "nothing.png", nullptr);
  auto* icon = button->holder->add<Sprite>({.height = 20_u}, "popup/rooms/infoIcon.png");
  icon->opacity(quiet);
  if (!seen) icon->run(forever(sequence(fadeTo(255, .25f), fadeTo(25, .25f))));
  button->onTap([icon, seen, title, message](ButtonImage*) mutable {
    seen = true;
    icon->stopActions();
    icon->opacity(quiet);
    PopupInfo::show(title, message);
  });
  return button;
}
