#include "TopBar.h"

#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "engine/Clock.h"
#include "social/boards/Api.h"
#include "ui/CurrencyBar.h"
#include "ui/Make.h"

namespace {

Rect signFrame(int frame) { return {float(150 * (frame % 2)), float(75 * (frame / 2)), 150, 75}; }

void addShopSign(Node* bar, float x) {
  const Place place{.at = {x, 6_u}, .height = 40_u, .scale = getSceneScale(), .hidden = !delegate()->featureOn("store"), .name = "store"};
  ButtonImageWithText* sign = addButton(bar, place, {"page/main/market.png", signFrame(0)}, tr("STORE"), [] {
    delegate()->page("Store");
    reportLobbyTap("Store");
  });
  sign->label->style(look(9_u, ink::gold).within(.6f * sign->size().x));
  sign->setLabelOffset({.2_u, -5.925_u});
  sign->setLabelShadowColor({20, 20, 20, 125});
  engine::every(sign->alive, .4f, [sign, frame = std::make_shared<int>()] {
    *frame = (*frame + 1) % 5;
    sign->setTextureRect(signFrame(*frame));
  });
}

void addLobbyBalances(Node* bar, float middle) {
  const auto addBar = [&](CurrencyBar::Type type, float x, const char* name) {
    return bar->add<CurrencyBar>({.at = {middle + x, -1_u}, .name = name})->setup(26_u, type)->button;
  };
  GameManager::goldOpensMarket(addBar(CurrencyBar::Gold, .42_h, "gold"));
  ButtonImage* fans = addBar(CurrencyBar::Fans, -.14_h, "fans");
  addBar(CurrencyBar::Diamond, .14_h, "diamonds")->disable();
  if (delegate()->randomMatchmaking) return fans->disable();
  fans->onTap([](ButtonImage*) {
    openFanBoard();
    reportLobbyTap("Fans Button");
  });
}

}  // namespace

float lobbyMargin() { return std::max(0.f, .45f * (1_w - 1.5_h)); }

void reportLobbyTap(const char* action) { Bridge::getInstance()->reportGAIEvent("Season Menu", action, ""); }

void addLobbyTopBar(Node* in) {
  const bool narrow = 1_w / 1_h < 1.6f;
  const float lack = 1 - getSceneScale();
  const float middle = narrow ? .4675_w - .53_h - lobbyMargin() - lack * .2_h : 0;
  const float exitX = -.5_w + (narrow ? .078_h + lack * .07_h + lobbyMargin() : 24_u);

  Node* bar = in->add<Node>({.at = {0, .5_h - 30_u}});
  bar->add<Sprite>({.at = {0, 30_u}, .anchor = engine::corner::top, .width = 1_w, .height = 55_u}, "page/main/seasonTop.png")->opacity(160);
  addButton(bar, {.at = {exitX, 5_u}, .height = .8f * 47_u, .name = "exit"}, "button/exit.png", [] { delegate()->page("Modes", true); });
  addLobbyBalances(bar, middle);
  addShopSign(bar, std::max(middle - .42_h, exitX + .18_h));  // clear of the exit
}
