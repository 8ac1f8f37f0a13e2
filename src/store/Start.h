#pragma once

void startStore();  // call it at launch: prepares the advertisements, and forgets what belongs to the account when that is left or put
                    // aside
