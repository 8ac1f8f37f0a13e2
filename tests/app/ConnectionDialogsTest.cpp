#include <gtest/gtest.h>

#include "Play.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/Stored.h"
#include "net/SocketTCP.h"
#include "ui/popups/PopupBase.h"
#include "ui/popups/PopupManager.h"

namespace {

struct ConnectionDialogs : testing::Test {
  ConnectionDialogs() { d->offline = false; }
  void tell(int event) {
    d->mainSocket->triggerEventConnection(event);
    game.step(12);
  }
  bool shown(const char* words) { return game.findText(words); }
  Play game;
  Delegate* d = delegate();
};

}  // namespace

TEST_F(ConnectionDialogs, ShowOneAndLeadToTheServers) {
  Busy busy;
  tell(SocketTCP::CouldNotConnect);
  ASSERT_TRUE(shown("Connection Error") && shown("Try Again"));
  tell(SocketTCP::Lost);
  EXPECT_FALSE(shown("Connection Lost"));
  Busy more;  // no overlay covers the dialog
  game.tap(game.findText("Try Again"));
  EXPECT_FALSE(d->hasActiveLostConnectionPopup());
  EXPECT_TRUE(game.until([&] { return d->pageState == pages::Splash; }, 1));

  game.step(10);
  tell(SocketTCP::Lost);
  EXPECT_FALSE(d->hasActiveLostConnectionPopup());  // the title reports it in its own way
}

TEST_F(ConnectionDialogs, KeepStillAfterTheBackground) {
  game.background();
  game.foreground();
  tell(SocketTCP::Lost);
  EXPECT_EQ(d->pageState, pages::Splash);
  EXPECT_FALSE(shown("Connection Lost"));

  game.open("Game");
  game.background();
  game.foreground();
  tell(SocketTCP::Lost);
  EXPECT_TRUE(shown("Connection Lost"));
}

TEST_F(ConnectionDialogs, WaitForNoPage) {
  d->page("Store", true);
  tell(SocketTCP::Lost);
  EXPECT_TRUE(game.until([&] { return !d->pageSwitching; }));
  game.tap(game.findText("Okay"));
  EXPECT_TRUE(game.until([&] { return d->pageState == pages::Splash; }, 1));
}

TEST_F(ConnectionDialogs, OutlastWhatWasOnItsWay) {
  const std::map<const char*, Fn> dialogs{{"Connection Lost", [&] { d->mainSocket->triggerEventConnection(SocketTCP::Lost); }},
                                          {"Logged on Another Device", [&] { d->multiLogin(false); }}};
  for (const auto& [title, open] : dialogs) {
    SCOPED_TRACE(title);
    launchMatch({.stakeMatch = true}, .2f);
    engine::after(engine::page()->alive, .5f, [&] {
      PopupManager::getInstance()->closeAllPopups(d->pageState);
      d->page("Menu");
    });
    open();
    game.step(120);
    ASSERT_TRUE(shown(title));
    EXPECT_EQ(d->pageState, pages::Modes);
    EXPECT_FALSE(d->match.stakeMatch);
    game.tap(game.findText("Okay"));
    d->page("Menu", true);
    EXPECT_TRUE(game.until([&] { return d->pageState == pages::Splash && !d->pageSwitching; }, 1));
    game.open("Modes");
  }
}

// The later screen may be the result of a match, or a search that begins anew.
TEST_F(ConnectionDialogs, StayAboveAScreenThatOpensLater) {
  struct Result : PopupBase {
    void setUp() { popup->fullScreen = true; }
    void build() override {}
  };
  d->mainSocket->triggerEventConnection(SocketTCP::Lost);
  openPopup<Result>();
  game.step(12);
  ASSERT_TRUE(shown("Connection Lost"));
  game.tap(game.findText("Okay"));
  EXPECT_TRUE(game.until([&] { return d->pageState == pages::Splash; }, 1));
}

TEST_F(ConnectionDialogs, CountLoginsElsewhere) {
  d->multiLogin(false);
  d->multiLogin(false);
  game.step(10);
  ASSERT_TRUE(shown("Logged on Another Device"));
  tell(SocketTCP::Lost);
  EXPECT_FALSE(shown("Connection Lost"));
  game.tap(game.findText("Okay"));
  EXPECT_TRUE(game.until([&] { return d->pageState == pages::Splash && !d->pageSwitching; }, 1));
  EXPECT_FALSE(d->multiLoginShowing);

  const Stored<double> tries("multiLoginTryCount");
  EXPECT_EQ(tries, 1);
  for (double expected : {2, 3, 3}) {
    d->multiLogin(false);
    EXPECT_FALSE(d->multiLoginShowing);  // not here, unless the page itself asks
    d->multiLogin(true);
    EXPECT_EQ(tries, expected);
    d->multiLoginShowing = false;
  }
  game.sleep(121);
  d->multiLogin(true);
  EXPECT_EQ(tries, 1);
  d->multiLoginShowing = false;
  game.date(engine::epochSeconds() - 1e7);  // the clock was ahead
  d->multiLogin(true);
  EXPECT_EQ(tries, 1);
}

TEST_F(ConnectionDialogs, WeighSlowAnswers) {
  for (int ms : {249, 250, 100, 100, 100}) d->newGlobalLantency(ms);
  EXPECT_FALSE(d->hasLatencyData());
  d->newGlobalLantency(1);
  EXPECT_TRUE(d->hasLatencyData());
  EXPECT_FLOAT_EQ(d->getGlobalLatency(), (249 + float(d->number("globalPacketLossLatency")) + 301) / 6);
}
