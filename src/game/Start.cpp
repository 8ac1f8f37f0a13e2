#include "Api.h"

void startGame() {
  startSkills();
}
