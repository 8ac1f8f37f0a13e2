// Gold for following the game on the networks.
#pragma once

void openFreeGold();  // asks first what there is to earn
