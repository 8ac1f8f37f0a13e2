#pragma once

#include "core/Words.h"

void openRateGame();
void openVolume(Fn closed = {});
void openTutorialEnd();
void shareScreenshot();
