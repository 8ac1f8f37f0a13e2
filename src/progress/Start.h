#pragma once

void startProgress();  // at launch: connects the resets for when the account is left
