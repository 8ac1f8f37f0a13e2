#include "PopupDailyMission.h"

#include <algorithm>

#include "DailyMissionNode.h"
#include "MissionClaim.h"
#include "MissionService.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "engine/App.h"
#include "progress/events/Api.h"
#include "scenes/home/Api.h"
#include "ui/Counters.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/popups/PopupManager.h"

using namespace engine;

namespace {

std::string clockText(int seconds) {
  const std::string minutes = sformat("%02d:%02d", seconds / 60 % 60, seconds % 60);
  return seconds < 3600 ? minutes : sformat("%d:%s", seconds / 3600, minutes);
}

}  // namespace

void openMissions(Fn closed) {
  MissionService& service = MissionService::get();
  if (!service.switchedOn()) return;
  const auto fetched = [&service, closed, busy = std::make_shared<Busy>(40), page = Alive::Token(page()->alive),
                        wanted = Alive::Token(PopupManager::getInstance()->wanted)](bool ok) {
    busy->end();
    if (!page || !wanted || delegate()->pageSwitching || delegate()->isCutOff()) return;
    if (refused({.ok = ok}, tr("Daily Missions"))) return;
    service.newMissionAchieved = false;
    openPopup<PopupDailyMission>(std::exchange(service.newMissionsSet, false), closed);
  };
  service.fetch(fetched, true);
}

void PopupDailyMission::setUp(bool newMissions, Fn closed) {
  newMissions_ = newMissions;
  closed_ = std::move(closed);
  failedClaims_ = MissionService::get().failedClaims;
  popup->onDestroy([](Popup*) {
    if (delegate()->pageState == pages::Modes) DailyMissionManager::getInstance()->fetchMissionData(ModesScene::updateMissionsBadge, false);
  });
}

void PopupDailyMission::build() {
  const MissionService& service = MissionService::get();
  nextDay_ = service.nextMissions();
  board_ = content()->add<Sprite>({.at = {-.05_h, 0}, .z = -1, .height = .65_h}, "popup/dailyMission/missionBg.png")->box();
  const Place corner{.at = {board_.right(), board_.top()}, .z = 1, .anchor = {.7f, .7f}, .height = .125_h, .name = "close"};
  addButton(content(), corner, "button/close.png", [this] { close(); })->onPressFilter([this](ButtonImage*) { return !animating_; });
  addText(content(), {.at = {board_.x + board_.w / 6, board_.top() - board_.h / 9}, .anchor = corner::left}, tr("Daily Missions"),
          look(13_u, ink::gold).within(.45f * board_.w));

  const bool waiting = service.diamondRewardCollected;
  if (waiting)
    waitForNextMission();
  else
    missionActive();
  setTime(waiting ? service.remainingTimeForNextMissions() : service.remainingTimeToFinish());
  initRewardButton();
  const bool streak = service.consecutiveMissionsCount > 0;
  if (streak) setLoyaltyBanner();
  beckon(true);
  content()->scale(getSceneScale() * getSceneScale() * (streak ? 1.2f : 1.25f));
  if (streak) content()->pos({0, .045_h});  // makes room for the streak's ribbon below the board
}

bool PopupDailyMission::nextDayHasBegun() const { return !rows_.empty() && nextDay_.left() <= 0; }

// After a failed claim, rows may wrongly show a reward as collected. On the next day, they show missions that are over.
bool PopupDailyMission::outOfDate() const { return MissionService::get().failedClaims != failedClaims_ || nextDayHasBegun(); }

void PopupDailyMission::step(float) {
  if (animating_ || !outOfDate()) return;
  if (nextDayHasBegun())
    reopen(0);
  else
    close();
}

void PopupDailyMission::missionActive() {
  const Vec2 time{board_.right() - board_.w / 5.5f, board_.top() - board_.h / 9};
  addText(content(), {.at = time + Vec2{0, .02_h}}, tr("Remaining Time"), look(8_u, {179, 206, 0}).within(.18f * board_.w));
  timeLabel_ = addText(content(), {.at = time - Vec2{0, .016_h}}, "", look(12_u, ink::gold, "forcetogrobold"));
  for (const DailyMission& mission : MissionService::get().today.missions) addRow(mission);
  after(alive, .5f, [this] { rewardButtonArmed_ = true; });
}

void PopupDailyMission::addRow(const DailyMission& mission) {
  const auto position = float(rows_.size());
  auto* row = rows_.emplace_back(content()->add<DailyMissionNode>(mission));
  const Vec2 size = row->rowButton->size();
  const Vec2 place{0, board_.top() - board_.h / 3 - position * size.y};
  row->pos(newMissions_ ? Vec2{.5_w + size.x, place.y} : place);
  if (newMissions_) row->run(sequence(delay(.1f * position), moveTo(place, .25f, ease::out(3))));
  if (row->holdsGold()) after(alive, .3f + .1f * position, [row] { row->stampTick(); });
  row->miniRewardButton->onPressFilter([this, row](ButtonImage*) { return !animating_ && row->holdsGold(); });
  row->miniRewardButton->onTap([this, row](ButtonImage*) { collectGold(row); });
}

void PopupDailyMission::waitForNextMission() {
  const Rect panel = content()->add<Sprite>({.at = {0, -.04_h}, .height = .42_h}, "popup/dailyMission/nextBg.png")->box();
  const float x = panel.center().x + .12f * panel.w;
  Label* title = addText(content(), {.at = {x, .05_h}}, tr("Next Missions"), look(24_u, {75, 59, 29, 220}).plain().within(.55f * panel.w));
  timeLabel_ = addText(content(), {.at = {x, title->box().y + .01_h}, .anchor = corner::top}, "",
                       look(40_u, {93, 124, 0}, "forcetogrobold").shaded({0, 0, 0, 45}).within(.6f * panel.w));
  rewardButtonArmed_ = true;
}

void PopupDailyMission::initRewardButton() {
  const bool active = allCompleted();
  rewardNode_ = content()->add<Node>({.at = {0, board_.y + .25f * .145_h}});
  const char* picture = active ? "popup/dailyMission/getReward.png" : "popup/dailyMission/getReward-passive.png";
  rewardButton_ = addButton(rewardNode_, {.height = .145_h, .name = "missionDiamonds"}, picture, [this] { claim(); });
  rewardButton_->onPressFilter([this](ButtonImage*) { return !animating_; });
  rewardButton_->pressScale = active ? 1 : .92f;

  const Vec2 size = rewardButton_->size();
  Node* line = rewardButton_->holder->add<Node>();
  Label* words =
      addText(line, {.anchor = corner::left}, tr("Get Reward"), look(14_u, {0, 0, 0}).shaded({247, 247, 60, 112}).within(.41f * size.x));
  Label* amount =
      addText(line, {.at = {words->box().right() + .05f * size.x, 0}, .anchor = corner::left},
              to_string(MissionService::get().missionDiamondReward), look(14.5_u).outlined(1_u, {20, 33, 61}).within(.12f * size.x));
  Sprite* diamond = line->add<Sprite>({.at = {amount->box().right() + .025f * size.x, 0}, .anchor = corner::left, .height = .04_h},
                                      "page/purchase/diamondMarket.png");
  line->pos({.09f * size.x - diamond->box().right() / 2, size.y / 20});
  if (active) return;
  setCascadeOpacity(line, 150);
  diamond->tint({150, 150, 150});
}

void PopupDailyMission::setLoyaltyBanner() {
  const MissionService& service = MissionService::get();
  constexpr Color teal{10, 83, 87};
  Node* loyalty = rewardNode_->add<Node>({.z = -1});
  const Rect banner = loyalty->add<Sprite>({.height = .12_h}, "popup/dailyMission/loyaltyBanner.png")->box();
  const float y = -.006_h;
  const Rect day = loyalty->add<Sprite>({.at = {banner.x + .075_h, y}, .height = .08_h}, "popup/dailyMission/consecutiveBg.png")->box();
  addText(loyalty, {.at = day.center() - Vec2{0, .007_h}}, tr("Day") + " " + to_string(service.consecutiveMissionsCount),
          look(8_u, teal).plain().within(.825f * day.w));
  addText(loyalty, {.at = {day.right() + .015_h, y}, .anchor = corner::left}, tr("Success Streak"),
          look(11_u, {75, 59, 29}).plain().within(.45f * banner.w));
  const Rect diamond =
      loyalty->add<Sprite>({.at = {banner.right() - .06_h, y}, .height = .032_h}, "page/purchase/diamondMarket.png")->box();
  addText(loyalty, {.at = {diamond.x - .01_h, y}, .anchor = corner::right}, "+" + to_string(service.streakBonus()),
          look(14_u, teal).shaded({255, 255, 255, 75}).within(.165f * banner.w));
  loyalty->run(sequence(delay(newMissions_ ? .5f : .2f), moveBy({0, -.1_h}, .4f, ease::backOut)));
}

void PopupDailyMission::setTime(int seconds) {
  constexpr int margin = 5;  // extra seconds, after which the server's period is surely over
  const auto atZero = [this] { after(alive, 1, [this] { renew(); }); };
  countdown(timeLabel_, Deadline::in(seconds + margin), clockText, seconds + margin > 0 ? Fn(atZero) : Fn());
}

void PopupDailyMission::renew() {
  if (animating_ || firstWithGold() || allCompleted()) return;  // what is earned can still be taken
  MissionService::get().today.missions.clear();
  reopen(0);
}

// Passes `closed_` on to the next board, so that it runs when that one closes.
void PopupDailyMission::reopen(float pause) {
  after(page()->alive, pause, [closed = std::exchange(closed_, {})] { openMissions(closed); });
  close();
}

bool PopupDailyMission::allCompleted() const {
  return std::ranges::count_if(rows_, [](const DailyMissionNode* row) { return row->mission.completed; }) == missionsADay;
}

DailyMissionNode* PopupDailyMission::firstWithGold() const {
  const auto row = std::ranges::find_if(rows_, &DailyMissionNode::holdsGold);
  return row == rows_.end() ? nullptr : *row;
}

// Lets all buttons with a reward glow, or stops the glow while a reward is being collected.
void PopupDailyMission::beckon(bool on) {
  const auto set = [on](Sprite* image, int grey) {
    image->stopActions();
    image->tint(ink::white);
    if (on) fx::glow(image, grey);
  };
  for (DailyMissionNode* row : rows_)
    if (row->holdsGold()) set(row->miniRewardButton->image, 160);
  if (allCompleted()) set(rewardButton_->image, 200);
}

void PopupDailyMission::claim() {
  if (rewardButtonArmed_ && allCompleted()) {
    DailyMissionNode* row = firstWithGold();
    autoCollect_ = row != nullptr;
    return row ? collectGold(row) : collectDiamonds();
  }
  sound("wrong.wav");
  if (!rewardButtonArmed_) return;
  const auto blinkAnew = [](Node* node, float seconds) {
    constexpr int blinking = 33;
    node->stopTag(blinking);
    node->visible(true);
    node->run(blink(2, seconds), blinking);
  };
  for (DailyMissionNode* row : rows_)
    if (!row->mission.completed) blinkAnew(row, .3f);
  if (!rows_.empty()) return;
  sound("wrong.wav");
  blinkAnew(timeLabel_, .5f);
}

void PopupDailyMission::collectGold(DailyMissionNode* row) {
  if (animating_) return;
  MissionService::get().collectGold(row->mission.type);
  const auto landed = [row] {
    row->disableLine();
    sound("correct.wav");
  };
  const auto over = [this] {
    beckon(true);
    if (std::exchange(autoCollect_, false)) claim();
  };
  giveReward(to_string(int(row->mission.type)), row->miniRewardButton, row->mission.reward, landed, over);
}

void PopupDailyMission::collectDiamonds() {
  if (animating_) return;
  const int amount = MissionService::get().diamondReward();
  MissionService::get().collectDiamonds();
  giveReward("Diamond", rewardButton_, amount, {}, [this] { reopen(1); });
}

void PopupDailyMission::giveReward(const std::string& action, ButtonImage* from, int amount, Fn landed, Fn over) {
  Bridge::getInstance()->reportGAIEvent("Mission Reward Collect", action, "");
  sound("purchase.wav");
  beckon(false);
  animating_ = true;
  popup->closableByBackKey = false;
  const auto cleanUp = [this, over] {
    animating_ = false;
    popup->closableByBackKey = true;
    const auto goOn = [this, over] {
      if (!outOfDate()) over();
    };
    // The next claim, or the next board, waits until an event's reward has been taken.
    EventManager::getInstance()->checkIfCompletedEvent(EventManager::CompleteMissions, guard(alive, goOn));
  };
  popup->add<MissionClaim>(Place{.z = 2}, MissionClaim::Plan{amount, from == rewardButton_, from, std::move(landed), cleanUp});
}
