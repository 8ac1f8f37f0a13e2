#include "NewsActions.h"

#include "Commands.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "net/ServerSettings.h"
#include "platform/Device.h"
#include "progress/events/Api.h"
#include "progress/missions/Api.h"
#include "scenes/home/Api.h"
#include "store/campaigns/Api.h"

namespace {

void visitSponsor(Alive::Token board) {
  std::string id = UserSettings::getInstance()->getUserID();
  removeNonIntegers(id);
  platform::openUrl(serverSettings().sponsorPage + "?r=VORBEL&id=" + id);
  Bridge::getInstance()->reportGAIEvent("Varnholt2", "PollLink", "");
  engine::after(std::move(board), 1, [] {
    auto answered = [](const Reply& reply) {
      const std::string type = reply.result.text("rewardType");
      if (reply.ok && type == "varnholt") EventManager::getInstance()->showEventCompletedPopup(type, reply.result.number("rewardValue"));
    };
    ask(engine::page()->alive, command::completeEvent, {}, answered);
  });
}

void followLinkForGold(const std::string& link) {
  if (!platform::openUrl(link)) return;
  Stored<double>(Of::Account, "linkForGoldEarnTime") = engine::wholeEpochSeconds() + 30;
  GameManager::getInstance()->checkLinkForGold();
}

// False in the lobby, where the news board can be opened, too.
bool onHomePage() { return delegate()->pageState == pages::Modes; }

void goToFriends() {
  if (onHomePage()) return ModesScene::openNewFriendsWindow();
  delegate()->openNewFriends = true;
  delegate()->page("Modes");
}

void goToCups() {
  if (onHomePage()) return ModesScene::openZebCup();
  delegate()->page("Modes");
}

void goToLobby(const char* opening) { delegate()->page("Menu", {{opening, "OK"}}, false); }

}  // namespace

void followNews(const NewsItem& item, Alive::Token board) {
  const std::map<std::string, Fn> actions{
      {"VARNHOLT", [&] { visitSponsor(board); }},
      {"LINK", [&] { platform::openUrl(item.param3); }},
      {"LINK_FOR_GOLD", [&] { followLinkForGold(item.param3); }},
      {"STORE", [] { delegate()->page("Store"); }},
      {"PROMOTION", [] { openPromotion(); }},
      {"MISSIONS", [] { openMissions(); }},
      {"SEASON", [] { delegate()->page("Menu"); }},
      {"SEASON_ROOMS", [] { goToLobby("openPlay"); }},
      {"SPECIAL_ROOMS", [] { goToLobby("openPlaySpecial"); }},
      {"FRIENDS", goToFriends},
      {"CUP", goToCups},
      {"SHOW_CAMPAIGN", [] { EventManager::getInstance()->showSeasonCampaign(); }},
      {"SHOW_REWARD_CAMPAIGN", [] { EventManager::getInstance()->showEventCampaign(); }},
  };
  if (const auto found = actions.find(item.param1); found != actions.end()) found->second();
}
