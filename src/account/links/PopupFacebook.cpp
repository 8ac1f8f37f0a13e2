#include "PopupFacebook.h"

#include <algorithm>

#include "Api.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"

void openFacebookReward(bool connectedBefore, int gold) { openPopup<PopupFacebook>(connectedBefore, gold); }

void PopupFacebook::setUp(bool before, int gold) {
  connectedBefore = before;
  goldReward = gold;
}

void PopupFacebook::build() {
  current = this;
  content()->scale(getSceneScale() * .85f);
  const Rect panel = content()->add<Sprite>({.z = -1, .height = 315.5_u}, "popup/freegold/facebookBg.png")->box();
  addButton(content(), {.at = {panel.right() - 10_u, panel.top() - 10_u}, .height = 55_u, .name = "close"},
            "popup/videoForGold/closeButton.png", [this] { close(); });
  addHeading();
  addConnectButton();
  addText(content(), {.at = {0, -.315_h}},
          connectedBefore ? tr("You already connected your Facebook account.") : tr("Connect with your friends playing this game!"),
          look(.05_h, {247, 151, 41, 200}).shaded({0, 0, 0, 30}, {.005_h, -.005_h}).within(.88f * panel.w));
}

void PopupFacebook::addHeading() {
  const float y = .25_h;
  const TextStyle style = look(.1_h, {254, 210, 56}).shaded({0, 0, 0, 80}, {.0075_h, -.0075_h}).within(.92_h);
  auto* gold = content()->add<Sprite>({.height = connectedBefore ? .225_h : .275_h}, "popup/freegold/facebookGold.png");
  auto* title = addText(content(), {.anchor = engine::corner::left}, tr("Connect Your Facebook"), style);
  auto* reward =
      addText(content(), {.anchor = engine::corner::left, .hidden = connectedBefore}, tr("Earn %s Gold", intFormat(goldReward)), style);
  const float left = -std::max(title->box().w, reward->box().w) / 2;
  gold->pos({left - .03_h, y});
  const float x = left + gold->box().w / 2;
  title->pos({x, connectedBefore ? y : y + .065_h});
  reward->pos({x, y - .065_h});
}

void PopupFacebook::addConnectButton() {
  const Place place{.at = {0, connectedBefore ? -.06_h : -.1_h}, .height = .2_h, .scale = 1.1f, .name = "connect"};
  auto* button = addButton(content(), place, "popup/freegold/facebookButton.png", connectedBefore ? tr("Connect Again") : tr("Connect"),
                           [this] { connect(); });
  button->label->style(look(connectedBefore ? .06_h : .08_h, {61, 75, 131}).plain().within(.6f * button->size().x));
  button->setLabelOffset({.05_h, .0115_h});
  if (!connectedBefore) fx::throb(button, 1.1f, 1.15f, .3f);
}

void PopupFacebook::connect() {
  hush_.emplace();
  const bool invite = delegate()->number("facebookInvite") == 1;
  FacebookManager::getInstance()->connectToFacebook(invite ? FacebookManager::withInvite : FacebookManager::withoutInvite);
}

void PopupFacebook::connectedToFacebook(bool ok, const FacebookLogin& login) {
  PopupFacebook* self = current.get();
  if (!self) return;
  self->hush_.reset();
  engine::after(engine::page()->alive, 2, [popup = current, ok, login, overlay = Busy()]() mutable {
    overlay.end();
    if (!popup) return;
    if (!ok) return showFacebookFailure();
    askToLink(popup->alive, login, [popup](const Reply& reply) { popup->linked(reply); });
  });
}

void PopupFacebook::linked(const Reply& reply) {
  if (!reply.ok) return showFacebookFailure();
  UserSettings::getInstance()->setConnectedToFacebook();
  const std::string note =
      reply.result.flag("unlinked") ? " " + tr("Your Facebook account is unlinked from the previously linked player.") : "";
  if (connectedBefore) {
    DialogSimpleAlert::show(tr("Success"), tr("You have connected your Facebook account.") + note);
    return;
  }
  engine::after(engine::page()->alive, .5f, [] { sound("purchase.wav"); });
  GameManager::fetchProfileData();
  DialogSimpleAlert::show(tr("Success"), tr("You earned %s gold!", intFormat(goldReward)) + note);
  close();
}
