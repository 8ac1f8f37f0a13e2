#include "BagOverview.h"

#include <algorithm>

#include "BagNode.h"
#include "MissionStrip.h"
#include "ui/Counters.h"
#include "ui/Effects.h"
#include "ui/Make.h"

using namespace engine;

int contributionsLeft(const BagDataNew& bags) { return int(std::clamp(double(bags.userMax) - bags.userStep, 0., 1e9)); }

Deadline bagTimeLeft(const BagDataNew& bags) { return bags.allBagsCompleted ? bags.timeLeftNextWeek : bags.timeLeftDeadline; }

BagOverview::BagOverview(Rect ground, Label& title, const BagDataNew& bags, const std::string& mission, const Taps& taps)
    : ground_(ground) {
  const float y = .065f * ground.h;
  add<Sprite>({.at = {0, y}, .width = .68f * ground.w, .height = .062f * ground.h}, "popup/team/bag/bg-line.png")->opacity(200);
  for (BagTypeNew type : {BagTypeNew::bronze, BagTypeNew::silver, BagTypeNew::gold})
    add<BagNode>({.at = {bagX(type), y}}, type, bags, .18f * ground.h, [type, tap = taps.bag] { tap(type); });

  Label* time = nullptr;
  if (bags.allBagsCompleted) {
    addMission(tr("Bags are completed! Time left for new bags:"), -.22f * ground.h);
    time = addText(this, {.at = {0, -.27f * ground.h - .06_h}}, "", look(.07_h, ink::gold).within(.6f * ground.w));
  } else {
    addMission(mission, -.28f * ground.h);
    addProgress(bags);
    addPlayButton(contributionsLeft(bags), taps.playMission);
    time = addTimeInHeader(title);
  }
  countdown(time, bagTimeLeft(bags), timeIn::twoUnits);
}

float BagOverview::bagX(BagTypeNew type) const {
  if (type == BagTypeNew::silver) return 0;
  return (type == BagTypeNew::bronze ? -.315f : .315f) * ground_.w;
}

void BagOverview::addMission(std::string text, float y) {
  fx::throb(addMissionStrip(this, {0, y}, .1f * ground_.h, std::move(text)), 1, 1.025f, .7f);
}

void BagOverview::addProgress(const BagDataNew& bags) {
  auto* progress = addText(this, {.at = {bagX(bags.bagType), -.15f * ground_.h}}, sformat("%d/%d", bags.bagStep, bags.bagMax),
                           look(.062_h, ink::white, "forcetogrobold").within(.3f * ground_.w));
  progress->letterColor(0, int(to_string(bags.bagStep).size()), ink::gold);
}

void BagOverview::addPlayButton(int left, Fn tap) {
  auto* button =
      addButton(this, {.at = {0, -.45f * ground_.h}, .height = 50_u}, "button/green-150x50.png", tr("Play Mission"), std::move(tap));
  const Vec2 at = button->size() / 2 - Vec2{9_u, 6_u};
  auto* badge = button->holder->add<Sprite>({.at = at, .height = 20_u}, "popup/team/team-match-left-bg.png");
  addText(button->holder, {.at = at + Vec2{0, .002_h}, .name = "contributions"}, to_string(left), look(.032_h).within(14_u));
  if (left == 0) fx::glow(badge, 160, .7f);
}

Label* BagOverview::addTimeInHeader(Label& title) {
  title.anchor(corner::left);
  title.pos({-.44f * ground_.w, title.pos().y});
  const Vec2 at{.25f * ground_.w, title.pos().y};
  addText(this, {.at = at + Vec2{0, .018_h}}, tr("Remaining Time"), look(.03_h, ink::gold).within(.3f * ground_.w));
  return addText(this, {.at = at - Vec2{0, .018_h}}, "", look(.03_h).within(.3f * ground_.w));
}
