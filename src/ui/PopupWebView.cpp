#include "PopupWebView.h"

#include "Make.h"
#include "platform/Activity.h"

PopupWebView* PopupWebView::setUp(std::string title, std::string url) {
  title_ = std::move(title);
  url_ = std::move(url);
  return this;
}

void PopupWebView::build() {
  const Rect panel = content()->add<Sprite>({.z = -1, .height = .75_h}, "popup/com/bg-new-title2.png")->box();
  addText(content(), {.at = {0, .275_h}}, title_, look(.053125_h, ink::gold).within(.75f * panel.w));
  addButton(content(), {.at = {.48f * panel.w, .46f * panel.h}, .height = .134375_h}, "button/close.png", [this] { close(); });

  auto* page = addButton(content(), {.at = {0, -.055_h}, .width = .9f * panel.w, .height = .66f * panel.h}, "empty.png",
                         [this] { platform::openUrl(url_); });
  page->noPressScale = true;
  addText(page->holder, {}, url_, look(.035_h, {20, 60, 160}, "sourcesans.ttf").plain().within(.8f * panel.w));
  platform::openUrl(url_);
}
