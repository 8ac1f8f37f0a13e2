#include "FortuneWheelWeekNode.h"

#include "ui/Effects.h"
#include "ui/Make.h"

namespace {

constexpr int lastDay = 7;
constexpr int extraPercents[lastDay] = {5, 15, 25, 40, 55, 70, 100};

std::string percentPicture(int day, int state) { return sformat("popup/fortuneWheel/week/percent%d-%d.png", day, state); }

}  // namespace

FortuneWheelWeekNode::FortuneWheelWeekNode(int streakDay) : bonusDay_(streakDay >= 1 && streakDay <= lastDay ? streakDay : lastDay) {
  const float room = std::min(.43_h, .5_w - .38_h);  // a narrow frame has less of it beside the wheel
  Label* title =
      addText(this, {.at = {.01_h, .46_h}, .anchor = engine::corner::left}, tr("Daily Streak"), look(.04_h, {255, 182, 0}).within(room));
  const float hintRoom = std::min(room, .5_w - .46_h);  // the wheel is wider below the title
  TextStyle hint = look(.03_h).boxed({hintRoom, .125_h}, engine::Align::Start, engine::Align::Start);
  hint.shrink = true;
  addText(this, {.at = {.01_h, title->box().y - .01_h}, .anchor = engine::corner::topLeft},
          tr("Come back tomorrow and continue your streak!"), hint);
  for (int day = 1; day <= lastDay; ++day) {
    if (day == streakDay)
      todayNode_ = addDay(day, Today);
    else
      addDay(day, day < streakDay ? Reached : ToCome);
  }
}

Node* FortuneWheelWeekNode::addDay(int day, State state) {
  Node* node = add<Node>({.at = {0, .255_h - float(day - 1) * .1_h - (day == lastDay ? .05_h : 0)}});
  Sprite* container = node->add<Sprite>({.anchor = engine::corner::left, .height = .085_h},
                                        sformat("popup/fortuneWheel/week/container-%d.png", int(state)));
  addText(node, {.at = {.024_h, 0}}, to_string(day), look(.035_h).shaded({0, 0, 0, 200}, {0, -.003_h}));
  const Vec2 middle{.625f * container->box().w, 0};
  if (day == lastDay)
    node->add<Sprite>({.at = middle, .height = state == Today ? .17_h : .13_h},
                      sformat("popup/fortuneWheel/week/round-%d.png", int(state)));
  Sprite* percent = node->add<Sprite>({.at = middle, .height = .055_h * float(day + 20) / 20}, percentPicture(day, state));
  if (state == Today) fx::throb(percent, 1, 1.1f, .35f);
  return node;
}

void FortuneWheelWeekNode::flash() {
  if (todayNode_) todayNode_->run(engine::blink(3, .75f));
}

int FortuneWheelWeekNode::extraOn(int amount) const { return int((int64_t(amount) * extraPercents[bonusDay_ - 1] + 99) / 100); }

std::string FortuneWheelWeekNode::todaysPicture() const { return percentPicture(bonusDay_, Today); }
