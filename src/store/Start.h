#pragma once

void startStore();  // at launch: prepares the advertisements, and connects the resets for when the account is left
