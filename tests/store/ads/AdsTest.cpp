#include "Mixer.h"
#include "core/AudioManager.h"
#include "core/Signals.h"
#include "store/Customer.h"
#include "store/ads/Api.h"
#include "store/ads/Commands.h"
#include "store/ads/PopupRemoveAds.h"
#include "store/ads/PopupVideoForGold.h"
#include "store/offers/Api.h"

namespace {

AdManager& ads() { return *AdManager::getInstance(); }

TEST(AdBreak, GivesMusicAndScreenBackInEveryEnding) {
  Customer t;
  AudioManager::getInstance()->playMenuBackgroundMusic();
  t.neverAnswer("showAdvertisement");
  struct Ending {
    const char* what;
    bool rewarded;
    Fn happens;
    int continued;
  };
  t.server.mute(command::profile);  // the game must not wait for it for ever
  const Ending endings[] = {{"dismissed", false, [] { platform::activity().raise("advertisementDismissed"); }, 1},
                            {"no word", false, [&] { t.step(11, 1); }, 1},
                            {"no word of a video", true, [&] { t.step(71, 1); }, 1},
                            {"page change", true, [&] { t.open("Menu"); }, 0}};
  for (const Ending& ending : endings) {
    int continued = 0;
    adBreak(engine::page()->alive, ending.rewarded, [&] { ++continued; });
    t.step(50, 1);
    EXPECT_TRUE(t.find("loading") && continued == 0 && loudness() == 0) << ending.what;
    ending.happens();
    ASSERT_TRUE(t.rests()) << ending.what;
    platform::activity().raise("advertisementDismissed");
    t.step(5);
    EXPECT_EQ(continued, ending.continued) << ending.what;
    EXPECT_GT(loudness(), 0) << ending.what;
  }
}

TEST(AdBreak, TheMusicDoesNotWaitForTheServerButForAMatchVideosClaim) {
  Customer t;
  AudioManager::getInstance()->playMenuBackgroundMusic();
  t.server.delay(command::profile, 2);
  auto& videos = *RewardedVideoManager::getInstance();
  for (bool paysForMatch : {false, true}) {
    const int asked = t.server.times(command::profile);
    bool over = false;
    const Fn done = [&] { over = true; };
    paysForMatch ? videos.watchVideoForReward(videos.X2Gold, done) : adBreak(engine::page()->alive, true, done);
    ASSERT_TRUE(t.hears(command::profile, asked + 1));
    t.step(2);
    EXPECT_TRUE(t.find("loading") && !over);
    EXPECT_EQ(loudness() == 0, paysForMatch);
    ASSERT_TRUE(t.comes([&] { return over; }));
    EXPECT_GT(loudness(), 0);
  }
}

TEST(AdBreak, WhoHasBoughtThemOffSeesOnlyVideosUntilHeLogsOut) {
  Customer t;
  ads().setPurchasedRemoveAds();
  for (bool rewarded : {false, true}) {
    bool over = false;
    adBreak(engine::page()->alive, rewarded, [&] { over = true; });
    EXPECT_FALSE(over);
    EXPECT_EQ(t.popups() == 0, !rewarded);
    EXPECT_TRUE(t.until([&] { return over; }, 3));
    EXPECT_EQ(t.timesAsked("showAdvertisement"), rewarded);
  }
  endAccount();
  EXPECT_FALSE(ads().isPurchasedRemoveAds());
}

TEST(NativeAds, SpareTheFirstWeekKeepTheirPaceAndSpareWhoHasPaid) {
  Customer t;
  auto restartAfter = [&](double hours) {
    t.date((Stored<double>("startedPlayingDate") + hours) * t.hour);
    ads().init();
  };
  const double first = Stored<double>("startedPlayingDate");
  restartAfter(-999);  // the clock was ahead on the first day
  EXPECT_EQ(Stored<double>("startedPlayingDate"), first - 999);
  restartAfter(168);
  EXPECT_FALSE(ads().checkShowNativeAdMenu());
  restartAfter(169);
  EXPECT_TRUE(ads().checkShowNativeAdMenu());
  EXPECT_TRUE(ads().checkShowNativeAdGameEnd());
  t.turnCalendar(600);
  EXPECT_FALSE(ads().checkShowNativeAdMenu());
  t.turnCalendar(60);
  EXPECT_TRUE(ads().checkShowNativeAdMenu());
  EXPECT_EQ(t.timesAsked("showNativeAd"), 3);

  delegate()->nativeAdsDisabled = true;
  EXPECT_FALSE(ads().checkShowNativeAdGameStart());
  EXPECT_TRUE(ads().canShowExtremeAds());
  OfferManager::getInstance()->didSpendMoney();
  EXPECT_FALSE(ads().canShowExtremeAds());
}

TEST(RemoveAds, FindsTheRightThatTheAccountAlreadyHas) {
  Customer t;
  t.server.answer(command::spending, [](const Json&) { return R"({"status":"ok","result":{"removeAds":true}})"; });
  openPopup<PopupRemoveAds>();
  EXPECT_TRUE(t.comes([] { return ads().isPurchasedRemoveAds(); }));
}

TEST(MatchVideo, LostFansComeFirstAndGoldAndPointsTakeTurns) {
  Customer t;
  auto& videos = *RewardedVideoManager::getInstance();
  std::vector<std::array<bool, 3>> outcomes;
  auto offer = [&](int fans, const char* words, const char* button) {
    const size_t before = outcomes.size();
    videos.setLastChanges(12500, fans, 3);
    videos.checkShow([&](bool gold, bool fansBack, bool points) { outcomes.push_back({gold, fansBack, points}); });
    ASSERT_TRUE(t.sees(words));
    t.tap(button);
    ASSERT_TRUE(t.comes([&] { return outcomes.size() > before; }));
  };
  const int gold = t.money().gold;
  offer(5, "extra 12.500 gold", "Yes");
  offer(5, "extra 3 points", "No");
  offer(-30, "You lost 30 fans", "Yes");
  EXPECT_EQ(outcomes, (std::vector<std::array<bool, 3>>{{true, false, false}, {false, false, false}, {false, true, false}}));
  EXPECT_EQ(t.server.times(command::claimMatchVideo), 2);
  EXPECT_EQ(t.server.latest(command::claimMatchVideo).number("value"), 30);
  EXPECT_TRUE(t.comes([&] { return t.user().getGold() == gold + 12500; }));
  delegate()->match.cupMatch = true;
  EXPECT_FALSE(videos.willShow());
}

TEST(VideoForGold, PaysOnceAndThenTellsHowLongToWait) {
  Customer t;
  const int gold = t.money().gold;
  auto* button = engine::page()->add(PopupVideoForGold::createVideoForGoldButton(40_u, true));
  const size_t plain = button->holder->children().size();
  ASSERT_TRUE(t.comes([&] { return button->holder->children().size() > plain; }));
  openPopup<PopupVideoForGold>();
  t.tap("video");
  t.tap(t.find("video"));
  ASSERT_TRUE(t.sees(intFormat(gold + 1000)));
  ASSERT_TRUE(t.sees("You can watch again after 10 minutes"));
  EXPECT_EQ(t.server.times(command::claimVideoForGold), 1);
  EXPECT_EQ(t.user().getGold(), gold + 1000);
  EXPECT_EQ(button->holder->children().size(), plain);
}

TEST(VideoForGold, PaysThoughTheLineHasDiedBehindTheVideo) {
  Customer t;
  const int gold = t.money().gold;
  t.neverAnswer("showAdvertisement");
  openPopup<PopupVideoForGold>();
  t.tap("video");
  t.pass(2);
  t.server.deafen({});  // the phone has changed its network, and nothing tells the game
  platform::activity().raise("advertisementDismissed");
  t.step(5);
  t.server.drop();
  t.server.deafen({}, false);
  EXPECT_TRUE(t.sees(intFormat(gold + 1000)));
  EXPECT_EQ(t.server.times(command::claimVideoForGold), 1);
}

TEST(VideoForGold, NeverLocksThePlayerIn) {
  Customer t;
  t.server.mute(command::videoForGoldOffer);
  openPopup<PopupVideoForGold>();
  EXPECT_TRUE(t.rests());
  t.server.mute(command::videoForGoldOffer, false);

  t.server.answer(command::videoForGoldOffer, [](const Json&) { return R"({"status":"ok","result":{"reward":0}})"; });
  openPopup<PopupVideoForGold>();
  t.tap("video");
  t.tap("close");
  EXPECT_TRUE(t.rests());

  t.server.refuse(command::claimVideoForGold);
  openPopup<PopupVideoForGold>();
  t.tap("video");
  t.tap("Okay");
  EXPECT_TRUE(t.rests());
}

}  // namespace
