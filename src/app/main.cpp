#include <cstdlib>

#include "GameApp.h"
#include "platform/Activity.h"
#include "platform/TestStore.h"

int main(int argc, char** argv) {
  platform::answerAsDesktop();
  if (std::getenv(platform::testStoreSwitch)) platform::answerAsTestStore();
  GameApp game;
  engine::quit(engine::run(game, argc, argv));
}
