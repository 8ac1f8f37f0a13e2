#include "Play.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "Sight.h"
#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/UserSettings.h"
#include "core/Words.h"
#include "engine/Keys.h"
#include "engine/loop/DescribeScreen.h"
#include "net/servers/ServerManager.h"
#include "platform/Activity.h"
#include "ui/popups/PopupManager.h"

Play::Play(FakeServer* server, Options options) : TestApp(game, std::move(options)) { server ? logIn(*server) : playOffline(); }

Play::Play(FakeServer& server, const std::string& name, Options options) : TestApp(game, std::move(options)) { logIn(server, name); }

Play::Play(Launched at, Options options) : TestApp(game, std::move(options)), server_(&at.server) { step(3); }

void Play::playOffline() { EXPECT_TRUE(headHome(nullptr)); }
void Play::logIn(FakeServer& server, const std::string& name) { EXPECT_TRUE(headHome(&server, name)); }

bool Play::headHome(FakeServer* server, const std::string& name, float seconds) {
  if (delegate()->pageState == pages::Splash && !delegate()->pageSwitching) {
    delegate()->page("Register");  // leaves the title first, because it resets `justLoggedIn` when it closes
    until([] { return !delegate()->pageSwitching; });
  }
  auto* servers = ServerManager::getInstance();
  servers->offlineRequested = !server;
  server_ = server;
  if (server) {
    servers->chooseServer(server->address(), FakeServer::port);
    auto* user = UserSettings::getInstance();
    const std::string& password = server->player(name).password;
    if (!user->loggedIn) user->setLoggedIn(true, name, password.empty() ? "rope-and-ladder" : password);
    delegate()->justLoggedIn = true;  // so that the title goes on without a tap
  }
  platform::activity().answer("showAdvertisement", [](const platform::Call&) {  // over at once
    platform::activity().raise("advertisementDismissed");
    return platform::Value{};
  });
  if (delegate()->pageState != pages::Splash) delegate()->leaveFor("Splash");
  return arrivesOn(pages::Modes, seconds);
}

void Play::open(const std::string& page, const std::map<std::string, std::string>& params) {
  delegate()->page(page, params, false);
  EXPECT_TRUE(until([&] { return !delegate()->pageSwitching && delegate()->currentPageName == page; })) << page;
}

namespace {

// Whether the popup in front keeps touches from the node. Its own nodes get them once it is fully open, the page's only if above it.
bool isCovered(const engine::Node& node) {
  const auto& popups = PopupManager::getInstance()->openStack();
  if (popups.empty()) return false;
  const Popup* front = popups.back();
  const engine::Node* branch = &node;
  while (branch->parent() && branch->parent() != front->parent()) branch = branch->parent();
  if (branch == front) return !front->isOpenComplete();
  return branch->parent() && branch->z() <= front->z();
}

// Whether `text` is the pattern with its placeholders filled, and by what.
bool fits(std::string_view text, std::string_view pattern, std::vector<TextArg>& filling) {
  const size_t gap = pattern.find('%');
  if (gap == std::string_view::npos) return text == pattern;
  if (!text.starts_with(pattern.substr(0, gap))) return false;
  text.remove_prefix(gap);
  pattern.remove_prefix(std::min(gap + 2, pattern.size()));
  for (size_t length = 1; length <= text.size(); ++length) {
    filling.emplace_back(text.substr(0, length));
    if (fits(text.substr(length), pattern, filling)) return true;
    filling.pop_back();
  }
  return false;
}

}  // namespace

engine::Node* Play::lookFor(std::string_view what) {
  if (engine::Node* named = find(what)) return named;
  if (engine::Node* text = findText(tr(what))) return text;
  for (const auto& [english, translation] : LocalizationManager::getInstance()->translations) {
    std::vector<TextArg> filling;
    if (english.find('%') == std::string::npos || !fits(what, english, filling)) continue;
    if (engine::Node* text = findText(formatted(tr(english), filling))) return text;
  }
  return nullptr;
}

bool Play::sees(std::string_view what, float seconds) {
  return comes([&] { return lookFor(what); }, seconds);
}

void Play::tap(std::string_view what) {
  if (testing::Test::HasFatalFailure()) return;  // after a fatal failure it would only wait in vain
  constexpr int longestMotion = 60;              // frames; a node that still moves after so many is tapped in motion
  engine::Node* node = nullptr;
  engine::Rect last;
  int seen = 0;
  const bool reachable = comes([&] {
    node = lookFor(what);
    if (!node || delegate()->pageSwitching || isCovered(*node)) return false;
    const engine::Rect now = engine::seen(*node), before = std::exchange(last, now);
    const float way = std::abs(now.x - before.x) + std::abs(now.y - before.y) + std::abs(now.w - before.w) + std::abs(now.h - before.h);
    return now.w > 0 && now.h > 0 && (way < 2 || ++seen > longestMotion);
  });
  ASSERT_TRUE(reachable) << what << (node ? " can't be reached on " : " isn't on ") << sight::path();
  tap(node);
  step(15);  // so that the tap can take effect
}

void Play::awaitPopup() {
  const auto& popups = PopupManager::getInstance()->openStack();
  ASSERT_TRUE(comes([&] { return !popups.empty() && popups.back()->isOpenComplete(); })) << "No popup opens on " << sight::path();
}

void Play::dismiss(std::string_view message, std::string_view button) {
  ASSERT_TRUE(sees(message)) << message;
  tap(button);
}

void Play::fill(std::string_view field, std::string_view text) {
  tap(field);
  type(std::string(text) + "\n");
  step(10);
}

void Play::back() {
  key(engine::keycode::back, true);
  key(engine::keycode::back, false);
  step(2);
}

void Play::closeAll() {
  PopupManager::getInstance()->closeAllPopups(delegate()->pageState);
  step();
}

void Play::pass(float seconds) {
  comes([] { return false; }, seconds);
}

bool Play::arrivesOn(int page, float seconds) {
  return comes([=] { return delegate()->pageState == page && !delegate()->pageSwitching; }, seconds);
}

bool Play::hears(int command, int times) {
  return comes([=, this] { return server_->times(command) >= times; });
}

std::string Play::label(std::string_view name) {
  const auto* found = dynamic_cast<engine::Label*>(find(name));
  return found ? found->text() : "";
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
