#pragma once
#include "Image.h"

Image finished(Image layer, const Effects& effects, int pixelsPerPoint);
