// The game is killed while it changes the player's name, and started again.
#include <set>

#include "Restarts.h"
#include "account/AccountPlay.h"
#include "account/login/Commands.h"
#include "account/login/Login.h"
#include "core/Words.h"
#include "net/servers/ServerManager.h"

namespace {

struct KilledRenaming : testing::Test {
  // `name`: who is logged in then; null: the account can't be reached.
  void startAgain(const char* name) const {
    FakeServer server(game.address);
    server.world.restore(game.savedWorld());
    const size_t players = server.world.players.size();
    std::set<std::string> tried;
    server.meddler = [&](int number, const auto& honest) {
      if (number != command::login) return honest();
      const std::string username = server.latest(number).text("username");
      EXPECT_TRUE(tried.insert(toLower(username)).second) << "again as " << username;
      return server.world.find(username) ? honest() : standin::refusal("Who are you?");
    };
    GameApp program;
    engine::TestApp t(program, game.device());
    ServerManager::getInstance()->chooseServer(game.address, FakeServer::port);
    delegate()->justLoggedIn = true;
    if (!name) {
      EXPECT_TRUE(comes(t, [&] {
        return t.findText("Log in by hand with your new password. If you have none, the change of your username to grace was interrupted");
      }));
      return;
    }
    ASSERT_TRUE(comes(t, [] { return delegate()->pageState == pages::Modes; }));
    auto& user = *UserSettings::getInstance();
    user.loadLogin();
    EXPECT_EQ(user.username, name);
    EXPECT_EQ(user.getUserID(), std::to_string(server.player(name).id));
    EXPECT_EQ(server.world.players.size(), players);
    EXPECT_EQ(server.times(command::changeUsername), 0);
    EXPECT_TRUE(askedNames().all().empty());
  }

  Restarts game;
};

struct Renaming {
  const char* name;
  bool renamed, passwordStays;
  const char* logsInAs;
};
void PrintTo(const Renaming& renaming, std::ostream* out) { *out << renaming.name; }

struct OnItsWay : KilledRenaming, testing::WithParamInterface<Renaming> {
  void renameUntilKilled() const {
    FakeServer server(game.address);
    AccountPlay t(&server, game.device());
    standin::Player& ada = server.player();
    server.meddler = [&](int number, const auto& honest) {
      if (number != command::changeUsername) return honest();
      const std::string known = ada.password;
      if (GetParam().renamed) honest();
      if (GetParam().passwordStays) ada.password = known;
      game.kill(&server);
      return standin::Answer{};
    };
    renameAccount(app, "grace", [](const Reply&) {});
    t.comes([] { return false; });
  }
};
INSTANTIATE_TEST_SUITE_P(KilledRenaming, OnItsWay,
                         testing::Values(Renaming{"BeforeTheServerActs", false, false, "ada"},
                                         Renaming{"ThePasswordStays", true, true, "grace"},
                                         Renaming{"TheNewPasswordIsLost", true, false, nullptr}));

TEST_P(OnItsWay, TheNextStartLogsInOrSaysWhatHappened) {
  ASSERT_TRUE(game.run([this] { renameUntilKilled(); }));
  game.run([this] { startAgain(GetParam().logsInAs); });
}

// The player tries again and again, while neither the outcome nor his profile comes through.
enum class End { Renamed, Lost, Refused };
struct Unheard {
  const char* name;
  std::vector<std::pair<const char*, End>> attempts;
  const char* logsInAs;
};
void PrintTo(const Unheard& unheard, std::ostream* out) { *out << unheard.name; }

struct SeveralTimes : KilledRenaming, testing::WithParamInterface<Unheard> {
  void renameInVain() const {
    FakeServer server(game.address);
    AccountPlay t(&server, game.device());
    server.player().give({.diamonds = 1000});
    server.addPlayer("bob", server.player().password);
    End end{};
    server.meddler = [&](int number, const auto& honest) {
      if (number != command::changeUsername && number != command::profile) return honest();
      if (number == command::changeUsername && end == End::Refused) return standin::refusal("That name is taken.");
      if (number == command::changeUsername && end == End::Renamed) honest();
      return standin::refusal("Server is busy");
    };
    for (const auto& [name, outcome] : GetParam().attempts) {
      end = outcome;
      bool ended = false;
      renameAccount(app, name, [&](const Reply& reply) { ended = !reply.ok; });
      ASSERT_TRUE(t.comes([&] { return ended; })) << name;
    }
    game.kill(&server);
  }
};
INSTANTIATE_TEST_SUITE_P(
    KilledRenaming, SeveralTimes,
    testing::Values(
        Unheard{"ThenRefused", {{"grace", End::Renamed}, {"bob", End::Refused}}, "grace"},
        Unheard{"RefusedAsHisOwn", {{"grace", End::Renamed}, {"grace", End::Refused}}, "grace"},
        Unheard{"TheFirstCameThrough", {{"grace", End::Renamed}, {"ida", End::Lost}}, "grace"},
        Unheard{"TheLastCameThrough", {{"grace", End::Lost}, {"ida", End::Renamed}}, "ida"},
        Unheard{"AllCameThrough", {{"grace", End::Renamed}, {"ida", End::Renamed}, {"eve", End::Renamed}, {"bob", End::Refused}}, "eve"},
        Unheard{"AnotherHasTheFirst", {{"bob", End::Lost}, {"grace", End::Renamed}}, "grace"},
        Unheard{"AgainAndAgain", {{"ida", End::Lost}, {"Ida", End::Lost}, {"grace", End::Renamed}}, "grace"},
        Unheard{"NoneCameThrough", {{"grace", End::Lost}, {"ida", End::Lost}}, "ada"}));

TEST_P(SeveralTimes, TheNextStartFindsTheNameThatHolds) {
  ASSERT_TRUE(game.run([this] { renameInVain(); }));
  game.run([this] { startAgain(GetParam().logsInAs); });
}

}  // namespace
