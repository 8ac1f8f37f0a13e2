// The game is killed after a final whistle, and at each write on the way to a cup's reward; then it starts again.
#include <sqlite3.h>

#include "PlayedMatch.h"
#include "Restarts.h"
#include "core/UserSettings.h"
#include "rooms/cups/CupProgress.h"

namespace {

constexpr int beginnerCup = 0, semiFinal = 14, cupFinal = 15;

int writesToLive = 0;  // the write that counts this down to 0 kills the game

int countWrite(void*) {
  if (writesToLive > 0 && --writesToLive == 0) raise(SIGKILL);
  return 0;
}

int watchStore(sqlite3* file, char**, const sqlite3_api_routines*) {
  sqlite3_commit_hook(file, countWrite, nullptr);
  return SQLITE_OK;
}

// From wherever the player stands: skips the semi-final, wins the final and fetches the reward.
void finishCup(Play& t, ZebCupManager& cups) {
  cups.selectedCup = beginnerCup;
  if (cups.getCupLevel() == semiFinal) {
    cups.setCurrentCupLevel(semiFinal);
    cups.skipMatch();
  }
  if (cups.getCupLevel() == cupFinal) {
    cups.setCurrentCupLevel(cupFinal);
    cups.increaseLostMatchCount();
    cups.bookMatch(3, 1);
    openCupGameEnd(1, 3, 1);
    t.step(30);
    t.tap(t.findText("Continue"));
  } else {
    cups.returnToLadder = true;
    openCups();
  }
  EXPECT_TRUE(t.comes([&] { return t.findText("Congratulations") || isCupLadderOpen(); }));
}

void expectWholeProgress(const ZebCupManager& cups) {
  const int reached = cups.getCupLevel(beginnerCup);
  EXPECT_GE(reached, semiFinal);
  EXPECT_EQ(cups.getMatchResult(beginnerCup, semiFinal), reached > semiFinal ? CupProgress::skipped : std::pair(0, 0));
  EXPECT_EQ(cups.getMatchResult(beginnerCup, cupFinal), reached > cupFinal ? std::pair(3, 1) : std::pair(0, 0));
  EXPECT_EQ(UserSettings::getInstance()->getGold(), cups.isCupCompleted(beginnerCup) ? 110'000 : 100'000);
}

TEST(CupRestart, AKillAtAnyWriteLeavesWholeProgressAndTheRewardIsPaidOnce) {
  int kills = 0;
  for (bool killed = true; killed && !HasFailure(); kills += killed) {
    SCOPED_TRACE(sformat("killed at write %i", kills + 1));
    const Restarts game;
    killed = game.run([&] {
      sqlite3_auto_extension(reinterpret_cast<void (*)()>(watchStore));
      Play t(nullptr, game.device());
      ZebCupManager& cups = *ZebCupManager::getInstance();
      cups.setCupLevel(beginnerCup, semiFinal);
      writesToLive = kills + 1;
      finishCup(t, cups);
    });
    game.run([&] {
      Play t(nullptr, game.device());
      ZebCupManager& cups = *ZebCupManager::getInstance();
      expectWholeProgress(cups);
      finishCup(t, cups);
      EXPECT_TRUE(cups.isCupCompleted(beginnerCup));
      expectWholeProgress(cups);
    });
  }
  EXPECT_GE(kills, 3) << "the skip, the win and the reward";
}

// Many put the phone away as soon as they have won.
TEST(CupRestart, AWinStandsFromTheFinalWhistle) {
  const Restarts game;
  game.run([&] {
    PlayedMatch t(game.device());
    ZebCupManager& cups = *ZebCupManager::getInstance();
    cups.selectedCup = beginnerCup;
    cups.setCupLevel(0);
    cups.gotoMatch();
    t.answer("Start");
    t.reachKickOff();
    t.scoreGoal();
    t.match().local.endMatch();
    EXPECT_TRUE(t.until([&] { return t.match().context.matchOver; }));
    game.kill();
  });
  game.run([&] {
    const Play t(nullptr, game.device());
    EXPECT_EQ(ZebCupManager::getInstance()->getCupLevel(beginnerCup), 1);
    EXPECT_EQ(ZebCupManager::getInstance()->getMatchResult(beginnerCup, 0), std::pair(1, 0));
  });
}

}  // namespace
