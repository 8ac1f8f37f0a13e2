#include "HubPage.h"

#include "Commands.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "engine/Clock.h"
#include "game/skills/Api.h"
#include "match/Bytes.h"
#include "net/SocketTCP.h"
#include "progress/events/Api.h"
#include "progress/missions/Api.h"
#include "scenes/home/Api.h"
#include "store/boosters/Api.h"
#include "store/offers/Api.h"
#include "teams/service/Api.h"

bool HubPage::hasParam(const char* name) { return delegate()->pageParams.contains(name); }

void HubPage::offerOrAdvertise() {
  if (!checkShowOffers()) GameManager::getInstance()->checkShowAdvertisement();
}

void HubPage::watchOnlineCount(std::function<void(int)> show) {
  constexpr float interval = 4;
  const auto take = [this, show](const Reply& reply) {
    if (reply.bytes.size() >= 4 && content()->visible()) show(ByteReader(reply.bytes).i32());
  };
  const auto askCount = [this, take] {
    if (content()->visible() && delegate()->mainSocket->connected())
      ask(alive, command::playersOnline, {}, take, {.raw = true, .limit = interval});
  };
  askCount();
  engine::every(alive, interval, askCount);
}

void HubPage::keepOnlineCount(const std::string& shown) {
  if (shown.size() > 1) lastOnlineCount() = shown;
}

void HubPage::catchUp() {
  delegate()->checkAutoAcceptMatchRequest();
  GameManager::checkOfflineAIKillJSON();
  GameManager::checkNewVersion();
  SpecialProductManager::getInstance()->getSpecialProductData(false);
  EventManager::getInstance()->fetchEvents(false);
  TeamManager::getInstance()->fetchTeamData(false);
  DailyMissionManager::getInstance()->fetchMissionData(ModesScene::updateMissionsBadge, false);
  PlayerSkillManager::getInstance()->fetchMissing();
}

void HubPage::refreshProfileSoon(Fn done) {
  engine::after(alive, 2, [this, done] { GameManager::fetchProfileData(alive, done); });
}

void HubPage::showAchievedMission() {
  if (DailyMissionManager::getInstance()->isNewMissionAchived()) openMissions();
}

void HubPage::checkLine() {
  SocketTCP& line = *delegate()->mainSocket;
  if (delegate()->offline || line.connected() || line.connecting()) return;
  line.killSocket();
  line.triggerEventConnection(SocketTCP::Lost);
}
