// The skills as last received from the server, and the commands that change them.
#include <algorithm>
#include <cmath>

#include "Api.h"
#include "Commands.h"
#include "RobotLadder.h"
#include "SkillTables.h"
#include "core/Ask.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "engine/App.h"
#include "scenes/home/Api.h"
#include "social/news/Api.h"
#include "ui/popups/PopupManager.h"

struct PlayerSkillManager::State {
  const SkillRecord& of(SkillType skill) const { return skills[size_t(skill)]; }
  match::Skills& onSide(int side) { return factors[side == 2]; }

  std::array<SkillRecord, allSkills.size()> skills{};
  bool fetched = false;
  std::array<match::Skills, 2> factors{};
};

namespace {

constexpr const char* reminderTag = "PlayerSkill";

bool skillsOn() { return delegate()->featureOn("skills"); }
int configuredLevel(SkillType skill) { return delegate()->robotSkillLevels[size_t(skill)]; }
Stored<bool> skillExclamation() { return Stored<bool>(Of::Account, "ShowSkillExclamation", true); }

}  // namespace

PlayerSkillManager::PlayerSkillManager() : state_(new State) {}

PlayerSkillManager* PlayerSkillManager::getInstance() {
  static auto* instance = new PlayerSkillManager;
  return instance;
}

void PlayerSkillManager::forgetAccount() {
  state_->skills = {};
  NotificationManager::getInstance()->unscheduleNotification(reminderTag);
}

void PlayerSkillManager::fetchData(Fn done) {
  state_->fetched = false;
  ask(account, command::skills, Body::literal("{}"), [this, done](const Reply& reply) {
    if (reply.ok) {
      state_->fetched = true;
      for (SkillType skill : allSkills) state_->skills[size_t(skill)] = readSkillRecord(reply.result, skill);
      scheduleSkillNotification();
      fetched.emit();
    }
    engine::fire(done);
  });
}

void PlayerSkillManager::fetchMissing() {
  if (!state_->fetched) fetchData();
}

void PlayerSkillManager::send(int command, SkillType skill, Fn done) {
  auto answered = [this, command, done](const Reply& reply) {
    const bool raisesLevel = command == command::skipSkillLevel || command == command::upgradeSkill;
    if (raisesLevel && !reply.silent) RobotLadder().playerRose();
    fetchData(done);
  };
  ask(account, command, {{"skill", skillKey(skill)}}, answered, {.spends = true});
}

void PlayerSkillManager::startUpgradingProcess(SkillType skill, Fn done) { send(command::startSkillUpgrade, skill, std::move(done)); }
void PlayerSkillManager::skipSkillLevelWithDiamond(SkillType skill, Fn done) { send(command::skipSkillLevel, skill, std::move(done)); }
void PlayerSkillManager::upgradeSkillLevel(SkillType skill, Fn done) { send(command::upgradeSkill, skill, std::move(done)); }
void PlayerSkillManager::watchedVideoForSkill(SkillType skill, Fn done) { send(command::skillVideoWatched, skill, std::move(done)); }

void PlayerSkillManager::setSkillPlayLevel(SkillType skill, int level, Fn done) {
  ask(app, command::setSkillLevel, {{"skill", skillKey(skill)}, {"level", level}}, [this, done](const Reply&) { fetchData(done); });
}

int PlayerSkillManager::getSkillLevel(SkillType skill) const { return skillsOn() ? state_->of(skill).level : configuredLevel(skill); }
int PlayerSkillManager::getSkillMaxLevel(SkillType skill) const { return skillsOn() ? state_->of(skill).maxLevel : configuredLevel(skill); }
int PlayerSkillManager::getSkillUpgradeCostGold(SkillType skill) const { return state_->of(skill).upgradeGold; }
int PlayerSkillManager::getSkillSkipCostDiamond(SkillType skill) const { return state_->of(skill).skipDiamond; }
bool PlayerSkillManager::canWatchVideoForSkill(SkillType skill) const { return state_->of(skill).videoAllowed; }
bool PlayerSkillManager::isSkillReadyForUpgrade(SkillType skill) const { return state_->of(skill).ready; }
bool PlayerSkillManager::isSkillBeingUpgraded(SkillType skill) const { return state_->of(skill).upgrading || state_->of(skill).ready; }

SkillLevels PlayerSkillManager::getSkillLevels() const {
  return {.scale = getSkillLevel(SkillType::scale),
          .jump = getSkillLevel(SkillType::jump),
          .kick = getSkillLevel(SkillType::kick),
          .move = getSkillLevel(SkillType::move)};
}

double PlayerSkillManager::getRemainingTimeSecondsForSkill(SkillType skill) const {
  const SkillRecord& record = state_->of(skill);
  return record.upgrading ? std::max(0., std::ceil(record.endTime.left())) : 0;
}

bool PlayerSkillManager::isAnySkillFinishedUpgrade() const {
  return std::ranges::any_of(allSkills, [this](SkillType s) { return state_->of(s).upgrading && getRemainingTimeSecondsForSkill(s) < 1; });
}

bool PlayerSkillManager::isAllowedToUpgrade(SkillType skill) const {
  const int least = state_->of(skill).maxLevel - widestSkillLead;
  return std::ranges::all_of(state_->skills, [least](const SkillRecord& other) { return other.maxLevel >= least; });
}

bool PlayerSkillManager::isAllSkillsReachedMax() const {
  return std::ranges::all_of(allSkills, [this](SkillType skill) { return getSkillLevel(skill) >= topSkillLevel; });
}

int PlayerSkillManager::getNotificationCount() const {
  int affordable = 0;
  for (SkillType skill : allSkills) {
    if (isSkillBeingUpgraded(skill)) return 1;
    const SkillRecord& record = state_->of(skill);
    if (UserSettings::getInstance()->getGold() > record.upgradeGold && isAllowedToUpgrade(skill) && record.maxLevel != topSkillLevel)
      ++affordable;
  }
  return affordable;
}

bool PlayerSkillManager::showSkillExclamation() const { return skillExclamation(); }

void PlayerSkillManager::setSkillLevels(int side, const SkillLevels& levels) { state_->onSide(side) = factorsOfLevels(levels); }
void PlayerSkillManager::setSkillFactors(int side, const match::Skills& factors) { state_->onSide(side) = factors; }
float PlayerSkillManager::getKickFactor(int side) const { return state_->onSide(side).kick; }
float PlayerSkillManager::getMoveFactor(int side) const { return state_->onSide(side).move; }
float PlayerSkillManager::getJumpFactor1(int side) const { return state_->onSide(side).jump; }
float PlayerSkillManager::getScaleFactor(int side) const { return state_->onSide(side).scale; }
float PlayerSkillManager::getScaleFactorForLevel(int level) { return factorsOfLevels({.scale = level}).scale; }

float PlayerSkillManager::getJumpFactor2(int side) const {
  const double half = (double(getJumpFactor1(side)) - 1) * .5 + 1;
  return float(half * half);
}

void PlayerSkillManager::openSkillPage() {
  if (!skillsOn()) return;
  auto open = [] {
    openSkillsPopup([] {
      skillExclamation().set(false);
      if (delegate()->pageState == pages::Modes) ModesScene::updateSkillBadge();
    });
  };
  if (!isAnySkillFinishedUpgrade()) return open();
  auto fetched = [open, busy = Busy()]() mutable {
    busy.end();
    open();
  };
  fetchData(engine::guard(engine::page()->alive, engine::guard(PopupManager::getInstance()->wanted, fetched)));
}

void PlayerSkillManager::scheduleSkillNotification() {
  auto* notifications = NotificationManager::getInstance();
  notifications->unscheduleNotification(reminderTag);
  const auto running = std::ranges::find_if(allSkills, [this](SkillType skill) { return state_->of(skill).upgrading; });
  const int seconds = running == allSkills.end() ? 0 : int(getRemainingTimeSecondsForSkill(*running));
  if (seconds == 0) return;
  notifications->scheduleNotification(reminderTag, tr("Your power upgrade is ready! To complete the upgrade, log in now!"),
                                      seconds / 60 + 1, true);
}

SkillLevels PlayerSkillManager::createNewRobotSkillConfig(int botId) {
  easyRobot = false;
  if (!skillsOn()) return getSkillLevels();
  const RobotLadder ladder;
  easyRobot = ladder.mode() == RobotLadder::Mode::Easy;
  const SkillLevels robot = ladder.nextRobot(getSkillLevels());
  tell(command::robotSkills, {{"botid", botId}, {"scale", robot.scale}, {"jump", robot.jump}, {"kick", robot.kick}, {"move", robot.move}});
  return robot;
}

void PlayerSkillManager::processRobotMatchResult(int result) { RobotLadder().matchEnded(result == 1); }
