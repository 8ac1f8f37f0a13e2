#include "Activity.h"
#include "core/GameApp.h"

int main(int argc, char** argv) {
  platform::answerAsDesktop();
  int status;
  {
    GameApp game;
    status = engine::run(game, argc, argv);
  }  // which ends its session with the server
  engine::quit(status);
}
