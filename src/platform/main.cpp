#include "Activity.h"
#include "core/GameApp.h"

int main(int argc, char** argv) {
  platform::answerAsDesktop();
  GameApp game;
  engine::quit(engine::run(game, argc, argv));
}
