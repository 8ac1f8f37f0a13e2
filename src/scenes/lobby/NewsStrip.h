// The server's line of news along the foot of the lobby. It is remembered between visits, and asked for every quarter of an hour.
#pragma once

#include "core/Words.h"

void addNewsStrip(Node* in, Place place, float height);
void forgetNewsLine();  // it was another server's
