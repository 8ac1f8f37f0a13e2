#include "LobbyPage.h"

#include "Api.h"
#include "Commands.h"
#include "NewsStrip.h"
#include "TopBar.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "engine/App.h"
#include "game/live/Api.h"
#include "net/SocketTCP.h"
#include "progress/events/Api.h"
#include "rooms/hosted/Api.h"
#include "rooms/seasons/Api.h"
#include "social/news/Api.h"
#include "social/profile/Api.h"
#include "store/ads/Api.h"
#include "store/money/Api.h"
#include "store/offers/Api.h"
#include "ui/CurrencyBar.h"
#include "ui/Make.h"
#include "ui/ParallaxBackground.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

bool ledToRooms() { return HubPage::hasParam("openPlay") || HubPage::hasParam("openPlaySpecial"); }

void openLinkedRooms() {
  if (HubPage::hasParam("openPlay"))
    MenuScene::openRooms();
  else if (HubPage::hasParam("openPlaySpecial"))
    MenuScene::openSpecialRooms();
}

void startMatch() {
  if (EventManager::getInstance()->isEventActive(EventManager::EventRoom)) delegate()->match.roomType = leagueId::event;
  reportLobbyTap("Rooms Tab");
  MenuScene::openRooms();
}

void chooseSpecialRoom() {
  reportLobbyTap("Special Rooms Tab");
  MenuScene::openSpecialRooms();
}

}  // namespace

Ref<Node> MenuScene::createScene() { return engine::make<LobbyPage>(); }

void MenuScene::openRooms() {
  if (LobbyPage::running()) openSeasonRooms(HubPage::offerOrAdvertise);
}

void MenuScene::openSpecialRooms() {
  if (LobbyPage::running() && delegate()->featureOn("specialRooms")) ::openSpecialRooms(HubPage::offerOrAdvertise);
}

void MenuScene::goToRooms(bool special) {
  if (delegate()->pageState != pages::Menu)
    delegate()->page("Menu", {{special ? "openPlaySpecial" : "openPlay", "OK"}}, false);
  else if (special)
    openSpecialRooms();
  else
    openRooms();
}

bool LobbyPage::running() {
  const auto* page = dynamic_cast<LobbyPage*>(Page::current());
  return page && page->liveBoard;
}

void LobbyPage::build() {
  content()->add<ParallaxBackground>()->setup("page/com/bgEuro.jpg");
  addCard();
  addPlayButtons();
  addBoard();
  addLobbyTopBar(content());
  addFoot();

  delegate()->mainSocket->connectToLobby({});
  watchOnlineCount([this](int count) { onlineCountLabel->text(to_string(count)); });
  if (delegate()->featureOn("season")) fetchSeasonData();
  refreshProfileSoon([this] {
    CurrencyBar::updateAll();
    profileCard->updateData();
  });

  followLinks();
  if (ledToRooms())
    EventManager::getInstance()->checkIfCompletedEvent(EventManager::PlayMatch);
  else
    checkShowOffers();
  catchUp();
  GameManager::checkRenderBannerTexture();
}

void LobbyPage::addCard() {
  const float s = getSceneScale();
  const float x = .5_w - 132_u - lobbyMargin() + (1 - s) * 100_u;
  profileCard = content()->add<PlayerProfileCard>({.at = {x, 56_u}, .scale = .95f * s})->setUp(true);
  profileCard->updateData();
  profileCard->onClick([] {
    delegate()->page("Store");
    reportLobbyTap("Character");
  });
  profileCard->onClickStats([] {
    const std::string id = UserSettings::getInstance()->getUserID();
    if (id.size() < 2) return;
    showUserProfile(id);
    reportLobbyTap("Account");
  });
}

void LobbyPage::addPlayButtons() {
  const auto addWide = [this](Place place, const char* picture, const char* words, float lift, Fn tap) {
    place.at += {profileCard->pos().x - 2_u, -35_u * getSceneScale()};
    ButtonImageWithText* button = addButton(content(), std::move(place), picture, tr(words), std::move(tap));
    button->labelFitH(std::floor(14.5_u));
    button->setLabelOffset({24_u, lift});
    button->label->maxWidth(.35_h);
  };
  const bool special = delegate()->featureOn("specialRooms");
  addWide({.at = {0, special ? 5_u : -28_u}, .height = 55_u, .name = "startMatch"}, "page/main/playButton.png", "Start Match", 3_u,
          startMatch);
  if (special)
    addWide({.at = {0, -61_u}, .height = 1.041958f * 55_u, .name = "specialRooms"}, "page/main/playButton2.png", "Special Rooms", 1.25_u,
            chooseSpecialRoom);
}

void LobbyPage::addBoard() {
  const float scale = .95f * (1 - .35f * (1 - getSceneScale()));
  liveBoard = content()->add<LiveMatchesBoard>({.at = {lobbyMargin() - .5_w + 95_u, -10_u}, .scale = scale});
  liveBoard->tapArea->onTap([](ButtonImage*) { openLiveMatches(); });
}

void LobbyPage::addFoot() {
  const float height = 26_u;
  Node* badge = content()->add<Node>({.at = engine::frame() / -2, .z = 3});
  const float width = badge->add<Sprite>({.anchor = engine::corner::bottomLeft, .height = height}, "page/main/online.jpg")->box().w;
  addText(badge, {.at = {width / 2, 20_u}}, tr("online"), look(8_u, {26, 33, 5}, "sourcesans.ttf").plain().within(.7f * width));
  const std::string last = lastOnlineCount();
  const TextStyle digits = look(12.5_u, ink::white, "forcetogrobold").shaded({0, 0, 0, 100}, {1_h / 360, -1_h / 360}).within(.7f * width);
  onlineCountLabel = addText(badge, {.at = {width / 2, 8.5_u}, .name = "onlineCount"}, last.empty() ? "-" : last, digits);

  addNewsStrip(content(), {.at = {0, -.5_h}, .z = 2, .name = "newsStrip"}, height);
}

void LobbyPage::fetchSeasonData() {
  const auto take = [this](const Reply& reply) {
    // Ignores a reply without the season's number, because that would store a 0, and the last season would end a second time.
    if (reply.result.number("season") > 0) showSeason(reply.result);
  };
  poll(alive, 0, command::seasonState, {}, take, {.untilOk = true});
}

void LobbyPage::showSeason(const Json& state) {
  constexpr int lastWeek = 167 * 60;  // in minutes
  if (state.number("remainingMinutes") > lastWeek) {
    const int hours = state.number("remainingHours");
    if (hours > 24)
      liveBoard->setRemainTime(state.number("remainingDays"), LiveMatchesBoard::Unit::days);
    else
      liveBoard->setRemainTime(hours, LiveMatchesBoard::Unit::hours);
  }
  const int season = state.number("season");
  liveBoard->setSeasonNo(season);
  if (checkShowSeasonEnd(season) || ledToRooms() || !content()->visible()) return;
  if (!EventManager::getInstance()->checkShowCampaign()) AdManager::getInstance()->checkShowNativeAdMenu();
}

void LobbyPage::followLinks() {
  if (PlayerRooms::getInstance()->inRoom())
    openPlayerRoom();
  else if (hasParam("liveMatches"))
    openLiveMatches();

  if (hasParam("openPenalty"))
    DialogSimpleAlert::show(tr("Exit With Penalty"), tr("You lost points and fans for leaving the game."),
                            [] { engine::post(guard(engine::page()->alive, openLinkedRooms)); });
  else if (ledToRooms())
    openLinkedRooms();
  else
    delegate()->match.roomType = leagueId::amateur;
}

void LobbyPage::entered() {
  IAPManager::getInstance()->checkSendDataAvailable();  // here, too, because a login may lead straight to this page
  showAchievedMission();
  NotificationManager::getInstance()->showAvailableNotifications();
  AudioManager::getInstance()->playMenuBackgroundMusic();
  checkLine();
}

void LobbyPage::leaving() { keepOnlineCount(onlineCountLabel->text()); }

void LobbyPage::onBack() { delegate()->page("Modes", true); }
