// The steps around a prize: the dark stage, the flash when it is taken, and its flight to where it belongs.
#pragma once

#include "Api.h"
#include "core/GameManager.h"

void takeTheStage(PopupBase* popup);  // call it in `setUp`: the popup opens without animation or sound, and only its own button closes it
Box* addDarkLayer(Node* in);
void flashAway(Box* darkLayer);

// Places are relative to the centre of the frame. Gold and diamonds fly to the home page's counters, other prizes to `otherwise`.
Vec2 homeOf(GameManager::RewardKind kind, Vec2 otherwise);
void flyHome(Node* prize, Vec2 to, float seconds, Fn arrived = {});  // it shrinks on its way and ends in sparks

void resumeMenuMusic();
