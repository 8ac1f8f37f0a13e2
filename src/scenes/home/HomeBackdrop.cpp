#include "HomeBackdrop.h"

#include "core/Delegate.h"
#include "engine/Canvas.h"
#include "engine/Random.h"

namespace {

int chooseGrass() {
  constexpr int kinds = 3;
  static int last = 0;
  const int wanted = delegate()->menuGrass;
  if (wanted >= 1 && wanted <= kinds)
    last = wanted;
  else if (last == 0)
    last = 1 + engine::roll(kinds);
  else
    last = 1 + (last + engine::roll(kinds - 1)) % kinds;  // any but the last one
  return last;
}

bool isNight(int hour) { return hour < 6 || hour > 19; }

const char* skyPicture(int hour) {
  if (isNight(hour)) return "page/modes/sky_night.jpg";
  return hour < 15 ? "page/modes/sky_day.jpg" : "page/modes/sky_noon.png";
}

}  // namespace

HomeBackdrop::HomeBackdrop() {
  using namespace engine::corner;
  const int hour = getSkyHour(delegate()->menuSky);
  const bool night = isNight(hour);
  const float s = getSceneScale();
  const float horizon = .435_h;
  layers_ = add<Node>({.at = engine::frame() / -2});

  addLayer({.at = {.5_w, 1_h}, .z = -2, .anchor = top, .width = 1_w}, skyPicture(hour));
  const Sprite* stadium =
      addLayer({.at = {.5_w, horizon}, .anchor = bottom, .width = 1_w}, night ? "page/modes/stad_night.png" : "page/modes/stad_day.png");
  const Vec2 board{.745_w - (1 - s) * .35_h, horizon + .535f * stadium->box().h};  // clear of the store's sign
  layers_->add<Sprite>({.at = board, .z = -1, .height = s * .192_h}, "page/modes/onlineBoard.png");
  boardAt_ = board + layers_->pos();

  const Sprite* grass =
      addLayer({.at = {.5_w, horizon}, .anchor = {.5f, .63f}, .width = 1_w}, sformat("page/modes/grass%i.png", chooseGrass()));
  addLayer({.at = {.5_w, .35_h}, .anchor = top, .width = 1_w, .height = .35_h}, "page/modes/bottom.png");
  if (delegate()->specialBundleActive)  // between bag and podium
    layers_->add<Sprite>({.at = {.3_w, .42_h}, .scale = grass->scale().y}, "specialBundle/modesSceneSheeps.png");

  flash_ = add<Sprite>({.z = 1}, "page/modes/stadiumFlash.png");
  flash_->opacity(0);
  animateStadiumFlash();
  updates(true);
}

Sprite* HomeBackdrop::addLayer(Place place, const std::string& file) {
  auto* layer = layers_->add<Sprite>(std::move(place), file);
  layer->flip(engine::roll(2) == 0);
  return layer;
}

void HomeBackdrop::animateStadiumFlash() {
  using engine::roll;
  const auto fireOff = [this] {
    flash_->opacity(100 + roll(156));
    flash_->pos({-.5_w + float(roll(int(1_w))), -.01_h + float(roll(83)) * .001_h});
    flash_->scale(.00075_h * float(1 + roll(8)));
    flash_->turn(float(roll(360)));
  };
  flash_->run(sequence(engine::delay(.01f * float(1 + roll(65))), engine::call(fireOff), engine::fadeTo(0, .3f),
                       engine::call([this] { animateStadiumFlash(); })));
}

// Waits for the first drawing, because a page that nobody sees shouldn't decode its pictures.
void HomeBackdrop::update(float) {
  if (!seen_) return;
  updates(false);
  flatten();
}

// Merges the layers into one opaque picture, because large ones that cover each other are slow to draw.
void HomeBackdrop::flatten() {
  const float shrink = std::min(1.f, 1024 / 1_w);
  const int width = int(std::round(shrink * 1_w));
  const int height = int(std::round(shrink * 1_h));
  const Ref<Node> layers = std::exchange(layers_, nullptr)->take();
  layers->pos({});
  layers->scale({float(width) / 1_w, float(height) / 1_h});
  auto* canvas = add<engine::Canvas>({.width = 1_w, .height = 1_h}, width, height);
  canvas->draw(*layers);
  canvas->blend(engine::Blend::Copy);
}
