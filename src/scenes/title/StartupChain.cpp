#include "StartupChain.h"

#include "account/links/Api.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "game/skills/Api.h"
#include "net/SocketTCP.h"
#include "progress/bags/Api.h"
#include "progress/events/Api.h"
#include "progress/missions/Api.h"
#include "store/ads/Api.h"
#include "store/catalogue/Api.h"
#include "teams/service/Api.h"

namespace {
constexpr bool needed = true;
constexpr int mostRefusals = 3;
constexpr float patience = 20;  // seconds; a little more than a request waits for its answer
}  // namespace

std::vector<StartupChain::Step> StartupChain::toHomePage() {
  return {
      {[](Fn next, const Progress& progress) {
        Bridge::getInstance()->checkUnfinishedTransactions();
        QXAssetManager::getInstance()->fetchStoreData([next, progress](bool inProgress, float percent) {
          if (inProgress) return progress(percent);
          next();
        });
      }},
      {[](Fn next, auto&) {
        GameServicesManager::getInstance()->reportGameServicesID();
        RewardedVideoManager::getInstance()->fetchData(next);
      }},
      {[](Fn next, auto&) { DailyMissionManager::getInstance()->fetchMissionData(next, false); }},
      {[](Fn next, auto&) { EventManager::getInstance()->fetchEvents(true, next); }},
      {[](Fn next, auto&) { TeamManager::getInstance()->fetchTeamData(true, next); }},
      {[](Fn next, auto&) { TimedBag::checkTimedBagAtLogin(next); }},
      {[](Fn next, auto&) { GameManager::fetchProfileData(app, next); }, needed},
      {[](Fn next, auto&) { PlayerSkillManager::getInstance()->fetchData(next); }},
      {[](Fn, auto&) { delegate()->gotoCurrentGameModeScene(true); }},
  };
}

void StartupChain::start() {
  watch(Session::JoinLobby);
  watch(command::profile);
  delegate()->mainSocket->connectToLobby(engine::guard(alive_, [this] { go(0); }), engine::guard(alive_, failed_));
}

// Gives up after some refusals in a row, because the request is repeated until it is granted, and the player would wait for ever.
void StartupChain::watch(int command) {
  onPush(alive_, command, [this, command](const Reply& reply) {
    int& refusals = refusals_[command];
    refusals = reply.ok ? 0 : refusals + 1;
    if (refusals == mostRefusals) engine::fire(failed_);
  });
}

void StartupChain::go(size_t step) {
  step_.renew();
  if (step >= steps_.size() || !delegate()->mainSocket->connected()) return;  // a lost line raises an event of its own
  waitFor(step);
  const auto next = [this, step] { go(step + 1); };
  const auto progressed = [this, step](float percent) {
    waitFor(step);
    progress_(percent);
  };
  steps_[step].run(engine::guard(step_, next), engine::guard(step_, progressed));
}

void StartupChain::waitFor(size_t step) {
  patience_.stop();
  patience_ = engine::after(step_, patience, [this, step] {
    if (steps_[step].needed) return engine::fire(failed_);
    go(step + 1);
  });
}
