#include "SeasonFlag.h"

#include <algorithm>

#include "core/Bridge.h"
#include "core/GameManager.h"
#include "core/ShaderManager.h"
#include "core/UserSettings.h"
#include "engine/Canvas.h"

SeasonFlag::SeasonFlag(bool sponsored) {
  createSeasonFlag(sponsored);
  addWaveShader();
  updates(true);
}

// Drawn into one picture, so that bands and folds wave together.
void SeasonFlag::createSeasonFlag(bool sponsored) {
  auto parts = engine::make<Node>();
  auto addPart = [&](const char* file, int z) { return parts->add<Sprite>({.z = z, .anchor = engine::corner::bottomLeft}, file); };
  const Vec2 size = addPart(sponsored ? "VARNHOLT/searchmatch-varnholt-flag.png" : "popup/searchmatch/custom-flag-shadow.png", 1)->size();
  if (!sponsored) {
    constexpr const char* bands[] = {"popup/searchmatch/custom-flag-top.png", "popup/searchmatch/custom-flag-mid.png",
                                     "popup/searchmatch/custom-flag-bottom.png"};
    const auto colors = GameManager::getColorListFromCountry(UserSettings::getInstance()->getCountry());
    for (int i = 0; i < 3; ++i) {
      Sprite* band = addPart(bands[i], -i);
      band->tint(colors[i]);
      band->opacity(150);
    }
  }
  parts->pos({0, .05f * size.y});

  const float height = Bridge::getInstance()->isIPhoneX() ? 1.35_h : 1.15_h;
  auto* canvas =
      add<engine::Canvas>({.anchor = engine::corner::center, .height = height}, std::max(1, int(size.x)), std::max(1, int(1.1f * size.y)));
  canvas->draw(*parts);
  canvas->turn(-8);
  cloth_ = canvas;
}

void SeasonFlag::addWaveShader() {
  cloth_->shader(ShaderManager::getOrCreateGlProgram("waveshader", "searchwave"));
  cloth_->uniform("u_ctime", waveTime_);
}

void SeasonFlag::update(float dt) {
  constexpr float speed = .2f, turningPoint = 2.5f;
  waveTime_ += std::min(dt, .1f) * (rising_ ? speed : -speed);
  if (waveTime_ > turningPoint) rising_ = false;
  if (waveTime_ <= 0) rising_ = true;
  cloth_->uniform("u_ctime", waveTime_);
}
