#include "Counters.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "Make.h"
#include "engine/Random.h"

namespace {

constexpr int countdownTag = 0x0fd0;

class FlyingCoins : public Node {
 public:
  explicit FlyingCoins(CoinFlight flight) : flight_(std::move(flight)) { updates(true); }

 private:
  struct Coin {
    Sprite* sprite;
    Vec2 speed;
    float fullScale;
    float pull = 0;
    bool arrived = false;
  };

  void update(float dt) override {
    const float k = engine::frames(dt);
    for (; int(coins_.size()) < flight_.coins && untilNext_ <= 0; untilNext_ += flight_.every) launch();
    untilNext_ -= k / 60;
    for (Coin& coin : coins_) {
      if (!parent()) return;  // a callback may have removed this node
      if (coin.arrived)
        sink(coin, k);
      else
        travel(coin, k);
    }
  }

  void launch() {
    auto* sprite = add<Sprite>({.at = flight_.from, .height = flight_.height}, flight_.picture);
    const Vec2 speed = Vec2{float(engine::roll(101) - 50), float(engine::roll(101) - 80)} * .00025_h;
    coins_.push_back({sprite, speed, sprite->scale().x});
    sprite->scale(0);
    sprite->turn(float(engine::roll(360)));
    engine::fire(flight_.launched);
  }

  void travel(Coin& coin, float k) {
    coin.pull = std::min(flight_.fullPull, coin.pull + flight_.pullGrowth * k);
    resize(coin, coin.fullScale, k);
    coin.sprite->turn(coin.sprite->turn() + k * coin.speed.x * 2500 / 1_h);
    Vec2 at = coin.sprite->pos() + coin.speed * k;
    coin.speed = coin.speed * Vec2{std::pow(.975f, k), std::pow(.95f, k)};
    const Vec2 gap = flight_.to - at;
    const float pulled = k * coin.pull * 8_u;
    at = pulled < gap.length() ? at + gap * (pulled / gap.length()) : flight_.to;  // a long frame must not carry it past
    coin.sprite->pos(at);
    if (distance(at, flight_.to) < .05_h) land(coin);
  }

  void land(Coin& coin) {
    coin.arrived = true;
    const int before = paidBy(landed_);
    ++landed_;
    engine::fire(flight_.landed, paidBy(landed_) - before);
    if (landed_ < flight_.coins) return;
    run(sequence(engine::delay(.4f), engine::removeSelf()));
    engine::fire(flight_.done);
  }

  void sink(Coin& coin, float k) {
    resize(coin, 0, k);
    coin.sprite->pos(flight_.to + (coin.sprite->pos() - flight_.to) * std::pow(.5f, k));
  }

  static void resize(Coin& coin, float to, float k) {
    float scale = coin.sprite->scale().x;
    engine::approach(scale, to, .8f, k);
    coin.sprite->scale(scale);
  }

  int paidBy(int coins) const { return int(int64_t(flight_.amount) * coins / flight_.coins); }

  CoinFlight flight_;
  std::vector<Coin> coins_;
  float untilNext_ = 0;
  int landed_ = 0;
};

}  // namespace

void countdown(Label* label, engine::Deadline until, int mode, Fn atZero, bool clock) {
  const auto words = [mode, clock](int seconds) { return secondsToString(mode, seconds, clock); };
  countdown(label, until, words, std::move(atZero));
}

void countdown(Label* label, engine::Deadline until, std::function<std::string(int)> words, Fn atZero) {
  const auto secondsLeft = [until] { return int(std::clamp(std::ceil(until.left()), 0., 1e9)); };
  stopCountdown(label);
  label->text(words(secondsLeft()));
  const auto tick = [=, shown = secondsLeft()](float) mutable {
    const int left = secondsLeft();
    if (std::exchange(shown, left) != left) label->text(words(left));
    if (left > 0) return;
    const Fn last = atZero;  // stopping may free this function
    stopCountdown(label);
    engine::fire(last);
  };
  label->run(engine::eachFrame(tick), countdownTag);
}

void stopCountdown(Label* label) { label->stopTag(countdownTag); }

Badge::Badge(float height, Art picture)
    : disc(add<Sprite>({.height = height}, std::move(picture))),
      label(addText(this, {.at = {0, .03f * height}}, "", look(.65f * height, ink::white, "coolvetica.ttf").plain().within(.7f * height))) {
  visible(false);
}

void Badge::show(int n) { show(n > 0 ? to_string(std::min(n, 99)) : ""); }

void Badge::show(std::string mark) {
  visible(!mark.empty());
  label->text(std::move(mark));
}

void fly(Node* in, CoinFlight flight) {
  if (flight.coins < 1 || flight.amount < 1) return engine::fire(flight.done);
  in->add<FlyingCoins>({.z = 100}, std::move(flight));
}
