// What a player has before him, for those who play without knowing the screens.
#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"

namespace sight {

engine::Node* frontPopup();                                 // null: none is open
std::vector<std::string> screens();                         // the page, then the open popups from back to front
std::string path();                                         // the same as "Menu > PopupMarket"
std::vector<std::string> texts(const engine::Node* under);  // that are shown
std::string readable(const std::string& spelt);             // a class as the compiler spells it: so popups are named after their screens
bool asksToExit();                                          // its "Yes" would end the test's process, with success

struct Button {
  engine::Vec2 at;
  std::string name;  // the node's, or else its words; may be empty
};
std::vector<Button> buttons(const engine::Node* under);  // that are shown within the frame

}  // namespace sight
