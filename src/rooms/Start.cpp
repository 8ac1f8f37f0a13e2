#include "Api.h"

void startRooms() {}
