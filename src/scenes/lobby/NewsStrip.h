// The server's line of news along the foot of the lobby. It is remembered between visits, and asked for every quarter of an hour.
#pragma once

#include "core/Words.h"

void addNewsStrip(Node* in, Place place, float height);
void forgetNewsLine();  // call it when the player leaves the server that sent it
