#include <cstdlib>

#include "Activity.h"
#include "TestStore.h"
#include "app/GameApp.h"

int main(int argc, char** argv) {
  platform::answerAsDesktop();
  if (std::getenv(platform::testStoreSwitch)) platform::answerAsTestStore();
  GameApp game;
  engine::quit(engine::run(game, argc, argv));
}
