// Starts the stand-in server with its demonstration, and beside it the game, which then finds it.
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Switches.h"
#include "net/ServerSettings.h"
#include "platform/TestStore.h"
#include "standin/FakeServer.h"
#include "standin/Matches.h"
#include "standin/Secret.h"

namespace {

constexpr const char* worldFile = "standin.json";
constexpr double savingInterval = 3, longestFarewell = 3;  // seconds

volatile sig_atomic_t stopped = 0;

pid_t startGame(std::vector<std::string> switches) {
  switches.insert(switches.begin(), std::filesystem::read_symlink("/proc/self/exe").replace_filename("online-brisko"));
  std::vector<char*> words;
  for (std::string& word : switches) words.push_back(word.data());
  words.push_back(nullptr);
  const pid_t game = fork();
  if (game < 0) throw std::runtime_error("The game could not be started.");
  if (game > 0) return game;
  execv(words[0], words.data());
  std::perror(words[0]);
  _exit(127);
}

// So that two windows can ask each other for a match at once.
void befriend(standin::Player& one, standin::Player& other) {
  one.friends.insert(other.id);
  other.friends.insert(one.id);
}

void openWorld(standin::World& world, bool weekend) {
  world.restore(engine::readFile(worldFile));
  if (weekend) world.shiftToWeekend();
  world.seed();
  std::vector<standin::Player*> people;  // The first two are the demonstration's accounts, which may have new names.
  for (auto& [id, player] : world.players)
    if (!player.resident) people.push_back(&player);
  befriend(*people[0], *people[1]);
  std::puts("Whoever signs up meets robots first. These two friends are further on:");
  for (const auto& [player, what] : {std::pair{people[0], "captain of a team"}, std::pair{people[1], "no team, little money"}}) {
    if (player->password.empty()) player->password = standin::secretWord(6);
    std::printf("  %s, password %s (%s)\n", player->name.c_str(), player->password.c_str(), what);
  }
}

// Until the last game has ended; without games, until it is stopped.
int serve(FakeServer& server, std::set<pid_t> games) {
  const bool alone = games.empty();
  int failure = 0;
  std::string saved;
  auto save = [&] {
    if (std::string now = server.world.saved(); now != saved && engine::writeFile(worldFile, now)) saved = std::move(now);
  };
  auto step = [&] {
    int status = 0;
    if (games.erase(waitpid(-1, &status, WNOHANG)) && status != 0) failure = WIFEXITED(status) ? WEXITSTATUS(status) : 1;
    server.step();  // also once a game has ended, for its last words
    usleep(2000);
  };
  for (double nextSave = 0; !stopped && (alone || !games.empty()); step()) {
    if (engine::seconds() < nextSave) continue;
    nextSave = engine::seconds() + savingInterval;
    save();
  }
  for (pid_t game : games) kill(game, SIGTERM);
  for (const double end = engine::seconds() + longestFarewell; !games.empty() && engine::seconds() < end;) step();
  server.matches().callOffAll();  // gives back what was paid for matches that can't end now
  save();
  return failure;
}

}  // namespace

int main(int argc, char** argv) try {
  std::vector<std::string> switches(argv + 1, argv + argc);  // all but three are the game's
  const bool alone = std::erase(switches, "--alone"), two = std::erase(switches, "--two"), weekend = std::erase(switches, "--weekend");
  for (size_t i = 0; i + 1 < switches.size(); ++i)
    if (switches[i] == "--data") engine::launchOption("data", switches[i + 1]);

  FakeServer server(serverSettings().address, FakeServer::Time::Real);
  std::printf("The stand-in server is at %s:%i.\n", server.address().c_str(), FakeServer::port);
  openWorld(server.world, weekend);
  if (alone && !std::getenv("BRISKO_KEY")) std::puts("No game can log in until both know the same BRISKO_KEY, 16 characters long.");
  std::fflush(stdout);

  setenv("BRISKO_SERVER", server.address().c_str(), 1);
  setenv("BRISKO_KEY", serverSettings().key.c_str(), 1);
  setenv(platform::testStoreSwitch, "1", 1);
  for (int number : {SIGINT, SIGTERM, SIGHUP}) signal(number, [](int) { stopped = 1; });  // before games start, so that none is left behind
  signal(SIGPIPE, [](int) {});                                                            // the reader of our output may close the pipe
  std::set<pid_t> games;
  if (!alone) games.insert(startGame(switches));
  if (two) {
    switches.insert(switches.end(), {"--data", engine::saveFolder() + "/second"});
    switches.insert(switches.end(), {"--at", "40,40"});  // in the middle it would hide the first
    games.insert(startGame(switches));
  }
  return serve(server, std::move(games));
} catch (const std::exception& e) {
  std::fprintf(stderr, "%s\n", e.what());
  return 1;
}
