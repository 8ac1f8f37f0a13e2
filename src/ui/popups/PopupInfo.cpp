#include "PopupInfo.h"

#include "ui/Make.h"

PopupInfo* PopupInfo::show(std::string title, std::string message) {
  auto* info = (new PopupInfo)->setUp();
  info->setTitle(std::move(title));
  info->setMessage(std::move(message));
  info->openAndForget();
  return info;
}

PopupInfo* PopupInfo::setUp() {
  buttonTitle_ = tr("Okay");
  return this;
}

void PopupInfo::setTitle(std::string text) {
  title_ = std::move(text);
  if (popup->isOpen()) titleLabel->text(title_);
}

void PopupInfo::setMessage(std::string text) {
  message_ = std::move(text);
  if (!popup->isOpen()) return;
  messageLabel->text(message_);
  determineFontSizeForArea();
}

void PopupInfo::setButtonTitle(std::string text) {
  buttonTitle_ = std::move(text);
  if (popup->isOpen()) button->setText(buttonTitle_);
}

void PopupInfo::build() {
  content()->add<Sprite>({.z = -1, .height = .75_h}, "popup/com/popup-info.png");
  titleLabel = addText(content(), {.at = {0, .25_h}}, title_,
                       look(.075_h, {109, 92, 80}).shaded({255, 255, 255, 100}, {.005_h, -.005_h}).within(.7_h));
  auto style = look(12_u, {81, 81, 81}, "sourcesans.ttf").shaded({255, 255, 255, 50}, {.003_h, -.003_h});
  messageLabel = addText(content(), {.at = {0, -10_u}}, message_, style.boxed({265_u, 0}, engine::Align::Center, engine::Align::Start));
  determineFontSizeForArea();
  button = addButton(content(), {.at = {0, -.33203125_h}, .height = 45_u}, "button/orange-150x50.png", buttonTitle_, [this] { close(); });
}

void PopupInfo::determineFontSizeForArea() {
  // Stops at about a third of the size, because a text may have more line breaks of its own than there is room for.
  for (int tries = 0; messageLabel->lines() > 8 && tries < 20; ++tries) messageLabel->fontSize(messageLabel->style().size * .95f);
}
