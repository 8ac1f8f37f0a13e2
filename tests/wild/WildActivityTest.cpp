// The phone's activity answers with arguments that are missing, of another type, or extreme.
#include <gtest/gtest.h>

#include <climits>
#include <cmath>

#include "account/consent/Api.h"
#include "account/links/Api.h"
#include "core/GameManager.h"
#include "store/Shopper.h"
#include "store/ads/Api.h"
#include "store/money/Api.h"
#include "store/money/Receipts.h"

namespace {

using platform::activity;

struct WildEnding {
  std::string name;
  Fn raise;
};
using WellTyped = std::function<void(int number, const std::string& text)>;

std::vector<WildEnding> wildEndings(const char* event, const WellTyped& wellTyped) {
  using namespace std::string_literals;
  const std::string oddText = "%s%n%999d ../\\\"\n\t\0\xff\xc3 مرحبا\u202e🙂\xf0"s;
  const auto fiveTimes = [event](auto value) { return [=] { activity().raise(event, value, value, value, value, value); }; };
  return {{"missing", [event] { activity().raise(event); }},
          {"only texts", fiveTimes("1")},
          {"only numbers", fiveTimes(INT_MAX)},
          {"only floats", fiveTimes(NAN)},
          {"empty", std::bind(wellTyped, 1, "")},
          {"negative", std::bind(wellTyped, -1, " ")},
          {"least", std::bind(wellTyped, INT_MIN, oddText)},
          {"most", std::bind(wellTyped, INT_MAX, std::string(70'000, 'W'))}};
}

struct WildActivity : testing::Test {
  WildActivity() { UserConsentManager::getInstance()->setPermissionState(true); }

  // Nothing is awaited any more, and the home page is free again.
  void expectRest() {
    t.step(2);
    EXPECT_TRUE(t.comes([&] { return !t.find("loading"); }, 10));
    t.settle();
    EXPECT_EQ(delegate()->pageState, pages::Modes);
  }

  Shopper t{{.size = {640, 360}, .pictures = false}};
};

TEST_F(WildActivity, NoPurchaseIsMadeOfItAndTheNextOneWorks) {
  static constexpr const char* packet = "diamond_packet_2";
  const standin::Money before = t.money();
  int bought = 0;
  const auto conclude = [](int state, const std::string& text) {
    activity().raise("purchaseConcluded", text, state, text, text);
    activity().raise("purchaseConcluded", packet, state, text, text);
  };
  for (const WildEnding& ending : wildEndings("purchaseConcluded", conclude)) {
    SCOPED_TRACE(ending.name);
    activity().answer("purchase", {});
    buyProduct(engine::page()->alive, packet, [&] { ++bought; });
    ending.raise();
    t.step(2);
    EXPECT_TRUE(t.comes([] {
      IAPManager::getInstance()->checkSendDataAvailable();  // what was refused goes out once more
      return receipts::all().empty();
    }));
    // Ends the purchase if it still runs, because a report about another product doesn't end it.
    activity().raise("purchaseConcluded", packet, int(IAPManager::Failed), "", "");
    expectRest();
  }
  EXPECT_EQ(bought, 0);
  EXPECT_EQ(t.shownMoney(), before);

  platform::answerAsTestStore();
  buyProduct(engine::page()->alive, packet, [&] { ++bought; });
  EXPECT_TRUE(t.comes([&] { return bought == 1; }));
}

TEST_F(WildActivity, TheOfferWallGoesAndPaysNothing) {
  const standin::Money before = t.money();
  activity().answer("showOfferwall", {});
  const auto close = [](int number, const std::string& text) { activity().raise("offerwallCallback", number, number, text); };
  for (const WildEnding& ending : wildEndings("offerwallCallback", close)) {
    SCOPED_TRACE(ending.name);
    AdManager::getInstance()->showOfferwall();
    ending.raise();
    expectRest();
  }
  EXPECT_EQ(t.shownMoney(), before);
}

TEST_F(WildActivity, ALoginToGameServicesStillLeadsToTheSignUp) {
  activity().answer("loginToGameServices", {});
  const auto logIn = [](int, const std::string& text) { activity().raise("loggedInCallback", text, text); };
  for (const WildEnding& ending : wildEndings("loggedInCallback", logIn)) {
    SCOPED_TRACE(ending.name);
    GameServicesManager::getInstance()->loginToGameServices([] { GameManager::showRegisterDialog(false); });
    ending.raise();
    EXPECT_TRUE(t.sees("Enter Your Username"));
    expectRest();
  }
}

TEST_F(WildActivity, ALoginToFacebookEndsForWhoeverAsked) {
  FacebookManager& facebook = *FacebookManager::getInstance();
  activity().answer("connectToFacebook", {});
  const std::pair<const char*, Fn> askers[] = {{"sign-up", [&] { facebook.connectToFacebook(FacebookManager::withoutFriends); }},
                                               {"friends", [&] { facebook.connectToFacebook(true, [] {}); }},
                                               {"reward", [&] {
                                                  openFacebookReward(false, 1500);
                                                  facebook.connectToFacebook(FacebookManager::withInvite);
                                                }}};
  const auto connect = [](int ok, const std::string& text) { activity().raise("connectedToFacebook", ok, text, text, text, text); };
  for (const auto& [asker, askForLogin] : askers)
    for (const WildEnding& ending : wildEndings("connectedToFacebook", connect)) {
      SCOPED_TRACE(asker + (", " + ending.name));
      askForLogin();
      ending.raise();
      expectRest();
    }
}

}  // namespace
