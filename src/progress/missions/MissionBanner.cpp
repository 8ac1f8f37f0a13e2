#include "MissionBanner.h"

#include "DailyMissionNode.h"
#include "core/AudioManager.h"
#include "core/Page.h"
#include "engine/Clock.h"
#include "game/page/Api.h"
#include "ui/Make.h"

namespace {

void dropBanner(const DailyMission& mission) {
  using namespace engine;
  static int bannerPriority = -99995;  // a newer one gets touches before the older ones
  const float s = getSceneScale();
  Node* banner = Page::current()->root()->add<Node>({.z = 9999, .scale = 1.225f * s * s, .name = "missionBanner"});
  ButtonImage* plate = addButton(banner, {.anchor = corner::top, .height = .17_h}, "popup/dailyMission/banner.png", {});
  plate->noPressScale = plate->noTapSound = true;
  plate->setPriority(bannerPriority--);

  const Vec2 size = plate->size();
  const Vec2 tick{-.4f * size.x, -.3f * size.y};
  banner->add<Sprite>({.at = tick, .height = .035_h}, "popup/dailyMission/tik-bg.png");
  banner->add<Sprite>({.at = tick, .height = .05_h}, "popup/dailyMission/tik.png");
  addText(banner, {.at = {tick.x + .05_h, tick.y}, .anchor = corner::left}, mission.text,
          DailyMissionNode::textLook(10_u, {.55f * size.x, .09_h}, true));
  Label* gold = addText(banner, {.at = {.3f * size.x, tick.y}}, intFormat(mission.reward), look(11_u).within(.17f * size.x));
  banner->add<Sprite>({.at = {gold->box().right() + .028_h, tick.y}, .height = .035_h}, "page/purchase/goldParticle.png");

  const Action leave = sequence(moveTo({0, .54_h + size.y}, .1f, ease::in(2)), removeSelf());
  plate->onPress([banner, leave](ButtonImage*) {
    banner->stopActions();
    banner->run(leave);
  });
  banner->pos({0, .5_h + size.y});
  banner->run(sequence(moveTo({0, .5_h}, .2f, ease::out(2)), delay(Game::isCurrentlyPlayingMatch() ? 3 : 10), leave));
  sound("correct.wav");
}

}  // namespace

void showMissionBanner(const DailyMission& mission) {
  static double lastBannerTime = -10;
  if (!Page::current()) return;
  const double now = engine::seconds();
  if (now - std::exchange(lastBannerTime, now) > 1) return dropBanner(mission);
  engine::after(Page::current()->alive, 1, [mission] { dropBanner(mission); });
}
