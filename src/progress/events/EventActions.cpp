#include "EventActions.h"

#include <map>

#include "core/Delegate.h"
#include "core/Json.h"
#include "platform/Device.h"
#include "progress/missions/Api.h"
#include "progress/wheel/Api.h"
#include "scenes/lobby/Api.h"
#include "social/news/Api.h"
#include "teams/service/Api.h"

namespace {

Fn toRooms(int league, bool special) {
  return [=] {
    if (league >= 0) delegate()->match.roomType = league;
    MenuScene::goToRooms(special);
  };
}

void toTeamMatches() {
  if (delegate()->pageState == pages::Modes)
    TeamManager::getInstance()->openTeamPopup(true);
  else
    delegate()->page("Modes", {{"openTeamMatch", "OK"}}, false);
}

}  // namespace

std::optional<EventAction> eventActionOf(const Json& event) {
  using enum EventManager::EventType;
  const int league = event.number("leagueID", -1);
  const Fn nothing = [] {};
  const std::map<std::string, EventAction> actions{
      {"eventRoom", {EventRoom, "Play Match", toRooms(leagueId::event, false)}},
      {"openBag", {OpenBag, "", {}}},
      {"playMatchNormal", {PlayMatch, "Play Match", toRooms(league, false)}},
      {"playMatchSpecial", {PlayMatch, "Play Match", toRooms(league, true)}},
      {"playTeamMatch", {PlayTeamMatch, "Play Match", toTeamMatches}},
      {"openNews", {OpenNews, "News", [] { openNews(); }}},
      {"openLink", {OpenNews, "Info", [address = event.text("URL_ANDROID")] { platform::openUrl(address); }}},
      {"spinFreeWheel", {SpinFreeWheel, "Spin", [] { PopupFortuneWheel::showWheel(PopupFortuneWheel::Free); }}},
      {"spinSpecialWheel", {SpinSpecialWheel, "Spin", [] { PopupFortuneWheel::showWheel(PopupFortuneWheel::Special); }}},
      {"purchaseDiamond2X", {PurchaseDiamond2X, "Purchase", nothing}},
      {"purchaseDiamond", {PurchaseDiamond, "Purchase", nothing}},
      {"purchaseGold", {PurchaseGold, "Purchase", nothing}},
      {"purchaseItem", {PurchaseItem, "Purchase", [] { delegate()->page("Store"); }}},
      {"completeMissions", {CompleteMissions, "Daily Missions", [] { openMissions(); }}},
  };
  const auto found = actions.find(event.text("eventType"));
  return found == actions.end() ? std::nullopt : std::optional(found->second);
}
