// An offer that waits in a lower corner of the page, above all popups, with its time left on a ribbon.
#pragma once

#include <string>

#include "ui/ButtonImage.h"

enum class Corner { left, right };

// Removes itself when the time is over. `tap` runs only if the prices are known.
ButtonImage* addCornerOffer(Corner corner, Art picture, double secondsLeft, Fn tap);
void shrinkIntoCorner(const engine::Weak<ButtonImage>& offer, float from);  // shows where its popup went
void removeCorner(const engine::Weak<ButtonImage>& offer);

std::string cornerClock(int seconds);  // 1:02:05, 01:05
