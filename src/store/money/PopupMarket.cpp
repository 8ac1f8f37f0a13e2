#include "PopupMarket.h"

#include <algorithm>

#include "Api.h"
#include "Commands.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/GameManager.h"
#include "core/ShaderManager.h"
#include "core/Sums.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "progress/events/Api.h"
#include "ui/Counters.h"
#include "ui/CurrencyBar.h"
#include "ui/Make.h"
#include "ui/lists/SlideAxis.h"
#include "ui/popups/Dialogs.h"

using namespace engine;

namespace {

constexpr const char* packetEvents[] = {"Gold", "Gold Ingots", "Gold Box", "Gold Chest"};
constexpr Vec2 shinePlaces[] = {{0, .11f}, {.1f, .1f}, {0, .225f}, {.05f, .108f}};  // in card heights
constexpr Color priceTooHigh{206, 37, 30};
constexpr float cardGap = .125f;  // of a card's width

void animateShine(Sprite* shine) {
  shine->opacity(0);
  shine->turn(float(roll(360)));
  const Action glint = together(turnBy(roll(2) ? 100 : -100, 1), sequence(fadeTo(255, .25f), delay(.25f), fadeTo(0, .5f)));
  shine->run(sequence(delay(2 + .1f * float(roll(50))), glint, call([shine] { animateShine(shine); })));
}

void sweepLightOnce(Sprite* icon) {
  icon->shader(ShaderManager::getOrCreateGlProgram("lightshader", "marketicon"));
  icon->uniform("u_color", {1, 1, 1, .45f});
  icon->uniform("u_gtime", 1);
  icon->uniform("u_ctime", -.5f);
  icon->run(sequence(tween(-.5f, 1, 3, [icon](float time) { icon->uniform("u_ctime", time); }),
                     call([icon] { ShaderManager::removeShaderFromSprite(icon); })));
}

// A number with its currency behind it, the two centred together.
Label* addCardAmount(Node* in, float y, int amount, TextStyle style, const char* currency) {
  auto* label = addText(in, {}, intFormat(amount), style);
  auto* icon = in->add<Sprite>({.height = .9f * style.size}, currency);
  const float gap = .1f * style.size;
  label->pos({-(icon->box().w + gap) / 2, y});
  icon->pos({(label->box().w + gap) / 2, y});
  return label;
}

Alive comingMarket;

}  // namespace

PopupBase* openMarket() { return openPopup<PopupMarket>(); }

void openMarketSoon() {
  engine::after(engine::page()->alive, .1f, engine::guard(comingMarket, [] { openMarket(); }));
}

void closeMarket() {
  comingMarket.renew();
  PopupMarket::closeActivePopup();
}

PopupMarket* PopupMarket::setUp() {
  popup->fullScreen = true;
  popup->hasOverlay = false;
  popup->animated = false;
  return this;
}

void PopupMarket::build() {
  cover(content()->add<Sprite>("page/purchase/bg.png"));
  notice_ = addMessage(content(), {}, tr("Prices are not known yet."), 20_u, {.8_w, 60_u});
  addTopBar();
  AudioManager::getInstance()->playPopupOpenSound();
  step(0);
  GameManager::fetchProfileData();
}

// Adds the cards once the server's configuration has come, because it says what the packets hold.
void PopupMarket::step(float) {
  if (notice_ && IAPManager::getGoldPacketAmmount(0) > 0) {
    std::exchange(notice_, nullptr)->remove();
    addCards();
  }
  updateGoldAndDiamond();
}

void PopupMarket::closed() {
  if (dialog_) dialog_->close();
}

void PopupMarket::addCards() {
  strip = content()->add<SlideStrip>(stripFeel());
  strip->takes = [this](Vec2 at) { return !animating && at.y < .85_h; };

  const bool twoRows = getSceneScale() < 1;
  const int columns = twoRows ? 2 : IAPManager::goldPackets;
  for (int packet = 0; packet < IAPManager::goldPackets; ++packet) addCard(packet, twoRows ? .35_h : .65_h);

  const float width = cards[0].button->size().x, gap = cardGap * width;
  for (int packet = 0; packet < IAPManager::goldPackets; ++packet) {
    float y = -28_u;
    if (twoRows) y = packet < columns ? .12_h : -.28_h;
    cards[packet].button->pos({gap + width / 2 + float(packet % columns) * (gap + width), y});
  }
  const float total = gap + (gap + width) * float(columns);
  strip->axis.hi = total > 1_w ? -.5_w : -total / 2;
  strip->axis.lo = total > 1_w ? .5_w - total : -total / 2;
  strip->axis.at = strip->axis.hi;
  strip->pos({strip->axis.at, 0});
}

void PopupMarket::addCard(int packet, float height) {
  Card& card = cards[packet];
  card.button = addButton(strip, {.height = height, .name = sformat("packet%d", packet)}, "page/purchase/card2.png",
                          [this, packet] { choose(packet); });
  card.button->pressScale = .935f;
  card.button->onPressFilter([this](ButtonImage*) { return !animating; });
  Node* face = card.button->holder;
  auto lettering = [&](float size, Color color, const char* font) {
    return look(size * height, color, font).shaded({0, 0, 0, 125}, {0, -.1f * size * height});
  };

  addText(face, {.at = {0, .415f * height}}, IAPManager::getGoldPacketName(packet),
          lettering(.075f, ink::white, "grobold.ttf").within(.59f * height));
  auto* icon = face->add<Sprite>({.at = {0, .065f * height}, .height = .4f * height}, IAPManager::getGoldPacketIcon(packet));
  const float size = icon->scale().x;
  icon->run(forever(eased(ease::inOut(2), sequence(scaleTo(1.035f * size, 1), scaleTo(size, 1)))));
  sweepLightOnce(icon);
  animateShine(face->add<Sprite>({.at = shinePlaces[packet] * height, .height = .35f * height}, "page/purchase/shine.png"));

  addCardAmount(face, -.235f * height, IAPManager::getGoldPacketAmmount(packet),
                lettering(.125f, {255, 182, 0}, "forcetogrobold").within(.45f * height), "page/purchase/goldIcon.png");
  card.price = addCardAmount(face, -.375f * height, IAPManager::getGoldPacketPrice(packet),
                             lettering(.1f, ink::white, "forcetogrobold").within(.4f * height), "page/purchase/diamondMarket.png");
  card.cover = face->add<Sprite>({.height = height}, "page/purchase/cardBlack.png");
  card.cover->opacity(0);
}

void PopupMarket::addTopBar() {
  content()->add<Sprite>({.at = {0, .5_h}, .anchor = corner::top, .width = 1_w, .height = .17_h}, "page/purchase/banner.png");
  const Vec2 closeAt{.5_w - .075_h, .4235_h};
  addText(content(), {.at = {-.5_w + .075_h, .4285_h}, .anchor = corner::left}, tr("Store"),
          look(.08_h).shaded({0, 0, 0, 125}, {0, -.006_h}).within(1_w - .85_h));
  auto* cross = addButton(content(), {.at = closeAt, .height = .125_h, .name = "close"}, "button/close.png", [this] { close(); });
  cross->onPressFilter([this](ButtonImage*) { return !animating; });

  goldBar = content()->add<CurrencyBar>({.at = closeAt - Vec2{.225_h, 0}})->setup(28_u, CurrencyBar::Gold);
  diamondBar = content()->add<CurrencyBar>({.at = closeAt - Vec2{.525_h, 0}})->setup(28_u, CurrencyBar::Diamond);
  goldBar->button->disable();
  diamondBar->button->disable();
}

void PopupMarket::updateGoldAndDiamond() {
  const auto& user = *UserSettings::getInstance();
  goldBar->button->setText(intFormat(std::max(0, saturatedDifference(user.getGold(), goldInTheAir_))));
  diamondBar->updateValue();
  if (notice_) return;
  const int diamonds = user.getDiamond();
  for (int packet = 0; packet < IAPManager::goldPackets; ++packet)
    cards[packet].price->tint(diamonds < IAPManager::getGoldPacketPrice(packet) ? priceTooHigh : ink::diamond);
}

void PopupMarket::choose(int packet) {
  const int price = IAPManager::getGoldPacketPrice(packet);
  if (UserSettings::getInstance()->getDiamond() < price) {
    dialog_ = openNotEnoughCurrency(Currency::diamonds);
    return;
  }
  const std::string question = tr("Do you want to buy %s gold with diamond?", intFormat(IAPManager::getGoldPacketAmmount(packet)));
  dialog_ = confirm({.title = IAPManager::getGoldPacketName(packet), .message = question, .diamondPrice = price},
                    guard(alive, [this, packet] { buy(packet); }));
}

void PopupMarket::buy(int packet) {
  auto answered = [market = Weak(this), packet](const Reply& reply) {
    if (!reply.ok) {
      sound("wrong.wav");
      if (market) refused(reply, tr("Buy Gold"));
      return;
    }
    sound("purchase.wav");
    const int goldBefore = UserSettings::getInstance()->getGold();
    takeBalances(reply.result);
    if (!market) return GameManager::fetchProfileData();
    Bridge::getInstance()->reportGAIEvent("Market", packetEvents[packet], "");
    market->animatePurchase(packet, goldBefore);
  };
  ask(account, command::buyGold, {{"package", packet + 1}}, answered, {.overlay = true, .spends = true});
}

void PopupMarket::animatePurchase(int packet, int goldBefore) {
  animating = true;
  popup->closableByBackKey = false;
  goldInTheAir_ = std::max(0, saturatedDifference(UserSettings::getInstance()->getGold(), std::max(0, goldBefore)));
  updateGoldAndDiamond();

  ButtonImage* bought = cards[packet].button;
  const float x = strip->axis.at + bought->pos().x;
  const float farthest = .5_w - (.5f + cardGap) * bought->size().x;
  strip->axis.pending = 0;
  strip->run(
      tween(strip->axis.at, strip->axis.at + std::clamp(x, -farthest, farthest) - x, .25f, [this](float at) { strip->axis.at = at; }));
  for (Card& card : cards)
    if (card.button != bought) card.cover->run(fadeTo(160, .25f));

  after(alive, 50 / 60.f, [bought] {
    sound("bonusRise3.wav");
    bought->scale(1.25f);
    bought->run(scaleTo(1, .25f, ease::out(2)));
  });
  after(alive, 1.1f, [this, packet] { sendCoins(packet); });
}

void PopupMarket::sendCoins(int packet) {
  const Vec2 counter = goldBar->button->size();
  fly(content(), {.from = strip->pos() + cards[packet].button->pos(),
                  .to = goldBar->pos() + Vec2{-.37f * counter.x, .05f * counter.y},
                  .coins = 20 + 5 * packet,
                  .amount = goldInTheAir_,
                  .every = .1f,
                  .landed =
                      [this](int part) {
                        sound("but3.wav");
                        goldInTheAir_ -= part;
                      },
                  .done = [this] { after(alive, .25f, [this] { endAnimation(); }); },
                  .launched = [] { sound("gather.wav"); },
                  .height = .125_h,
                  .pullGrowth = .0125f,
                  .fullPull = 1});
}

void PopupMarket::endAnimation() {
  for (Card& card : cards) card.cover->run(fadeTo(0, .25f));
  animating = false;
  goldInTheAir_ = 0;
  popup->closableByBackKey = true;
  EventManager::getInstance()->checkIfCompletedEvent(EventManager::PurchaseGold);
  EventManager::getInstance()->checkIfCompletedEvent(EventManager::PurchaseDiamond);
  sound("correct.wav");
  GameManager::fetchProfileData();
}
