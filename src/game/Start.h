#pragma once

void startGame();  // at launch: hears pushes, and resets what belongs to the account when that ends
