// All that the rest of the game may know of this feature.
#pragma once

#include "rooms/cups/Api.h"
#include "rooms/hosted/Api.h"
#include "rooms/seasons/Api.h"

void startRooms();  // at launch: hears pushes, and resets what belongs to the account when that ends
