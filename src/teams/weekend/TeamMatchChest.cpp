#include "TeamMatchChest.h"

#include "core/AudioManager.h"
#include "engine/App.h"
#include "engine/Random.h"

using namespace engine;

void TeamMatchChest::receiveGold(int count, Fn done) {
  constexpr float fromCoinToCoin = .525f;
  if (count < 1) return fire(done);
  auto* chest = page()->add<TeamMatchChest>({.z = 99999, .name = "teamChest"});
  chest->pos(chest->hidingPlace());
  chest->run(moveTo({}, .2f, ease::out(3)));
  for (int i = 0; i < count; ++i) {
    const Fn arrived = [=] { chest->increaseGoldCount(i + 1, count, done); };
    chest->run(sequence(delay(fromCoinToCoin * float(i)), call([=] { chest->launchCoin(arrived); })));
  }
}

TeamMatchChest::TeamMatchChest() {
  add<Sprite>({.anchor = corner::bottomLeft, .height = 1.2f * chestSize}, "page/modes/bagCorner.png")->flip(true);
  chestIcon = add<Sprite>({.at = {.6f * chestSize, .6f * chestSize}, .height = chestSize}, "popup/team/chest-icon-big.png");
}

// The coin flies above the match's result, which is open meanwhile, and beneath the chest.
void TeamMatchChest::launchCoin(Fn arrived) {
  auto* coin = parent()->add<Sprite>({.at = {.5_w, .75_h}, .z = z() - 1, .height = .12_h}, "page/purchase/goldParticle.png");
  const Vec2 full = coin->scale();
  coin->turn(float(roll(360)));
  coin->scale(0);
  coin->run(sequence(scaleTo(full * .25f, .025f), scaleTo(full, .1f)));
  coin->run(sequence(delay(.025f), moveTo({}, .5f, ease::in(3)), call(guard(alive, std::move(arrived))), removeSelf()));
}

void TeamMatchChest::increaseGoldCount(int n, int count, Fn done) {
  const Vec2 rest = chestIcon->scale();
  chestIcon->run(sequence(scaleTo(rest * 1.07f, .1f, ease::sineIn), scaleTo(rest, .1f, ease::sineOut)));
  sound("gather.wav");
  if (n < count) return;
  run(sequence(scaleTo(1.25f, .05f), scaleTo(1, .1f), delay(.1f), moveTo(hidingPlace(), .2f), call([this, done] {
                 const Fn last = done;  // a copy, because removing the node frees this function
                 remove();
                 fire(last);
               })));
}
