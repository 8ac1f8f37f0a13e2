#include "KickBall.h"

#include "Api.h"
#include "Commands.h"
#include "ModeRow.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/Sums.h"
#include "core/UserSettings.h"
#include "engine/Random.h"
#include "engine/Sprite.h"
#include "net/SocketTCP.h"
#include "progress/missions/Api.h"
#include "ui/Counters.h"
#include "ui/CurrencyBar.h"

namespace {

constexpr int ballOnceIn = 25;  // visits
constexpr int mostCoins = 10;   // for one kick

void coinLanded(int) {
  sound("but3.wav");
  CurrencyBar::updateAll();
}

}  // namespace

KickBall::KickBall() {
  hearTilt([this](float x, float y, float z) { tilted(x, y, z); });
  // Ahead of the page's buttons: a kick above one must not press it.
  touchLevel(0);
  onTouch({.began = [this](const Touch& touch) { return kick(touch); }, .swallow = true});

  if (engine::roll(ballOnceIn) == 0 || DailyMissionManager::getInstance()->hasMission(DailyMissionEventType::WinMenuBallGold))
    run(sequence(engine::delay(float(engine::roll(5))), engine::call([this] { dropBall(); })));
}

void KickBall::dropBall() {
  using engine::roll;
  if (ball_ || !delegate()->featureOn("menuBall")) return;
  shadowHolder_ = add<Node>();
  shadow_ = shadowHolder_->add<Sprite>({.height = .0325_h}, "page/modes/ballShadow.png");
  shadow_->scale(shadow_->scale() * Vec2{1, .7f});
  ball_ = add<Node>({.name = "ball"});
  picture_ = ball_->add<Sprite>({.height = .17_h}, "page/modes/ball1.png");

  const float side = roll(2) == 0 ? 1 : -1;
  flight_.at = {side * (.5_w + .05_h), .03_h * float(roll(11))};
  // Rolls past the bag or the store sign, because it would cover them if it stopped there.
  flight_.rollTo(side * (.35_w - .22_h - .01_h * float(roll(6))));
  flight_.spin = float(roll(360));
  run(sequence(engine::delay(.5f), engine::call([this] { flight_.live = true; })));
  showBall();
  updates(true);
}

void KickBall::tilted(float x, float y, float z) {
  if (ball_) return flight_.tilt(x);
  if (const auto last = std::exchange(lastTilt_, {{x, y, z}}))
    shaking_ += std::abs(x - (*last)[0]) + std::abs(y - (*last)[1]) + std::abs(z - (*last)[2]);
  if (shaking_ > 0) shaking_ -= .3;
  if (shaking_ <= 50) return;
  sound("gather.wav");
  dropBall();
}

bool KickBall::kick(const Touch& touch) {
  if (!ball_ || ModeRow::inBand(touch.at) || !flight_.kick(touch.in(*this))) return false;
  sound(sformat("kick%i.wav", 1 + engine::roll(8)));
  if (flight_.inAir()) requestBallGold();
  return true;
}

void KickBall::requestBallGold() {
  if (delegate()->offline || !delegate()->mainSocket->connected()) return;
  const auto takeGold = [this](const Reply& reply) {
    if (!reply.ok) return;
    const int coins = std::clamp(reply.result.number("given"), 0, mostCoins);
    UserSettings& user = *UserSettings::getInstance();
    user.setGold(saturatedSum(user.getGold(), coins));  // at once, because a profile may come, or the page go, before the coins land
    fly(parent(), {.from = flight_.at, .to = homeGoldPlace(), .coins = coins, .amount = coins, .landed = coinLanded});
  };
  ask(alive, command::ballGold, Body::literal("{}"), takeGold, {.spends = true});
}

void KickBall::update(float dt) {
  if (flight_.step(engine::frames(dt)) && shown()) sound(sformat("bounce%i.wav", 1 + engine::roll(3)));
  showBall();
}

void KickBall::showBall() {
  const float heading = engine::heading(flight_.speed);
  ball_->pos(flight_.at);
  ball_->turn(heading);
  ball_->scale({1 + .015f * flight_.speed.length(), 1});
  picture_->turn(flight_.spin - heading);

  const int nearness = std::max(0, 255 - int(flight_.at.y * 600 / 1_h));
  shadow_->opacity(nearness / 2);
  shadowHolder_->scale(.004f * float(nearness));
  shadowHolder_->pos({flight_.at.x, -.085_h});
}
