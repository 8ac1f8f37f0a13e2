#include "EndActions.h"

#include "PopupGameEnd.h"
#include "account/settings/Api.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "engine/App.h"
#include "net/SocketTCP.h"
#include "rooms/hosted/Api.h"
#include "social/profile/Api.h"
#include "teams/service/Api.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/popups/Dialogs.h"

namespace {

void reportEndAction(const std::string& action) { Bridge::getInstance()->reportGAIEvent("Game End", action, ""); }

void leaveResultForHome() {
  if (delegate()->match.playerRoomMatch) return PlayerRooms::returnToRoom();
  if (delegate()->match.teamLeagueMatch) return delegate()->page("Modes", {{"openTeamMatch", "OK"}}, false);
  reportEndAction("Home Button");
  delegate()->gotoCurrentGameModeScene(true);
}

void leaveResultForStore() {
  reportEndAction("Store");
  delegate()->page("Store", true);
}

}  // namespace

EndActions::EndActions(PopupGameEnd& popup) : popup_(popup) {
  if (TeamManager::getInstance()->hasTeam()) addTeamShare();
  addButton(this, {.at = {175_u, 138_u}, .height = 46_u, .name = "screenshot"}, "button/photoButton.png", nullptr)
      ->onTap([this](ButtonImage* button) { takeScreenshot(button); });
  addWaysOn();
  for (bool own : {true, false}) {
    addProfileArea(own);
    addTeamArea(own);
  }
}

void EndActions::addWaysOn() {
  const float y = -71_u;
  addButton(this, {.at = {-173_u, y}, .height = 46_u, .name = "home"}, "button/home-40x46.png",
            [this] { popup_.leaveCallback(leaveResultForHome); });
  addButton(this, {.at = {-123_u, y}, .height = 46_u, .name = "store"}, "button/store.png",
            [this] { popup_.leaveCallback(leaveResultForStore); });
  rematchButton_ = addButton(this, {.at = {123_u, y}, .height = 46_u, .name = "rematch"}, "button/rematch-40x46.png", [this] {
    reportEndAction("Rematch");
    rematchButton_->visible(false);
    engine::fire(popup_.rematchCallback);
  });
  nextMatchButton_ =
      addButton(this, {.at = {173_u, y}, .width = 40_u, .height = 37.2_u, .name = "nextMatch"}, "button/next-match-40x31.png", [this] {
        reportEndAction("Next Match");
        engine::fire(popup_.nextMatchCallback);
      });
  fx::glow(nextMatchButton_->image, 175, .25f);
  updateButtons();
}

void EndActions::updateButtons() {
  rematchButton_->visible(popup_.record().rematchVisible);
  nextMatchButton_->visible(popup_.record().nextMatchVisible);
}

void EndActions::addTeamShare() {
  auto* button = addButton(this, {.at = {-175_u, 138_u}, .height = 46_u, .name = "teamShare"}, "button/teamShare.png", nullptr);
  auto share = engine::guard(alive, [this, button] {
    sound("correct.wav");
    button->disable();
    button->image->tint({100, 100, 100});
    reportEndAction("Team Share");
    popup_.shareCurrentMatch(false);
  });
  button->onTap([share](ButtonImage*) {
    confirm({.title = tr("Share Match"), .message = tr("Do you want to share this match in your team?")}, share);
  });
}

void EndActions::addProfileArea(bool own) {
  const Place place{.at = {own ? -150_u : 150_u, 48_u}, .height = 65_u, .name = own ? "ownProfile" : "opponentProfile"};
  auto* area = addButton(this, place, "nothing.png", [this, own] {
    const std::string id = popup_.record().side(own).userId;
    if (id.empty()) return;
    reportEndAction(own ? "Show My Profile" : "Show Opponent Profile");
    popup_.hideEmotes();
    showUserProfile(id);
  });
  area->image->visible(false);
}

void EndActions::addTeamArea(bool own) {
  const SideResult& player = popup_.record().side(own);
  if (!delegate()->match.teamLeagueMatch || player.teamName.empty()) return;
  const Place place{.at = {own ? -147.5_u : 147.5_u, -18_u}, .width = 80_u, .height = 20_u};
  addButton(this, place, "nothing.png", [this, team = player.teamId] {
    if (delegate()->pageState == pages::Game) delegate()->mainSocket->connectToLobby({});
    popup_.hideEmotes();
    TeamManager::getInstance()->showTeamInfo(team, "");
  });
}

void EndActions::takeScreenshot(ButtonImage* button) {
  reportEndAction("Take Screenshot");
  if (popup_.inGameMenu) popup_.inGameMenu->visible(false);
  popup_.hideEmotes();
  button->holder->scale(1);
  auto hide = [this](bool hidden) { return engine::guard(alive, [this, hidden] { popup_.popup->setHiddenByOwner(hidden); }); };
  shareScreenshot(hide(true), hide(false));
  if (popup_.inGameMenu) popup_.inGameMenu->visible(true);
}
