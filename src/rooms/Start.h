#pragma once

void startRooms();  // at launch: hears pushes, and resets what belongs to the account when that ends
