#include "DialogSimpleAlert.h"

#include "ui/Make.h"

DialogSimpleAlert* DialogSimpleAlert::show(std::string title, std::string message, Fn closed) {
  auto* alert = (new DialogSimpleAlert)->setUp();
  alert->setTitle(std::move(title));
  alert->setMessage(std::move(message));
  if (closed) alert->onClose(std::move(closed));
  alert->openAndForget();
  return alert;
}

DialogSimpleAlert* DialogSimpleAlert::setUp() {
  buttonTitle_ = tr("Okay");
  return this;
}

void DialogSimpleAlert::setTitle(std::string text) {
  title_ = std::move(text);
  if (popup->isOpen()) titleLabel->text(title_);
}

void DialogSimpleAlert::setMessage(std::string text) {
  message_ = std::move(text);
  if (popup->isOpen()) messageLabel->text(message_);
}

void DialogSimpleAlert::setButtonTitle(std::string text) {
  buttonTitle_ = std::move(text);
  if (popup->isOpen()) button->setText(buttonTitle_);
}

void DialogSimpleAlert::build() {
  content()->add<Sprite>({.z = -1, .height = .75_h}, blueStyle ? "popup/com/bg-blue.png" : "popup/com/bg-430x320.png");
  titleLabel = addText(content(), {.at = {0, 85_u}}, title_, look(18_u, ink::peach).within(.8_h));
  messageLabel = addMessage(content(), {}, message_, blueStyle ? .0475_h : .05_h, {290_u, 116_u});
  button = addButton(content(), {.at = {0, -.33203125_h}, .height = 50_u},
                     blueStyle ? "button/orange-150x50.png" : "button/green-150x50.png", buttonTitle_, [this] { close(); });
  button->label->maxWidth(.35_h);
}
