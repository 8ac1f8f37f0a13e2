#pragma once

#include <string_view>

#include "engine/Types.h"

// What devices report, in order of arrival; handled in the next frame.
namespace engine {

void touchBegan(int id, Vec2 at);
void touchMoved(int id, Vec2 at);
void touchEnded(int id);
void touchesCancelled();
void keyChanged(int code, bool down);
void wheelTurned(float amount, Vec2 at);
void tilted(float x, float y, float z);
void textTyped(std::string_view utf8);
bool keyboardAttached();  // somebody waits for text

}  // namespace engine
