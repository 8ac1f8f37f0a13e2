#include "TitleArt.h"

#include <algorithm>

#include "core/Stored.h"
#include "ui/ParallaxBackground.h"

using namespace engine;

TitleArt::TitleArt(const std::string& logoFile) {
  auto* background = add<ParallaxBackground>()->setup("page/splash/bgBlue.jpg");
  Node* near = add<Node>();
  Node* far = add<Node>();
  background->nearLayer = near;
  background->farLayer = far;

  const float baseY = 65_u;
  Node* cast = near->add<Node>({.scale = std::min(1.f, .5_w / .84_h)});  // nobody is cut off in a narrow frame
  auto piece = [cast](const char* file, float height, Vec2 from, float growFrom, Vec2 at, Rest& rest) {
    auto* sprite = cast->add<Sprite>({.at = from, .height = height}, file);
    rest = {at, sprite->scale()};
    sprite->scale(rest.scale * growFrom);
    return sprite;
  };
  const bool drawn = texture(logoFile) != nullptr;
  logo = piece(drawn ? logoFile.c_str() : "logo-en.png", .46484375_h, {0, .625_h}, 0, {0, baseY}, logoRest_);
  player1 = piece("page/splash/p1.png", 210_u, {-350_u, -1.875_h}, .75f, {-130_u, baseY - 20_u}, player1Rest_);
  player2 = piece("page/splash/p2.png", .625_h, {350_u, -1.875_h}, .75f, {.5_h, baseY - 20_u}, player2Rest_);

  shine = near->add<Sprite>({.height = 1.75_h, .hidden = true}, "page/splash/parlama.png");
  shine->opacity(200);
  shine->turn(45);
  shine->blend(Blend::Add);

  const bool flags = Stored<bool>("showTurkishFlagInSplash");
  auto* crowd = far->add<Sprite>({.at = {0, -.5_h - 15_u}, .anchor = corner::bottom},
                                 flags ? "page/splash/taraftarTR.png" : "page/splash/taraftar.png");
  far->add<Box>({.at = {-1_w, crowd->pos().y - .5_h}}, Color{13, 26, 60}, Vec2{2_w, .5_h});  // shows when the keyboard lifts the page
  if (const Vec2 size = crowd->size(); size.x > 0) crowd->scale(std::max(.6109375_h / size.y, (1_w + .2_h) / size.x));
}

void TitleArt::play(Fn done) {
  logo->run(scaleTo(logoRest_.scale, 1, ease::expoInOut));
  logo->run(moveTo(logoRest_.at, 1, ease::expoInOut));
  auto enter = [](Sprite* player, const Rest& rest, Fn grown) {
    player->run(sequence(delay(.5f), moveTo(rest.at, 1.5f, ease::expoOut)));
    player->run(sequence(delay(.5f), scaleTo(rest.scale, 1), call([grown] { fire(grown); })));
  };
  enter(player1, player1Rest_, {});
  enter(player2, player2Rest_, std::move(done));
}

void TitleArt::settle() {
  for (auto [piece, rest] : {std::pair(logo, &logoRest_), {player1, &player1Rest_}, {player2, &player2Rest_}}) {
    piece->stopActions();
    piece->pos(rest->at);
    piece->scale(rest->scale);
  }
}

void TitleArt::sweep() {
  stopSweep();
  shine->visible(true);
  shine->pos({-1_w, 0});
  shine->run(forever(sequence(moveTo({1_w, 0}, 5), delay(1), moveTo({-1_w, 0}, 0))));
}

void TitleArt::stopSweep() {
  shine->stopActions();
  shine->visible(false);
}
