#include "Sight.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <functional>

#include "core/Delegate.h"
#include "engine/Label.h"
#include "ui/ButtonImage.h"
#include "ui/popups/PopupManager.h"

namespace sight {
namespace {

void eachShown(const Node* node, const std::function<void(const Node&)>& visit) {
  if (!node || !node->visible()) return;
  visit(*node);
  for (const Node* child : node->children()) eachShown(child, visit);
}

}  // namespace

std::string readable(const std::string& spelt) {
  char* full = abi::__cxa_demangle(spelt.c_str(), nullptr, nullptr, nullptr);
  const std::string name = full ? full : spelt;
  std::free(full);
  return name.empty() ? "Popup" : name.substr(name.rfind(':') + 1);
}

Node* frontPopup() {
  const auto& popups = PopupManager::getInstance()->openStack();
  return popups.empty() ? nullptr : popups.back();
}

std::vector<std::string> screens() {
  std::vector<std::string> names{delegate()->currentPageName};
  for (const Popup* popup : PopupManager::getInstance()->openStack()) names.push_back(readable(popup->name()));
  return names;
}

std::string path() {
  std::string joined;
  for (const std::string& name : screens()) joined += (joined.empty() ? "" : " > ") + name;
  return joined;
}

std::vector<std::string> texts(const Node* under) {
  std::vector<std::string> found;
  eachShown(under, [&](const Node& node) {
    if (auto* label = dynamic_cast<const Label*>(&node); label && !label->text().empty()) found.push_back(label->text());
  });
  return found;
}

bool asksToExit() { return std::ranges::count(texts(frontPopup()), tr("Do you want to exit the game?")) > 0; }

std::vector<Button> buttons(const Node* under) {
  std::vector<Button> found;
  eachShown(under, [&](const Node& node) {
    if (!dynamic_cast<const ButtonImage*>(&node) || !node.parent()) return;
    const Vec2 at = node.parent()->toScreen((node.size() == Vec2{} ? node.familyBox() : node.box()).center());
    if (!engine::Rect{0, 0, engine::frame().x, engine::frame().y}.contains(at)) return;
    const std::vector<std::string> words = texts(&node);
    found.push_back({at, !node.name().empty() || words.empty() ? node.name() : words.front()});
  });
  return found;
}

}  // namespace sight
