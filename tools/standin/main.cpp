// Starts the stand-in server together with the game, which then finds it. `--alone` leaves the game out.
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <string_view>
#include <vector>

#include "FakeServer.h"
#include "net/ServerSettings.h"

int main(int argc, char** argv) try {
  FakeServer server(serverSettings().address);
  std::printf("The stand-in server is at %s:%i.\n", server.address().c_str(), FakeServer::port);
  pid_t game = 0;
  if (argc < 2 || argv[1] != std::string_view("--alone")) {
    setenv("BRISKO_SERVER", server.address().c_str(), 1);
    setenv("BRISKO_KEY", serverSettings().key.c_str(), 1);
    std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("online-brisko");
    std::vector<char*> words(argv, argv + argc + 1);
    words[0] = program.data();
    game = fork();
    if (game == 0) {
      execv(program.c_str(), words.data());
      std::perror(program.c_str());
      _exit(127);
    }
  } else if (!std::getenv("BRISKO_KEY")) {
    std::puts("No game can log in until both know the same BRISKO_KEY, 16 characters long.");
  }
  std::fflush(stdout);
  int status = 0;
  while (!game || waitpid(game, &status, WNOHANG) == 0) {
    server.step();
    usleep(2000);
  }
  return WIFEXITED(status) ? WEXITSTATUS(status) : 1;
} catch (const std::exception& e) {
  std::fprintf(stderr, "%s\n", e.what());
  return 1;
}
