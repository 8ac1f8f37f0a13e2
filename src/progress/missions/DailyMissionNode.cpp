#include "DailyMissionNode.h"

#include "core/AudioManager.h"
#include "ui/Effects.h"
#include "ui/Make.h"

namespace {
constexpr int dimmedRow = 150;
}

TextStyle DailyMissionNode::textLook(float size, Vec2 box, bool completed) {
  TextStyle style = look(size, completed ? Color{158, 240, 249} : Color{34, 31, 25}).plain().boxed(box, engine::Align::Start);
  style.lineGap = -2_u;
  style.shrink = true;
  return style;
}

DailyMissionNode::DailyMissionNode(DailyMission shown) : mission(std::move(shown)) {
  const char* bar = mission.completed ? "popup/dailyMission/missionSucceed.png" : "popup/dailyMission/missionwaiting.png";
  rowButton = addButton(this, {.at = {.02_h, 0}, .height = .125_h}, bar, [this] {
    sound("wrong.wav");
    if (!progressLabel->busy()) progressLabel->run(engine::blink(3, .4f));
  });
  rowButton->noPressScale = true;
  rowButton->onPressFilter([this](ButtonImage*) { return !mission.completed; });

  const Rect row = rowButton->box();
  const Vec2 tick{row.x + .05_h, 0};
  add<Sprite>({.at = tick, .height = .036_h}, "popup/dailyMission/tik-bg.png");
  tickSprite = add<Sprite>({.at = tick, .height = .05_h, .hidden = !mission.collected}, "popup/dailyMission/tik.png");
  textLabel = addText(this, {.at = {tick.x + .044_h, 0}, .anchor = engine::corner::left}, mission.text,
                      textLook(11_u, {.54f * row.w, .1_h}, mission.completed));
  addRewardButton(row.center().x + .385_h);
  progressLabel = addText(this, {.at = {row.center().x + .21_h, 0}}, sformat("%d/%d", mission.progress, mission.goal),
                          look(12.5_u, ink::white, "forcetogrobold").within(.55f * miniRewardButton->size().x));

  if (mission.collected) lookCollected(0);
  if (holdsGold()) fx::glow(miniRewardButton->image);
  if (!mission.completed)
    for (Node* part : std::initializer_list<Node*>{miniRewardButton->label, coinSprite}) part->opacity(dimmedRow);
}

void DailyMissionNode::addRewardButton(float x) {
  const char* picture = mission.completed ? "popup/dailyMission/miniReward.png" : "popup/dailyMission/miniReward-passive.png";
  miniRewardButton = addButton(this, {.at = {x, 0}, .height = .08_h, .name = "missionGold"}, picture, intFormat(mission.reward), {});
  const Vec2 size = miniRewardButton->size();
  miniRewardButton->labelFitH(11_u);
  miniRewardButton->label->maxWidth(.55f * size.x);
  miniRewardButton->setLabelOffset({-.12f * size.x, size.y / 20});
  coinSprite = miniRewardButton->holder->add<Sprite>(
      {.at = {.37f * size.x, size.y / 20}, .anchor = engine::corner::right, .height = .035_h}, "page/purchase/goldParticle.png");
}

void DailyMissionNode::stampTick() {
  sound("but3.wav");
  fx::jump(tickSprite, 2);
}

void DailyMissionNode::disableLine() {
  mission.collected = true;
  lookCollected(.2f);
}

void DailyMissionNode::lookCollected(float seconds) {
  Label* amount = miniRewardButton->label;
  TextStyle style = amount->style().plain();
  style.color = ink::white;
  amount->style(style);
  miniRewardButton->image->stopActions();
  miniRewardButton->image->run(engine::fadeTo(0, seconds));
  for (Node* part : std::initializer_list<Node*>{rowButton->image, amount, coinSprite, textLabel, progressLabel})
    part->run(engine::fadeTo(dimmedRow, seconds));
}
