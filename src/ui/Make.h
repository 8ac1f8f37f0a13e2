// The short way to put a text, a button or a background on a screen.
#pragma once

#include <string>

#include "ButtonImageWithText.h"
#include "core/Words.h"

namespace ink {
inline constexpr Color white{};
inline constexpr Color gold{255, 174, 0};
inline constexpr Color peach{255, 171, 84};
inline constexpr Color diamond{118, 255, 248};
inline constexpr Color own{0, 180, 255};  // the player's row in a list
}  // namespace ink

// The usual look of a text. The language may replace `font`; `.plain()` takes off the shadow.
TextStyle look(float size, Color color = ink::white, std::string font = "grobold.ttf");

// These add to `in` and return the new node. For a picture, call in->add<Sprite>({.at = ..., .height = ...}, file).
Label* addText(Node* in, Place place, std::string words, TextStyle style);
Label* addMessage(Node* in, Place place, std::string words, float size, Vec2 box);  // centred; smaller if it is long
ButtonImage* addButton(Node* in, Place place, Art picture, Fn tap);
ButtonImageWithText* addButton(Node* in, Place place, Art picture, std::string words, Fn tap);

void recolor(Label* label, Color color);  // shadow and outline stay
void cover(Sprite* background);           // fills the frame, drawn opaque
