#pragma once

void startSocial();  // call it at launch: forgets what belongs to the account when that is left or put aside
