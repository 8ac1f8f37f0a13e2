#pragma once

void startGame();  // call it at launch: connects the pushes, and forgets what belongs to the account when that is left or put aside
