#include "Play.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "Sight.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "core/Words.h"
#include "engine/Keys.h"
#include "engine/loop/Sight.h"
#include "net/ServerManager.h"
#include "platform/Activity.h"
#include "ui/PopupManager.h"

Play::Play(FakeServer* server, Options options) : TestApp(game, std::move(options)) { server ? logIn(*server) : playOffline(); }

Play::Play(FakeServer& server, const std::string& name, Options options) : TestApp(game, std::move(options)) { logIn(server, name); }

void Play::playOffline() { EXPECT_TRUE(headHome(nullptr)); }
void Play::logIn(FakeServer& server, const std::string& name) { EXPECT_TRUE(headHome(&server, name)); }

bool Play::headHome(FakeServer* server, const std::string& name, float seconds) {
  if (delegate()->pageState == pages::Splash && !delegate()->pageSwitching) {
    delegate()->page("Register");  // a title page that leaves takes back what the next one is to know
    until([] { return !delegate()->pageSwitching; });
  }
  auto* servers = ServerManager::getInstance();
  servers->offlineRequested = !server;
  if (server) {
    servers->chooseServer(server->address(), FakeServer::port);
    auto* user = UserSettings::getInstance();
    const std::string& password = server->player(name).password;
    if (!user->loggedIn) user->setLoggedIn(true, name, password.empty() ? "rope-and-ladder" : password);
    delegate()->justLoggedIn = true;  // the title need not be tapped
  }
  platform::activity().answer("showAdvertisement", [](const platform::Call&) {  // over at once
    platform::activity().raise("advertisementDismissed");
    return platform::Value{};
  });
  if (delegate()->pageState != pages::Splash) delegate()->leaveFor("Splash");
  return arrivesOn(pages::Modes, seconds);
}

void Play::open(const std::string& page) {
  delegate()->page(page);
  EXPECT_TRUE(until([&] { return !delegate()->pageSwitching && delegate()->currentPageName == page; })) << page;
}

engine::Node* Play::lookFor(std::string_view what) {
  engine::Node* named = find(what);
  return named ? named : findText(tr(what));
}

bool Play::sees(std::string_view what, float seconds) {
  return comes([&] { return lookFor(what); }, seconds);
}

void Play::tap(std::string_view what) {
  engine::Node* node = nullptr;
  Vec2 last;
  const bool rests = comes([&] {
    const auto& popups = PopupManager::getInstance()->openStack();
    const bool opening = !popups.empty() && !popups.back()->isOpenComplete();
    node = lookFor(what);
    if (!node || opening || delegate()->pageSwitching || find("loading")) return false;
    const Vec2 at = engine::seen(*node).center(), way = at - std::exchange(last, at);
    return std::abs(way.x) + std::abs(way.y) < 1;
  });
  ASSERT_TRUE(rests) << "There is no " << what << " to tap on " << sight::path();
  tap(node);
}

void Play::dismiss(std::string_view message, std::string_view button) {
  ASSERT_TRUE(sees(message)) << message;
  tap(button);
}

void Play::back() {
  key(engine::keycode::back, true);
  key(engine::keycode::back, false);
  step(2);
}

void Play::pass(float seconds) {
  comes([] { return false; }, seconds);
}

bool Play::arrivesOn(int page, float seconds) {
  return comes([=] { return delegate()->pageState == page && !delegate()->pageSwitching; }, seconds);
}

size_t Play::popups() { return PopupManager::getInstance()->openStack().size(); }

bool comes(engine::TestApp& t, const std::function<bool()>& what, float seconds) {
  return t.until(
      [&] {
        if (what()) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(3));
        return false;
      },
      seconds);
}
