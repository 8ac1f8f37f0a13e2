#pragma once

void startSocial();  // at launch: resets what belongs to the account when that ends
