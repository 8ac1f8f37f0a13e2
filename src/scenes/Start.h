#pragma once

void startScenes();  // at launch: resets what belongs to the account when that ends
