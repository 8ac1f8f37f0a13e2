// A player at the stand-in's store, which has discounts and video items. The test store takes the place of the phone's.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "Play.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "platform/Activity.h"
#include "platform/TestStore.h"
#include "standin/answers/Shop.h"
#include "store/page/Api.h"
#include "ui/popups/PopupManager.h"

struct ShopServer {
  ShopServer(const std::string& address, const std::string& savedWorld) : server(address) {
    if (!savedWorld.empty()) server.world.restore(savedWorld);
    server.world.subject<standin::Shop>().offerBargains();
    platform::answerAsDesktop();
    platform::answerAsTestStore();
  }
  FakeServer server;
};

struct Shopper : ShopServer, Play {
  explicit Shopper(Options options = {}, const std::string& address = "", const std::string& savedWorld = "")
      : ShopServer(address, savedWorld), Play(&server, std::move(options)) {
    settle();
  }

  UserSettings& user() { return *UserSettings::getInstance(); }
  standin::Shop& shop() { return server.world.subject<standin::Shop>(); }
  standin::Money money() { return server.player().money(); }
  standin::Money shownMoney() { return {user().getGold(), user().getDiamond()}; }
  static int timesAsked(std::string_view method) {
    return int(std::ranges::count(platform::activity().calls, method, &platform::Call::name));
  }

  void settle() {
    step(20);
    closeAll();
  }
  void setMoney(standin::Money to) {
    server.player().startWith(to);
    user().setGold(to.gold);
    user().setDiamond(to.diamonds);
    delegate()->storeNeedsRefresh = true;
  }
  bool rests() {
    step(2);
    const bool free = comes([] { return popups() == 0; });
    step(45);
    return free;
  }

  void enterStore(const std::map<std::string, std::string>& params = {}) {
    delegate()->page("Store", params, false);
    ASSERT_TRUE(arrivesOn(pages::Store));
    ASSERT_TRUE(rests());
  }
  void openTab(const std::string& name) {
    for (int tries = 0; tries < 20; ++tries) {
      Node* button = findAnywhere(engine::page(), "tab " + name);
      ASSERT_TRUE(button) << name;
      const float y = button->toScreen({}).y;
      if (y > .05_h && y < .95_h) break;
      wheel(y < .5_h ? 2 : -2, {40_u, .5_h});
      step(40);
    }
    tap("tab " + name);
  }
  void slide(int tiles) {
    for (int half = 0; half < 2; ++half) wheel(float(tiles) / 2, engine::frame() / 2);  // in two parts, as a touchpad may send it
    step(60);
  }
  void slideTo(const char* button) {
    for (int i = 0; i < 20 && !find(button); ++i) slide(1);
    ASSERT_TRUE(find(button)) << button;
  }
  void confirmPurchase() {
    tap("Purchase");
    tap("Yes");
  }

 private:
  static Node* findAnywhere(Node* in, const std::string& name) {
    if (in->name() == name) return in;
    for (Node* child : in->children())
      if (Node* found = findAnywhere(child, name)) return found;
    return nullptr;
  }
};
