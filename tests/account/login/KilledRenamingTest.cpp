// The game is killed while it changes the player's name, and started again.
#include "Restarts.h"
#include "account/AccountPlay.h"
#include "account/login/Api.h"
#include "account/login/Commands.h"
#include "account/login/LoginChanges.h"
#include "net/servers/ServerManager.h"

namespace {

struct Renaming {
  const char* name;
  bool renamed, passwordStays;
  const char* logsInAs;  // null: the account is out of reach
};
void PrintTo(const Renaming& renaming, std::ostream* out) { *out << renaming.name; }

struct KilledRenaming : testing::TestWithParam<Renaming> {
  void renameUntilKilled() {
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

  void startAgain() {
    FakeServer server(game.address);
    server.world.restore(game.savedWorld());
    GameApp program;
    engine::TestApp t(program, game.device());
    ServerManager::getInstance()->chooseServer(game.address, FakeServer::port);
    delegate()->justLoggedIn = true;
    if (!GetParam().logsInAs) {
      EXPECT_TRUE(comes(t, [&] { return t.findText("username to grace was interrupted"); }));
      return;
    }
    ASSERT_TRUE(comes(t, [] { return delegate()->pageState == pages::Modes; }));
    auto& user = *UserSettings::getInstance();
    user.loadLogin();
    EXPECT_EQ(user.username, GetParam().logsInAs);
    EXPECT_EQ(server.world.players.size(), 1u);
    EXPECT_EQ(server.times(command::changeUsername), 0);
    EXPECT_EQ(unconfirmedUsername(), "");
  }

  Restarts game;
};
INSTANTIATE_TEST_SUITE_P(, KilledRenaming,
                         testing::Values(Renaming{"BeforeTheServerActs", false, false, "ada"},
                                         Renaming{"ThePasswordStays", true, true, "grace"},
                                         Renaming{"TheNewPasswordIsLost", true, false, nullptr}));

TEST_P(KilledRenaming, TheNextStartLogsInOrSaysWhatHappened) {
  ASSERT_TRUE(game.run([this] { renameUntilKilled(); }));
  game.run([this] { startAgain(); });
}

}  // namespace
