#include "Play.h"

#include <gtest/gtest.h>

#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "net/OfflineProfile.h"
#include "net/ServerManager.h"
#include "net/SocketTCP.h"

Play::Play(FakeServer* server, Options options) : TestApp(game, std::move(options)) {
  until([] { return !delegate()->pageSwitching; });
  server ? logIn(*server) : playOffline();
}

void Play::open(const std::string& page) {
  delegate()->page(page);
  EXPECT_TRUE(until([&] { return !delegate()->pageSwitching && delegate()->currentPageName == page; })) << page;
}

void Play::playOffline() {
  open("Splash");
  OfflineProfile::enter([] { delegate()->page("Modes"); });
  EXPECT_TRUE(until([] { return delegate()->pageState == pages::Modes && !delegate()->pageSwitching; }));
}

void Play::logIn(FakeServer& server) {
  open("Splash");
  ServerManager::getInstance()->chooseServer(server.address(), FakeServer::port);
  auto* user = UserSettings::getInstance();
  if (!user->loggedIn) user->setLoggedIn(true, "ada", "rope-and-ladder");
  ServerManager::getInstance()->makeConnection([user] {
    const Body login{{"username", user->username}, {"password", user->password}, {"lobby", "app"}};
    auto fetch = [](const Reply&) { GameManager::fetchProfileData([] { delegate()->page("Modes"); }); };
    ask(engine::page()->alive, 100, login, [fetch](const Reply&) { ask(engine::page()->alive, 6020, {}, fetch, {.joinLobby = true}); },
        {.secret = true});
  });
  EXPECT_TRUE(waitFor([] { return delegate()->pageState == pages::Modes && !delegate()->pageSwitching; }));
}
