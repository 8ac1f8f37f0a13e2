#pragma once

void startTeams();  // at launch: resets what belongs to the account when that ends
