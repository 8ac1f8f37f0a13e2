#include <algorithm>

#include "Delegate.h"
#include "Words.h"

float getSceneScale() { return std::min(1.f, engine::frame().x / (1.5f * engine::frame().y)); }

float getSceneScaleForStadium() { return getSceneScale() * delegate()->match.stadiumScale; }

float getSceneOffset() { return (1 - getSceneScaleForStadium()) * .5_h + (delegate()->match.stadiumScale - 1) * .2_h; }
