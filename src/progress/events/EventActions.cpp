#include "EventActions.h"

#include <map>

#include "core/Delegate.h"
#include "core/Json.h"
#include "platform/Device.h"
#include "progress/missions/Api.h"
#include "progress/wheel/Api.h"
#include "scenes/Api.h"
#include "social/Api.h"
#include "teams/Api.h"

namespace {

// Opens something that a page holds, going there first if need be.
void openOnPage(int page, const char* pageName, const char* parameter, const Fn& open) {
  delegate()->pageState == page ? open() : delegate()->page(pageName, {{parameter, "OK"}}, false);
}

Fn toRooms(int league, const char* parameter, Fn open) {
  return [=] {
    if (league >= 0) delegate()->match.roomType = league;
    openOnPage(pages::Menu, "Menu", parameter, open);
  };
}

void toTeamMatches() {
  openOnPage(pages::Modes, "Modes", "openTeamMatch", [] { TeamManager::getInstance()->openTeamPopup(true); });
}

}  // namespace

std::optional<EventAction> eventActionOf(const Json& event) {
  using enum EventManager::EventType;
  const int league = event.number("leagueID", -1);
  const Fn nothing = [] {};
  const std::map<std::string, EventAction> actions{
      {"eventRoom", {EventRoom, "Play Match", toRooms(leagueId::event, "openPlay", MenuScene::openRooms)}},
      {"openBag", {OpenBag, nullptr, {}}},
      {"playMatchNormal", {PlayMatch, "Play Match", toRooms(league, "openPlay", MenuScene::openRooms)}},
      {"playMatchSpecial", {PlayMatch, "Play Match", toRooms(league, "openPlaySpecial", MenuScene::openSpecialRooms)}},
      {"playTeamMatch", {PlayTeamMatch, "Play Match", toTeamMatches}},
      {"openNews", {OpenNews, nullptr, [] { openNews(); }}},
      {"openLink", {OpenNews, nullptr, [address = event.text("URL_ANDROID")] { platform::openUrl(address); }}},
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
