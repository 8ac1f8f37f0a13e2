#include "platform/Activity.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <thread>

#include "engine/Switches.h"
#include "engine/Testing.h"

using namespace platform;

TEST(Activity, IsAskedInItsOwnTerms) {
  Activity a;
  a.recording = true;
  EXPECT_EQ(a.call<int>("getConnectionType"), 0);
  EXPECT_EQ(a.call<std::string>("getProductPrice", "gold_1"), "");
  a.answer("getProductPriceNumber", [](const Call& c) -> Value { return std::get<std::string>(c.args[0]) == "gold_1" ? 1.5f : 0.f; });
  EXPECT_EQ(a.call<float>("getProductPriceNumber", std::string("gold_1")), 1.5f);
  a.call("shareScreenshot", 2, "a", "b");
  std::vector<std::string> signatures;
  for (auto& call : a.calls) signatures.push_back(call.signature);
  EXPECT_EQ(signatures, (std::vector<std::string>{"()I", "(Ljava/lang/String;)Ljava/lang/String;", "(Ljava/lang/String;)F",
                                                  "(ILjava/lang/String;Ljava/lang/String;)V"}));
}

TEST(ActivityThreads, BringEventsToTheMainThreadInOrderOnceSomebodyListens) {
  engine::TestApp t;
  std::vector<std::thread> threads;
  for (int thread = 0; thread < 4; ++thread)
    threads.emplace_back([thread] {
      for (int i = 0; i < 100; ++i) activity().raise("counted", thread, i);
    });
  for (auto& thread : threads) thread.join();
  activity().raise("openedFromNotification", "{}");
  t.step(3);

  std::vector<int> next(4);
  int heard = 0;
  activity().on("counted", [&, main = std::this_thread::get_id()](const Call& c) {
    EXPECT_EQ(std::this_thread::get_id(), main);
    EXPECT_EQ(std::get<int>(c.args[1]), next[size_t(std::get<int>(c.args[0]))]++);
    ++heard;
  });
  EXPECT_EQ(heard, 0);  // never inside the call
  t.step(2);
  EXPECT_EQ(heard, 400);

  std::string payload;
  activity().on("openedFromNotification", [&](const Call& c) { payload = std::get<std::string>(c.args[0]); });
  t.step(2);
  EXPECT_EQ(payload, "{}");
}

TEST(DesktopActivity, NeverPretendsSuccess) {
  engine::TestApp t;
  answerAsDesktop();
  std::string log;
  for (auto* event : {"purchaseConcluded", "connectedToFacebook", "loggedOutCallback", "advertisementDismissed", "offerwallCallback"})
    activity().on(event, [&](const Call& c) {
      log += c.name + " ";
      for (const Value& outcome : c.args)
        if (auto* number = std::get_if<int>(&outcome)) log += std::to_string(*number);
      log += "|";
    });
  activity().call("purchase", "gold_1");
  activity().call("restorePurchases");
  activity().call("loginToGameServices");
  activity().call("connectToFacebook", 0);
  activity().call("showOfferwall");
  activity().call("showAdvertisement", 1);
  t.step(50);
  EXPECT_EQ(log, "purchaseConcluded 0|purchaseConcluded -1|loggedOutCallback |connectedToFacebook 0|offerwallCallback 00|");
  t.step(20);
  EXPECT_TRUE(log.ends_with("|advertisementDismissed |"));
  EXPECT_EQ(activity().call<std::string>("getProductPrice", "gold_1"), "");
}

TEST(Device, SpeaksTheLanguageOfTheSystemUnlessToldOtherwise) {
  struct {
    const char *all, *lang, *expected;
  } cases[] = {{"", "tr_TR.UTF-8", "tr"}, {"de_DE", "tr_TR", "de"}, {"C", "tr_TR", "en"}, {"", "C.UTF-8", "en"}, {"", "", "en"}};
  for (auto& c : cases) {
    setenv("LC_ALL", c.all, 1);
    setenv("LC_MESSAGES", "", 1);
    setenv("LANG", c.lang, 1);
    engine::launchOption("lang", "");
    EXPECT_EQ(deviceLanguage(), c.expected) << c.all << " " << c.lang;
    engine::launchOption("lang", "ru");
    EXPECT_EQ(deviceLanguage(), "ru");
  }
}

TEST(Device, OpensOnlyWhatIsSafe) {
  std::vector<std::string> opened;
  activity().answer("openURL", [&](const Call& c) -> Value { return opened.push_back(std::get<std::string>(c.args[0])), 1; });
  for (auto* url : {"ftp://a.example", "file:///etc/passwd", "javascript:alert(1)", "https://a.example/\n", "-https://a.example", ""})
    EXPECT_FALSE(openUrl(url)) << url;
  EXPECT_TRUE(openUrl("https://a.example/terms?x=1"));
  EXPECT_TRUE(openUrl("http://a.example/"));
  EXPECT_TRUE(openUrl("market://details?id=a.b"));
  EXPECT_EQ(opened, (std::vector<std::string>{"https://a.example/terms?x=1", "http://a.example/", "market://details?id=a.b"}));
}
