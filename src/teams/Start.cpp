#include "Api.h"

void startTeams() {}
