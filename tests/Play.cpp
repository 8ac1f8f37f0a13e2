#include "Play.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "net/ServerManager.h"
#include "platform/Activity.h"

Play::Play(FakeServer* server, Options options) : TestApp(game, std::move(options)) { server ? logIn(*server) : playOffline(); }

Play::Play(FakeServer& server, const std::string& name, Options options) : TestApp(game, std::move(options)) { logIn(server, name); }

void Play::playOffline() {
  ServerManager::getInstance()->offlineRequested = true;
  reachHome();
}

void Play::logIn(FakeServer& server, const std::string& name) {
  ServerManager::getInstance()->chooseServer(server.address(), FakeServer::port);
  auto* user = UserSettings::getInstance();
  const std::string& password = server.player(name).password;
  if (!user->loggedIn) user->setLoggedIn(true, name, password.empty() ? "rope-and-ladder" : password);
  delegate()->justLoggedIn = true;  // the title need not be tapped
  reachHome();
}

void Play::reachHome() {
  platform::activity().answer("showAdvertisement", [](const platform::Call&) {  // over at once
    platform::activity().raise("advertisementDismissed");
    return platform::Value{};
  });
  if (delegate()->pageState != pages::Splash) delegate()->page("Splash");
  EXPECT_TRUE(comes([] { return delegate()->pageState == pages::Modes && !delegate()->pageSwitching; }));
}

void Play::open(const std::string& page) {
  delegate()->page(page);
  EXPECT_TRUE(until([&] { return !delegate()->pageSwitching && delegate()->currentPageName == page; })) << page;
}

bool comes(engine::TestApp& t, const std::function<bool()>& what, float seconds) {
  return t.until(
      [&] {
        if (what()) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(3));
        return false;
      },
      seconds);
}
