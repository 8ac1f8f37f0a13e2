// The monkey in the whole demonstration. `tools/monkey.sh` plays the same with fresh seeds, for as long as one likes.
#include <gtest/gtest.h>

#include <random>

#include "Monkey.h"
#include "Play.h"
#include "PlayedMatch.h"
#include "Sight.h"
#include "account/links/Api.h"
#include "account/settings/Api.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "game/page/Api.h"
#include "game/request/MatchWish.h"
#include "game/skills/Api.h"
#include "net/SocketTCP.h"
#include "net/servers/ServerManager.h"
#include "platform/Activity.h"
#include "platform/TestStore.h"
#include "progress/social/Api.h"
#include "progress/wheel/Api.h"
#include "scenes/home/Modes.h"
#include "social/boards/Api.h"
#include "social/news/Api.h"
#include "social/profile/Api.h"
#include "standin/Matches.h"
#include "store/money/Api.h"
#include "store/page/Api.h"
#include "tour/route/Tourist.h"

namespace {

constexpr double aDay = 86400;

void list(const std::set<std::string>& screens) {  // tools/monkey.sh counts these lines
  for (const std::string& screen : screens) std::printf("seen  %s\n", screen.c_str());
}

// Sends the monkey from the home page to one corner of the game after the other, and fetches it back from the title.
class WholeGame : public testing::Test {
 protected:
  WholeGame() {
    platform::answerAsDesktop();
    platform::answerAsTestStore();
    server.world.seed();
    server.matches().searchPatience = 1;
    server.matches().rules = match::Rules{.length = 5};
  }

  void play(const std::string& player, int moves) {  // offline if the player is ""
    player_ = player;
    const engine::TestApp::Options options{.pictures = false, .seed = monkeySeed()};
    t_ = player.empty() ? std::make_unique<Play>(nullptr, options) : std::make_unique<Play>(server, player, options);
    errands_ = player.empty() ? offlineErrands() : onlineErrands();
    std::ranges::shuffle(errands_, chance_);
    seen = letMonkeyLoose(*t_, {.server = &server, .open = [this] { sendOut(); }, .moves = moves, .faultPercent = 8, .outing = 25});
    list(seen);
  }

  FakeServer server;
  std::set<std::string> seen;

 private:
  std::vector<Fn> offlineErrands() {
    return {
        [] { openMode(Mode::offline); },
        [] { openMode(Mode::upgrade); },
        [] { openSettings(); },
        [] { delegate()->page("Store"); },
        [] { delegate()->gotoTutorial(); },
        [this] { PlayedMatch::launch({.difficulty = roll(10), .rules = {.length = 5}, .powerSlots = roll(4)}); },
        [] { playCupLevel(); },
    };
  }

  std::vector<Fn> onlineErrands() {
    auto lobby = [](const char* link) { return [link] { delegate()->page("Menu", {{link, "1"}}, false); }; };
    return {
        lobby("openPlay"),
        lobby("openPlaySpecial"),
        lobby("liveMatches"),
        [] { openMode(Mode::play); },
        [] { openMode(Mode::team); },
        [] { openMode(Mode::missions); },
        [] { openMode(Mode::social); },
        [] { openMode(Mode::upgrade); },
        [] { openSettings(); },
        [] { openMarket(); },
        [] { openFreeGold(); },
        [] { openNews(); },
        [] { openChampions(); },
        [] { PopupFortuneWheel::showWheel(PopupFortuneWheel::Free); },
        [] { delegate()->page("Store"); },
        [] { searchMatch(); },
        [this] { playMatch(); },
        [this] { finishMatch(); },
        [this] { playRobot(); },
        [] { openRateGame(); },
        [this] { showUserProfile(server.world.pick(server.world.residents())->idText()); },
        [this] { friendAsksForMatch(); },
        [this] { comeBackLater(aDay * (1 + roll(9))); },
        [this] { comeBackOnSaturday(); },
    };
  }

  static void searchMatch() { launchMatch({.stakeMatch = true, .prize = 200, .entryPrice = 100}); }

  // Gives up after a minute, because a garbled answer may have made it impossible.
  void waitUntil(const std::function<bool()>& there) {
    for (int second = 0; second < 60 && !there(); ++second) t_->step(10, .1f);
  }

  void playMatch() {
    searchMatch();
    waitUntil([] { return Game::current() && Game::current()->match().context.matchStarted; });
  }

  void playRobot() {
    delegate()->forceFakePlayer = true;
    playMatch();
  }

  void finishMatch() {
    searchMatch();
    waitUntil([] { return sight::screens().back() == "PopupGameEnd"; });
  }

  static void playCupLevel() {
    auto* cups = ZebCupManager::getInstance();
    cups->selectedCup = 0;
    if (cups->getCupLevel() < 0) cups->startedNewCup(0);
    cups->gotoMatch(0);
  }

  int roll(int n) { return int(chance_() % unsigned(n)); }

  // One time in three the monkey stays where it is, because the home page and the title have buttons, too.
  void sendOut() {
    if (roll(3) == 0) return;
    if (delegate()->pageState != pages::Modes || delegate()->offline != player_.empty()) fetchBack();
    if (sight::path() == "Modes") errands_[next_++ % errands_.size()]();
  }

  // If the monkey has signed up as another player, or changed its password, this may fail. Then it stays where that leads.
  void fetchBack() {
    delegate()->mainSocket->killSocket();
    t_->headHome(player_.empty() ? nullptr : &server, player_, 5);
  }

  void friendAsksForMatch() {
    server.as(player_ == "ada" ? "bob" : "ada").ask(command::requestMatch, {{"fid", server.player(player_).idText()}, {"time", 60}});
  }

  void comeBackLater(double seconds) {
    t_->background();
    t_->sleep(seconds);
    t_->foreground();
  }

  void comeBackOnSaturday() {
    while (!server.world.weekend()) comeBackLater(aDay);
    fetchBack();
    if (sight::path() == "Modes") openMode(Mode::team);
  }

  std::unique_ptr<Play> t_;
  std::string player_;
  std::mt19937 chance_{monkeySeed()};
  std::vector<Fn> errands_;
  size_t next_ = 0;
};

}  // namespace

TEST_F(WholeGame, StandsTheMonkeyOffline) {
  play("", 200);
  EXPECT_GE(seen.size(), 6u);
}

TEST_F(WholeGame, StandsTheMonkeyAsARichCaptain) {
  play("ada", 400);
  EXPECT_GE(seen.size(), 15u);
}

TEST_F(WholeGame, StandsTheMonkeyAsAPoorNewcomer) {
  play("bob", 400);
  EXPECT_GE(seen.size(), 15u);
}

// The rare screens: the seed picks one stop of the tour.
TEST(AnyScreen, StandsTheMonkey) {
  std::vector<std::pair<const tour::Leg*, size_t>> stops;
  for (const tour::Leg& leg : tour::legs())
    for (size_t i = 0; i < leg.stops.size(); ++i) stops.emplace_back(&leg, i);
  std::mt19937 chance(monkeySeed());
  const auto [leg, last] = stops[chance() % stops.size()];
  if (leg->stops[last].name == "New version") return;  // meant to have no way home: the player must update
  const char* const languages[] = {"en", "de", "tr", "ar"};

  tour::Tourist t(*leg, {.language = languages[chance() % std::size(languages)]});
  for (size_t i = 0; i <= last; ++i) t.visit(leg->stops[i]);
  list(letMonkeyLoose(t, {.server = &t.server, .moves = 60}));
}
