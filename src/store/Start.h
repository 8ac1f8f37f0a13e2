#pragma once

// Call it at launch: prepares the advertisements, and forgets what belongs to the account when that is left or put aside.
void startStore();
