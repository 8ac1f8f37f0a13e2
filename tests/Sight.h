// What a player sees, for code that plays without knowing the screens.
#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"

namespace sight {

engine::Node* frontPopup();                                 // null: none is open
std::vector<std::string> screens();                         // the page, then the open popups from back to front
std::string path();                                         // the same in one text, like "Menu > PopupMarket"
std::vector<std::string> texts(const engine::Node* under);  // that are shown
std::string readable(const std::string& spelt);             // turns a mangled class name, as popups have, into a readable one
bool asksToExit();                                          // whether the popup in front does; its "Yes" would end the test as passed

struct Button {
  engine::Vec2 at;
  std::string name;  // the node's, or else its words; may be empty
};
std::vector<Button> buttons(const engine::Node* under);  // that are shown within the frame

}  // namespace sight
