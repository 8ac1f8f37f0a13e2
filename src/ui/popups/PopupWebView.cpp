#include "PopupWebView.h"

#include "platform/Activity.h"
#include "ui/Make.h"

PopupWebView* PopupWebView::setUp(std::string title, std::string url) {
  title_ = std::move(title);
  url_ = std::move(url);
  return this;
}

void PopupWebView::build() {
  const Rect panel = content()->add<Sprite>({.z = -1, .height = .75_h}, "popup/com/bg-new-title2.png")->box();
  addText(content(), {.at = {0, .275_h}}, title_, look(17_u, ink::gold).within(.75f * panel.w));
  addButton(content(), {.at = {.48f * panel.w, .46f * panel.h}, .height = 43_u}, "button/close.png", [this] { close(); });

  auto* link = addButton(content(), {.at = {0, -.055_h}, .width = .88f * panel.w, .height = .12_h}, "form/form.png",
                         [this] { platform::openUrl(url_); });
  addText(link->holder, {.at = {-.05f * panel.w, 0}}, url_, look(.035_h, ink::white, "sourcesans.ttf").within(.7f * panel.w));
  link->holder->add<Sprite>({.at = {.38f * panel.w, 0}, .height = .08_h}, "button/enter.png");
  platform::openUrl(url_);
}
