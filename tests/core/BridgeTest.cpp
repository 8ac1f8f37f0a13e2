#include "core/Bridge.h"

#include <gtest/gtest.h>

#include <thread>

#include "Play.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "platform/Activity.h"
#include "ui/popups/PopupManager.h"

namespace {

using platform::activity, platform::Value;

struct Activity : testing::Test {
  Activity() { activity().calls.clear(); }
  static std::vector<Value> asked(const char* name, const char* signature) {
    const auto& calls = activity().calls;
    if (calls.empty() || calls.back().name != name || calls.back().signature != signature) {
      ADD_FAILURE() << name << signature << " was not called last";
      return {};
    }
    return calls.back().args;
  }
  Play game{nullptr, {.pictures = false}};
  Bridge& bridge = *Bridge::getInstance();
};

}  // namespace

TEST_F(Activity, IsAskedInItsOwnWords) {
  const char* text = "(Ljava/lang/String;Ljava/lang/String;)V";
  bridge.sendOneSignalTags({{"rank", "2"}, {"gold", "1"}});
  EXPECT_EQ(asked("sendTags", text), (std::vector<Value>{"gold,rank", "1,2"}));
  bridge.reportGAIEvent("shop", "", "");
  EXPECT_EQ(asked("reportGAIEvent", "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;)V"),
            (std::vector<Value>{"shop", "action", ""}));
  EXPECT_EQ(bridge.getProductPriceWithDiscount("d1", .333f), "");
  EXPECT_EQ(asked("getProductPriceWithDiscount", "(Ljava/lang/String;I)Ljava/lang/String;"), (std::vector<Value>{"d1", 33}));
  bridge.initAdvertisement(true, false);
  EXPECT_EQ(asked("initAdvertisement", "(II)V"), (std::vector<Value>{1, 0}));
  bridge.invite(1, "x.example");
  EXPECT_EQ(asked("invite", "(ILjava/lang/String;Ljava/lang/String;)V"),
            (std::vector<Value>{1, "Play a game with me in Online Brisko. Download now: x.example", "x.example"}));
  for (const char* answer : {"true", "True", "1"}) {
    activity().answer("isLowEndAndroidDevice", [answer](const auto&) -> Value { return answer; });
    EXPECT_EQ(bridge.isLowEndAndroidDevice(), std::string(answer) == "true");
  }
}

TEST_F(Activity, IsHeardOnTheMainThread) {
  GameManager::getInstance()->showLoading();
  EXPECT_FALSE(PopupManager::getInstance()->openStack().empty());
  std::thread([] { activity().raise("sharePhotoDone"); }).join();
  EXPECT_FALSE(PopupManager::getInstance()->openStack().empty());
  game.step(2);
  EXPECT_TRUE(PopupManager::getInstance()->openStack().empty());
  GameManager::getInstance()->hideLoading();
}
