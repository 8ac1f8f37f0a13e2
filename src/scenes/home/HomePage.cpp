#include "HomePage.h"

#include "Api.h"
#include "HomeActions.h"
#include "HomeBackdrop.h"
#include "KickBall.h"
#include "ModeRow.h"
#include "OnlineBoard.h"
#include "StoreSign.h"
#include "account/settings/Api.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/LocalizationManager.h"
#include "core/UserSettings.h"
#include "game/figure/Api.h"
#include "net/SocketTCP.h"
#include "progress/bags/Api.h"
#include "progress/events/Api.h"
#include "progress/wheel/Api.h"
#include "social/news/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "ui/CurrencyBar.h"
#include "ui/Make.h"

namespace {

void addEventButton(Node* in, Vec2 at, float height) {
  EventManager* events = EventManager::getInstance();
  const Place place{.at = at, .height = height, .hidden = !events->isEventActive(), .name = "event"};
  ButtonImage* button = addButton(in, place, "button/event.png", [events] { events->showEventCampaign(); });
  Sprite* flash = button->holder->add<Sprite>({.height = height}, "button/eventFlash.png");
  flash->opacity(0);
  flash->run(forever(sequence(engine::delay(3), engine::call([flash] { flash->opacity(255); }), engine::fadeTo(0, 1))));
  // Each frame, because the event may come, be completed and end while the page is open.
  button->run(engine::eachFrame([=](float) {
    button->visible(events->isEventActive());
    flash->visible(!events->eventCompleted);
  }));
}

}  // namespace

HomePage* HomePage::running() {
  auto* page = dynamic_cast<HomePage*>(Page::current());
  return page && page->badges_ ? page : nullptr;
}

void HomePage::build() {
  const bool online = !delegate()->offline;
  const float s = getSceneScale();
  if (online) delegate()->mainSocket->connectToLobbyForce({});

  const auto* backdrop = content()->add<HomeBackdrop>();
  onlineBoard_ = content()->add<OnlineBoard>({.at = backdrop->boardAt()}, lastOnlineCount());
  addPodium();
  if (online && delegate()->featureOn("timedBag")) {
    timedBag_ = content()->add<TimedBag>({.at = {-.35_w, -.1_h}});
    timedBag_->setUp(s * s * .21_h);
  }
  addStoreSign();
  content()->add<KickBall>({.at = {0, -.05_h}});
  ButtonImage* news = addCornerButtons();
  const auto* row = content()->add<Node>({.at = engine::frame() / -2})->add<ModeRow>({.name = "modes"});
  addBalances();
  badges_.emplace(*row, news);

  followDeepLink();
  if (online) startOnline();
}

void HomePage::addPodium() {
  content()->add<Sprite>({.at = {0, -.125_h}, .width = .54_h}, "page/modes/marketShadow.png")->opacity(130);
  // Small enough for a grown player with a hat.
  auto* podium = content()->add<PlayerActorPlatform>({.at = {0, -.07_h}, .scale = .88f, .name = "podium"});
  podium->figure->animateForStore(true);
  if (delegate()->featureOn("skills"))
    podium->figureButton->onTap([](ButtonImage*) { openMode(Mode::upgrade); });
  else
    podium->figureButton->disable();
}

void HomePage::addStoreSign() {
  storeSign_ = content()->add<StoreSign>({.at = {.35_w, -.085_h}, .hidden = !delegate()->featureOn("store"), .name = "store"});
  storeSign_->onTap([](ButtonImage*) { enterStore(); });
  if (QXAssetManager::getInstance()->newItemsAvailable()) storeSign_->addNewItemBadge();
}

ButtonImage* HomePage::addCornerButtons() {
  const Delegate& d = *delegate();
  const float s = getSceneScale();
  const float height = s * s * 40_u;
  Vec2 at{.5_w - s * .08_h, .5_h - s * .085_h};
  const auto next = [&] {
    at.x -= s * s * .125_h;
    return at;
  };

  addButton(content(), {.at = at, .height = height, .name = "settings"}, "button/settingsMenu.png", openSettings);

  const bool hasNews = d.featureOn("news") && !LocalizationManager::getInstance()->arabic;
  const Place newsPlace{.at = hasNews ? next() : at, .height = height, .hidden = !hasNews, .name = "news"};
  ButtonImage* news = addButton(content(), newsPlace, "button/messageButton.png", [this] {
    openNews(badges_->takeNews());
    reportHomeTap("News Button");
  });
  if (d.offline) {
    news->disable();
    news->setOpacity(100);
  }

  if (d.featureOn("wheel")) addWheelButton(content(), {.at = next()}, height);
  if (!d.offline) addEventButton(content(), next(), height);
  return news;
}

void HomePage::addBalances() {
  balances_ = content()->add<Node>({.at = {-.5_w, .5_h}, .scale = 1.2f * getSceneScale(), .hidden = true});
  const auto addBar = [this](CurrencyBar::Type type, const char* name) {
    const Place place{.at = {.1525_h, -.0615_h - float(type) * .09_h}, .name = name};
    return balances_->add<CurrencyBar>(place)->setup(28_u, type)->button;
  };
  GameManager::goldOpensMarket(addBar(CurrencyBar::Gold, "gold"));
  addBar(CurrencyBar::Diamond, "diamonds")->disable();
  ButtonImage* fans = addBar(CurrencyBar::Fans, "fans");
  if (delegate()->offline || delegate()->randomMatchmaking)
    fans->disable();
  else
    fans->onTap([](ButtonImage*) { showFanBoard(); });
  updatePlayerData();
}

Vec2 homeGoldPlace() { return Vec2{-.5_w, .5_h} + Vec2{.065_h, -.07_h} * getSceneScale(); }

Vec2 homeDiamondPlace() { return Vec2{-.5_w, .5_h} + Vec2{.065_h, -.18_h} * getSceneScale(); }

void HomePage::updatePlayerData() {
  if (UserSettings::getInstance()->getUsername().empty()) return;
  balances_->visible(true);
  CurrencyBar::updateAll();
}

void HomePage::startOnline() {
  Delegate& d = *delegate();
  watchOnlineCount([this](int count) { onlineBoard_->show(count); });
  if (std::exchange(d.openNewFriends, false)) ModesScene::openNewFriendsWindow();
  if (d.previousPageState != pages::Splash) refreshProfileSoon([this] { updatePlayerData(); });
  if (d.previousPageState != pages::Modes) greetPlayer();
  catchUp();
  NotificationManager::getInstance()->setComeBackNotifications();
  badges_->updateMissionsBadge();
  badges_->updateTeamBadge();
  badges_->updateSkillBadge();
  badges_->updateFriendsAndNews(false);
}

void HomePage::entered() {
  IAPManager::getInstance()->checkSendDataAvailable();
  if (!ledToTeam()) {
    AudioManager::getInstance()->playMenuBackgroundMusic();
    showAchievedMission();
  }
  NotificationManager::getInstance()->showAvailableNotifications();
  checkLine();
}

void HomePage::leaving() {
  if (onlineBoard_->showsCount()) keepOnlineCount(onlineBoard_->text());
}

void HomePage::onBack() { delegate()->showExitDialog(); }

void HomePage::updateTimers() {
  if (delegate()->offline) return;
  if (timedBag_) timedBag_->setUp();
  FortuneWheelButton::updateActiveButton();
}
