#pragma once

#include "core/Words.h"

void openSettings();
void openRateGame();
void openVolume(Fn closed = {});
void shareScreenshot(Fn opened = {}, Fn closed = {});  // the picture is taken within the call
