#include "ZeplinNode.h"

#include <cmath>
#include <numbers>

#include "core/ShaderManager.h"
#include "engine/Random.h"

ZeplinNode::ZeplinNode() {
  holder_ = add<Node>();
  banner_ = holder_->add<Sprite>({.anchor = engine::corner::right, .height = .07_h}, "christmas/zeplin-back.png");
  ship_ =
      holder_->add<Sprite>({.at = {-.15f * banner_->box().w, 0}, .anchor = engine::corner::left, .height = .1_h}, "christmas/zeplin.png");
  resetValues(1.2f, true);
  updates(true);
}

void ZeplinNode::resetValues(float scale, bool randomStart) {
  const bool toRight = engine::roll(2) == 0;
  const float sign = toRight ? 1 : -1;
  const float nose = ship_->box().right() * scale;
  holder_->scale({sign * scale, scale});
  banner_->picture(toRight ? "christmas/zeplin-back.png" : "christmas/zeplin-back-2.png");  // the second reads right when mirrored
  addWaveShader(banner_);
  crossing_ = true;
  speed_ = sign * scale * .015_h;
  endX_ = sign * (.55_w + banner_->box().w * scale);
  const float nearMiddle = float(engine::roll(int(.25_w))) - (toRight ? .25_w : 0);
  holder_->pos({randomStart ? nearMiddle : -sign * (.5_w + nose), .42_h});
}

void ZeplinNode::addWaveShader(Sprite* sprite) {
  if (!sprite) return;
  waveTime_ = 0;
  sprite->shader(ShaderManager::getOrCreateGlProgram("waveshader", "zeplin"));
  sprite->uniform("u_ctime", waveTime_);
}

void ZeplinNode::updateWaveState(float dt) {
  waveTime_ += (waveRising_ ? .3f : -.3f) * dt;
  if (waveTime_ > 2.5f) waveRising_ = false;
  if (waveTime_ <= 0) waveRising_ = true;
  banner_->uniform("u_ctime", waveTime_);
}

void ZeplinNode::update(float dt) {
  if (!crossing_) return;
  updateWaveState(dt);
  elapsed_ += 60 * dt;
  const float bob = std::sin(elapsed_ * .00015f * std::abs(speed_) * std::numbers::pi_v<float>);
  holder_->pos({holder_->pos().x + dt * speed_, .42_h + .01_h * bob});
  if ((holder_->pos().x - endX_) * speed_ <= 0) return;
  crossing_ = false;
  const float pause = engine::roll(130) < 100 ? .5f : 1.5f;
  holder_->run(engine::sequence(engine::delay(pause), engine::call([this] { resetValues(float(50 + engine::roll(70)) * .01f, false); })));
}
