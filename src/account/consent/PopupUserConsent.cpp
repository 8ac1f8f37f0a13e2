#include "PopupUserConsent.h"

#include "UserConsentManager.h"
#include "core/Addresses.h"
#include "core/Delegate.h"
#include "platform/Activity.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/PopupWebView.h"

using namespace engine;

namespace {

constexpr const char* termsText =
    "Quendle will collect various data from you when you use this app. Amongst other things we use that data to enable and improve the "
    "player experience in our games. We want to be sure that you know what data we collect from you, how we use it, and what rights you "
    "have to control that use. Accordingly, all of that information is set out in our Privacy Policy.\n\n"
    "Please tap to accept our Terms of Service.";

constexpr const char* consentText =
    "We respect your privacy rights and want to ensure that you have meaningful control over the way that we use your data.\n\n"
    "We may collect your data to allow us to share it with advertising networks who help us to display advertisements in our apps. Those "
    "advertisements help to keep our games free and allowing us to share your data in this way will make the advertisements more relevant "
    "to your interests. If you are happy for us to do this, then please click 'Accept' below.\n\n"
    "Please note that providing your Consent in this way will not affect the number of advertisements that you will see, only the content "
    "of those ads.";

void openPage(const std::string& title, const std::string& key) {
  const std::string address = webAddress(key);
  if (address.empty())
    DialogSimpleAlert::show(title, tr("This page is not available."));
  else
    openPopup<PopupWebView>(title, address);
}

}  // namespace

PopupUserConsent* PopupUserConsent::setUp(Notice notice) {
  notice_ = notice;
  // At the start there is nothing behind it to cover, and nothing to go back to.
  if (delegate()->pageState == pages::Intro) popup->hasOverlay = popup->closableByBackKey = false;
  return this;
}

void PopupUserConsent::build() {
  content()->scale(1.2f);  // small print needs all the room there is
  auto* background = content()->add<Sprite>({.z = -1, .height = .75_h}, "popup/com/bg-new-title2.png");
  const Vec2 panel{background->box().w, background->box().h};
  addText(content(), {.at = {0, 85_u}}, notice_ == Terms ? "Terms of Service" : "Consent Notice", look(20_u, ink::gold));
  const float logoY = .16f * panel.y;
  content()->add<Sprite>({.at = {-.42f * panel.x, logoY}, .anchor = corner::left, .height = .07f * panel.y},
                         "page/intro/quendleLogoSmall.png");
  addBody(panel);
  if (notice_ == Terms) {
    addLinks(panel, logoY);
    return addAnswer(0, "button/green-150x50.png", "Accept", [this] { close(); });
  }
  auto answer = [this](bool grant) {
    return [this, grant] {
      UserConsentManager::getInstance()->setPermissionState(grant);
      close();
    };
  };
  addAnswer(-.22f * panel.x, "button/orange-150x50.png", "Deny", answer(false));
  addAnswer(.22f * panel.x, "button/green-150x50.png", "Accept", answer(true));
}

void PopupUserConsent::addBody(Vec2 panel) {
  TextStyle style = look(.045f * panel.y).boxed({.85f * panel.x, 0}, Align::Start);
  auto* body = addText(content(), {.at = {0, -.1f * panel.y}}, notice_ == Terms ? termsText : consentText, style);
  while (body->size().y > .4f * panel.y) body->fontSize(body->style().size * .95f);
}

// Beside the logo: over the text they could not be read.
void PopupUserConsent::addLinks(Vec2 panel, float y) {
  float right = .425f * panel.x;
  auto link = [&](std::string title, std::string key) {
    auto words = make<Label>(title, look(.03f * panel.y, {138, 177, 211}));
    const Vec2 size = words->size();
    auto* button = addButton(content(), {.at = {right - size.x / 2, y}, .width = size.x, .height = 2 * size.y, .name = key}, "nothing.png",
                             [title, key] { openPage(title, key); });
    button->holder->add(std::move(words));
    right -= size.x + .03f * panel.x;
  };
  link("Terms of Service", "terms");
  link("Privacy Policy", platform::deviceLanguage() == "tr" ? "privacy-tr" : "privacy");
}

void PopupUserConsent::addAnswer(float x, const char* picture, std::string words, Fn tap) {
  auto* button = addButton(content(), {.at = {x, -108_u}, .height = 40_u}, picture, words, std::move(tap));
  button->labelFitH(17.5_u);
  button->label->maxWidth(.35_h);
  if (words == "Accept") fx::glow(button->image, 200, .5f);
}
