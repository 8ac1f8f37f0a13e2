#include "Api.h"

void startGame() {}
