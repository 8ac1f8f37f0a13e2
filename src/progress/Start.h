#pragma once

void startProgress();  // at launch: resets what belongs to the account when that ends
