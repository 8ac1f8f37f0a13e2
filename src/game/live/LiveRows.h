// The rows of the live list. Each is filled into a node that has its origin in the row's middle.
#pragma once

#include "LiveList.h"

void fillRoomRow(Node* row, Vec2 size, const LiveRoom& room, Fn join);
void fillMatchRow(Node* row, Vec2 size, const LiveMatch& match);
