#pragma once
// The player's four skills: their levels, their upgrades, and what they do to a match.

#include <array>
#include <string>

#include "core/Words.h"
#include "engine/Life.h"

class Json;
namespace match {
struct Skills;
}

enum class SkillType { move, jump, kick, scale };
inline constexpr std::array allSkills{SkillType::move, SkillType::jump, SkillType::kick, SkillType::scale};
inline constexpr int topSkillLevel = 10;
inline constexpr int widestSkillLead = 2;  // a skill further ahead of the weakest cannot be upgraded

// Fill it by name: its order is not that of `SkillType`.
struct SkillLevels {
  int scale = 1;
  int jump = 1;
  int kick = 1;
  int move = 1;
  friend bool operator==(const SkillLevels&, const SkillLevels&) = default;
};
SkillLevels skillLevelsFrom(const Json& skill);  // the "skill" of a profile

// The skills as last received from the server. With the feature "skills" off, everybody has the configured levels.
class PlayerSkillManager {
 public:
  static PlayerSkillManager* getInstance();

  // `done` always runs, also after a failure. After a command the skills are fetched first, so they show whether it worked.
  void fetchData(Fn done = {});
  void fetchMissing();  // only if the latest fetch has brought nothing
  void startUpgradingProcess(SkillType skill, Fn done = {});
  void skipSkillLevelWithDiamond(SkillType skill, Fn done = {});
  void upgradeSkillLevel(SkillType skill, Fn done = {});  // collects a finished upgrade
  void watchedVideoForSkill(SkillType skill, Fn done = {});
  void setSkillPlayLevel(SkillType skill, int level, Fn done = {});
  engine::Signal<> fetched;  // the levels may have changed

  int getSkillLevel(SkillType skill) const;  // in play
  SkillLevels getSkillLevels() const;
  int getSkillMaxLevel(SkillType skill) const;  // the highest reached
  int getSkillUpgradeCostGold(SkillType skill) const;
  int getSkillSkipCostDiamond(SkillType skill) const;
  bool canWatchVideoForSkill(SkillType skill) const;
  bool isSkillReadyForUpgrade(SkillType skill) const;
  bool isSkillBeingUpgraded(SkillType skill) const;  // or ready
  double getRemainingTimeSecondsForSkill(SkillType skill) const;
  bool isAnySkillFinishedUpgrade() const;
  bool isAllowedToUpgrade(SkillType skill) const;
  bool isAllSkillsReachedMax() const;
  int getNotificationCount() const;   // for the home page's badge
  bool showSkillExclamation() const;  // the skills page has never been seen

  // The factors of a match; `side` is 1 or 2.
  void setSkillLevels(int side, const SkillLevels& levels);
  void setSkillFactors(int side, const match::Skills& factors);
  float getKickFactor(int side) const;
  float getMoveFactor(int side) const;
  float getJumpFactor1(int side) const;  // of the take-off
  float getJumpFactor2(int side) const;  // of the gravity
  float getScaleFactor(int side) const;
  static float getScaleFactorForLevel(int level);

  void openSkillPage();
  void scheduleSkillNotification();
  void forgetAccount();

  SkillLevels createNewRobotSkillConfig(int botId);
  void processRobotMatchResult(int result);  // 1 won, 0 drawn, -1 lost
  bool easyRobot = false;                    // the latest robot is one of the easy ones

 private:
  PlayerSkillManager();
  void send(int command, SkillType skill, Fn done);
  struct State;
  State* state_;  // lives as long as the process
};

void openSkillsPopup(Fn closed);  // in place of one that is open
void refreshSkillsPopup();        // the open one, if any, with fresh data
void openWeakCharPopup();
