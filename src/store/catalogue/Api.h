// What a player can wear, owns and is offered for less, and how any prize looks.
#pragma once

#include "Goods.h"
#include "PurchaseManager.h"
#include "QXAssetManager.h"
#include "StoreDiscountManager.h"
