// Things to wear, which of them the player owns, and the discounts. Also picture and name of any prize.
#pragma once

#include "Goods.h"
#include "PurchaseManager.h"
#include "QXAssetManager.h"
#include "StoreDiscountManager.h"
