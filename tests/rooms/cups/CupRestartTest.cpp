// The game is killed at each write on the way to a cup's reward, and started again.
#include <gtest/gtest.h>
#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "Play.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "rooms/cups/CupProgress.h"

namespace {

constexpr int beginnerCup = 0, semiFinal = 14, cupFinal = 15;

int writesToLive = 0;  // 0: nobody counts

int countWrite(void*) {
  if (writesToLive > 0 && --writesToLive == 0) raise(SIGKILL);
  return 0;
}

int watchStore(sqlite3* file, char**, const sqlite3_api_routines*) {
  sqlite3_commit_hook(file, countWrite, nullptr);
  return SQLITE_OK;
}

// One start of the game, in a process of its own. False: it was killed.
bool runGame(const std::string& folder, const std::function<void(Play&, ZebCupManager&)>& play) {
  const pid_t child = fork();
  if (child == 0) {
    sqlite3_auto_extension(reinterpret_cast<void (*)()>(watchStore));
    Play t(nullptr, {.pictures = false, .data = folder});
    play(t, *ZebCupManager::getInstance());
    std::fflush(nullptr);
    _exit(testing::Test::HasFailure());
  }
  int status = -1;
  waitpid(child, &status, 0);
  if (WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) return false;
  EXPECT_EQ(status, 0);
  return true;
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
  for (bool survived = false; !survived && !HasFailure();) {
    SCOPED_TRACE(sformat("killed at write %i", kills + 1));
    char folder[] = "/tmp/brisko-XXXXXX";
    ASSERT_TRUE(mkdtemp(folder));
    survived = runGame(folder, [&](Play& t, ZebCupManager& cups) {
      cups.setCupLevel(beginnerCup, semiFinal);
      writesToLive = kills + 1;
      finishCup(t, cups);
    });
    kills += !survived;
    runGame(folder, [](Play& t, ZebCupManager& cups) {
      expectWholeProgress(cups);
      finishCup(t, cups);
      EXPECT_TRUE(cups.isCupCompleted(beginnerCup));
      expectWholeProgress(cups);
    });
    std::filesystem::remove_all(folder);
  }
  EXPECT_GE(kills, 3) << "the skip, the win and the reward";
}

}  // namespace
