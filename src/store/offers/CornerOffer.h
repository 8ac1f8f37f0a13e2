// An offer that waits in a lower corner of the page, above all popups, with its time left on a ribbon.
#pragma once

#include <string>

#include "ui/ButtonImage.h"

enum class Corner { left, right };

// Goes by itself when the time is over. `tap` is not run while the store knows no prices.
ButtonImage* addCornerOffer(Corner corner, Art picture, double secondsLeft, Fn tap);
void shrinkIntoCorner(const engine::Weak<ButtonImage>& offer, float from);  // shows where its popup went
void removeCorner(const engine::Weak<ButtonImage>& offer);

std::string cornerClock(int seconds);  // 1:02:05, 01:05
