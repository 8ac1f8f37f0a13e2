#pragma once

void startRooms();  // at launch: resets what belongs to the account when that ends
