// The steps around a prize: the dark stage, the flash when it is taken, and its flight to where it belongs.
#pragma once

#include "Api.h"
#include "core/GameManager.h"

void takeTheStage(PopupBase* popup);  // in `setUp`: it comes without ado, and only its own button ends it
Box* addDarkLayer(Node* in);
void flashAway(Box* darkLayer);

// Places count from the centre of the frame. Gold and diamonds go to the home page's counters.
Vec2 homeOf(GameManager::RewardKind kind, Vec2 otherwise);
void flyHome(Node* prize, Vec2 to, float seconds, Fn arrived = {});  // it shrinks on its way and ends in sparks

void resumeMenuMusic();
