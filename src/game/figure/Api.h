#pragma once

#include "PlayerActor.h"
#include "PlayerActorPlatform.h"
#include "ZeplinNode.h"

bool maskTakesNoHat(int glasses);

// A rocking head for list rows, centred on a square of that height. Without a style the user id picks a look, always the same.
Node* addHeadFigure(Node* in, const FPlayerStyle* style, float height, Vec2 at, bool facesLeft = false, std::string_view userId = {});
