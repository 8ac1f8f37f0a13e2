#include "OfflineAI.h"

#include <algorithm>

#include "BotEmotes.h"
#include "BotMind.h"
#include "BotPowers.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/RobotMatches.h"
#include "core/Stored.h"
#include "engine/Random.h"
#include "game/local/GuardedScore.h"
#include "game/skills/Api.h"

struct OfflineAI::Units {
  explicit Units(OfflineAI& bot) : mind(bot, bot), powers(bot, bot), emotes(bot.onSmiley) {}
  BotMind mind;
  BotPowers powers;
  BotEmotes emotes;
};

OfflineAI::OfflineAI() : silent(engine::roll(5) == 0), units_(std::make_unique<Units>(*this)) {
  features = delegate()->match.roomFeatures;
  tutorial = delegate()->match.tutorialMatch;
}

OfflineAI::~OfflineAI() = default;

void OfflineAI::calculateMistakeFrequencyFromFans(int fans) {
  handicap = robotsToBeat() > 0;
  if (handicap) {  // a newcomer is meant to win
    mistake = 1;
    return;
  }
  const float worst = float(delegate()->number("mistakeFrequencyMax")) * .01f;
  const float mostFans = float(delegate()->number("mistakeFrequencyMaxFans"));
  const float lacking = std::max(0.f, (mostFans - float(fans)) / mostFans);
  mistake = std::clamp(worst * ((lacking + 1) * (lacking + 1) - 1) / 3, 0.f, 1.f);
  mistake = std::clamp(mistake + float(engine::roll(200)) * .001f - .1f, 0.f, 1.f);
  if (PlayerSkillManager::getInstance()->easyRobot) mistake += (1 - mistake) / 2;
  if (delegate()->match.robotMatch) {
    const int winsInARow = robotWinsInARow();
    mistake = std::clamp(mistake - .025f * float(winsInARow), 0.f, 1.f);
  }
  units_->powers.chooseCounterItems();
}

void OfflineAI::setMistakeFrequency(float v) {
  handicap = false;
  mistake = std::clamp(v, 0.f, 1.f);
  units_->powers.chooseCounterItems();
}

void OfflineAI::reset() {
  units_->mind.kickOff();
  units_->powers.dropPending();
}

void OfflineAI::step(float f) {
  units_->emotes.step(f);
  useItemNow = false;
  BotMind& mind = units_->mind;
  if (mind.step(f) && mind.playing()) units_->powers.step(f, mind.busyWithBall());
}

void OfflineAI::scoredGoal() { goalFell(true); }

void OfflineAI::lostGoal() { goalFell(false); }

void OfflineAI::goalFell(bool own) {
  GameManager::increaseEncryptedData(scoreCounter(own ? otherSide(humanSide) : humanSide));
  const auto score = guardedScore();
  score1 = score[0];
  score2 = score[1];
  units_->mind.goalFell(own);
  units_->emotes.goalFell(own);
}

void OfflineAI::smileyAnswerToPlayer(int emote) { units_->emotes.answer(emote); }
