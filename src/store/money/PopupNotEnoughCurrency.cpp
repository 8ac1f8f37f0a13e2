#include "PopupNotEnoughCurrency.h"

#include "Api.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "scenes/lobby/Api.h"
#include "ui/Make.h"

void openFreeRoom() {
  delegate()->match.roomType = leagueId::amateur;
  if (delegate()->pageState == pages::Menu)
    MenuScene::openRooms();
  else
    delegate()->page("Menu", {{"openPlay", "OK"}}, false);
}

PopupNotEnoughCurrency* PopupNotEnoughCurrency::setUp() {
  popup->silent = true;
  return this;
}

void PopupNotEnoughCurrency::build() {
  sound("wrong.wav");
  addHeading();
  if (message.empty()) message = diamondMode ? tr("You don't have enough diamond.") : tr("You don't have enough gold.");
  addMessage(content(), {.at = {0, -25_u}}, message, 16_u, {350_u, 60_u});
  addButton(content(), {.at = {193_u, 100_u}, .height = 47_u, .name = "close"}, "button/close.png", [this] {
    engine::fire(closeCallback);
    close();
  });

  const bool online = !delegate()->offline;
  const float aside = showFreeRoom && online ? 90_u : 0;
  if (online && !diamondMode)
    addChoice(aside, "button/green-150x50.png", tr("Buy Gold"), openMarketSoon);
  else
    addChoice(aside, "button/green-150x50.png", tr("Okay"), {});
  if (aside > 0)
    addChoice(-aside, "button/orange-150x50.png", tr("Free Room"), [] { engine::after(engine::page()->alive, .1f, openFreeRoom); });
  content()->scale(getSceneScale());
}

void PopupNotEnoughCurrency::addHeading() {
  Node* in = content();
  in->add<Sprite>({.z = -1, .height = 219_u}, diamondMode ? "popup/com/bg-blue-narrow.png" : "popup/com/bg-400x219.png");
  if (diamondMode) {
    in->add<Sprite>({.at = {-130_u, 72_u}, .height = 130_u}, "popup/notenoughgold/diamond.png");
    addText(in, {.at = {57_u, 70_u}}, tr("Not Enough Diamond"), look(24_u, ink::diamond).within(.685_h));
  } else {
    const auto* chest = in->add<Sprite>({.at = {-140_u, 50_u}, .height = 78_u}, "popup/notenoughgold/bg-gold.png");
    in->add<Sprite>({.at = {-140_u, 60_u}, .scale = .75f * chest->scale().x}, "popup/notenoughgold/gold.png");
    addText(in, {.at = {45_u, 70_u}}, tr("Not Enough Gold"), look(24_u, ink::peach).within(.685_h));
  }
}

void PopupNotEnoughCurrency::addChoice(float x, const char* picture, std::string words, Fn then) {
  auto* button = addButton(content(), {.at = {x, -95_u}, .height = 50_u}, picture, std::move(words), [this, then] {
    engine::fire(then);
    close();
  });
  button->labelFitH(15_u);
}
