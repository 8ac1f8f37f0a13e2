// What the super powers cost, singly and in packs.
#pragma once

class Json;

void setPowerPrices(const Json& prices);  // by key; the store's packs are then ordered by price
void forgetPowerPrices();
