// The player's login changes, and the game is killed between any two of the writes that this takes.
#include <dlfcn.h>

#include <cstring>

#include "Restarts.h"
#include "account/AccountPlay.h"
#include "account/login/Commands.h"
#include "account/login/Login.h"
#include "core/Commands.h"
#include "core/GameManager.h"
#include "core/RobotMatches.h"
#include "net/servers/ServerManager.h"

namespace {

// Copies of the device's folder, each taken before a write: what a kill at that moment would leave.
struct Moments {
  std::string device;
  int taken = 0;
  bool watching = false;

  std::string folder(int moment) const { return device + "-" + std::to_string(moment); }
  void take() {
    if (watching) std::filesystem::copy(device, folder(taken++), std::filesystem::copy_options::recursive);
  }
  void end() {
    take();
    watching = false;
  }
} moments;

template <class F>
F* original(const char* name) {
  return reinterpret_cast<F*>(dlsym(RTLD_NEXT, name));
}

}  // namespace

// With these the secret store and the settings end a write.
extern "C" int rename(const char* from, const char* to) noexcept {
  moments.take();
  return original<int(const char*, const char*)>("rename")(from, to);
}
extern "C" int sqlite3_exec(void* db, const char* sql, void* row, void* with, char** error) {
  if (std::strcmp(sql, "COMMIT") == 0) moments.take();
  return original<int(void*, const char*, void*, void*, char**)>("sqlite3_exec")(db, sql, row, with, error);
}

namespace {

struct Change {
  const char* name;
  std::function<void()> make;  // makes the change; copies are taken once its outcome is known
  std::string username;        // of the next start; empty: nobody is logged in
  bool sameAccount = false;
};
void PrintTo(const Change& change, std::ostream* out) { *out << change.name; }

void become(const std::string& name, const Fn& then) {
  moments.watching = true;
  GameManager::keepLogin(name, "Kx7Pq2", GameManager::Password::FromServer, then);
  moments.end();
}

void choose(const std::string& server) {
  moments.watching = true;
  ServerManager::getInstance()->chooseServer(server, FakeServer::port);
  moments.end();
}

void endWatch(const Reply& reply) {
  EXPECT_TRUE(reply.ok) << reply.error;
  moments.end();
}

const Change changes[] = {
    {"SignUp", [] { become("eve", GameManager::justRegistered); }, "eve"},
    {"Login", [] { become("bob", GameManager::loggedInManually); }, "bob"},
    {"Renaming", [] { renameAccount(app, "grace", endWatch); }, "grace", true},
    {"NewPassword", [] { changePassword(app, "Kx7Pq2", endWatch); }, "ada", true},
    {"LogOut",
     [] {
       moments.watching = true;
       GameManager::loggedOut();
       moments.end();
     },
     ""},
    {"OtherServer", [] { choose("other.example"); }, ""},
    {"BackAgain",
     [] {
       const std::string home = storedServerHost();
       ServerManager::getInstance()->chooseServer("other.example", FakeServer::port);
       choose(home);
     },
     "ada", true},
};

struct KilledAccount : testing::TestWithParam<Change> {
  void change() {
    FakeServer server(game.address);
    AccountPlay t(&server, game.device());
    robotWinsInARow() = 4;
    server.meddler = [](int command, const auto& honest) {
      const standin::Answer answer = honest();
      if (command == command::changeUsername || command == command::changePassword) moments.watching = true;
      return answer;
    };
    moments.device = game.device().data;
    GetParam().make();
    ASSERT_TRUE(t.comes([] { return moments.taken > 0 && !moments.watching; }));
    const std::string password = GetParam().username.empty() ? "" : UserSettings::getInstance()->password;
    engine::writeFile("password", password);
  }

  // Starts the game from the copy of this moment. Begin with 1, because before the first write nothing of the change is stored.
  void startAt(int moment) {
    struct : engine::App {
      bool onStart() override { return true; }
    } program;
    engine::TestApp t(program, {.pictures = false, .data = moments.folder(moment)});
    UserSettings& user = *UserSettings::getInstance();
    user.loadLogin();
    EXPECT_EQ(user.username, GetParam().username);
    EXPECT_EQ(user.password, engine::readPath(moments.device + "/password"));
    EXPECT_EQ(robotWinsInARow(), GetParam().sameAccount ? 4 : 0);
    if (!GetParam().sameAccount) { EXPECT_EQ(user.getGold(), 0); }
  }

  Restarts game;
};
INSTANTIATE_TEST_SUITE_P(, KilledAccount, testing::ValuesIn(changes));

TEST_P(KilledAccount, IsWholeAtTheNextStart) {
  moments.device = game.device().data;
  game.run([this] { change(); });
  int moment = 1;
  for (; std::filesystem::exists(moments.folder(moment)); ++moment) {
    SCOPED_TRACE(moment);
    game.run([&] { startAt(moment); });
  }
  EXPECT_GT(moment, 1);
}

}  // namespace
