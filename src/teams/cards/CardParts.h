// What several cards of the wall have in common.
#pragma once

#include "teams/service/Records.h"
#include "ui/Make.h"

struct MessageDetail;

namespace ink {
inline constexpr Color cardBlue{109, 182, 249};
inline constexpr Color cardText{255, 255, 255, 200};
}  // namespace ink

TextStyle cardLook(float size, Color color = ink::white, std::string font = "grobold.ttf");  // with the cards' thin shadow
TextStyle fittedLeft(TextStyle style, Vec2 box);                                             // wraps, and shrinks if it has to
void wrapAt(Label* label, float width, engine::Align lines = engine::Align::Start);          // only if the text is wider

// A player's head on a square tile, centred on `at`. The tile is a tenth of the frame high.
void addHeadTile(Node* in, Vec2 at, const TeamMember& member, const char* tile = "popup/team/green-bg.png", bool facesLeft = false);
void addRoleMark(Node* in, Vec2 at, const TeamMember& member);  // star or crown, if any
void addNameAndFans(Node* in, Vec2 at, const TeamMember& member, Color nameColor);

// The tile with an icon in the upper left corner, and the title beside it, which is returned.
Label* addCardHeading(Node* in, const char* icon, std::string title, Color color);
void addMessageAge(Node* in, Vec2 bottomRight, const MessageDetail& detail);

ButtonImage* addTapArea(Node* in, Rect area);
ButtonImageWithText* addCardButton(Node* in, Vec2 at, float height, std::string words, float wordsShare = .5f);
void refuseWhileDimmed(ButtonImage* button);
void breathe(Node* icon);
