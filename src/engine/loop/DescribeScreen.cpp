#include "DescribeScreen.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <typeinfo>

#include "engine/App.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/draw/Flat.h"

namespace engine {

namespace {

Rect common(Rect a, Rect b) {
  float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::min(a.right(), b.right()) - x, std::min(a.top(), b.top()) - y};
}

// The smallest upright box on screen around `r`, which is given in the coordinates of `space`.
Rect onScreen(const Node* space, Rect r) {
  Bounds b;
  b.add(r, [&](Vec2 corner) { return space ? space->toScreen(corner) : corner; });
  return b.rect();
}

// Turns the compiler's spelling of a class into its plain name. A node's name may be spelt so, too; other words stay as they are.
std::string readable(const char* spelt) {
  char* full = abi::__cxa_demangle(spelt, nullptr, nullptr, nullptr);
  if (!full) return spelt;
  const std::string name = full;
  std::free(full);
  return name.substr(name.rfind(':') + 1);
}

void describe(const Node* n, std::string path, std::string& lines) {
  if (!n || !n->visible()) return;
  const auto* label = dynamic_cast<const Label*>(n);
  if (label && (label->text().empty() || label->opacity() == 0)) return;
  const std::string kind = readable(typeid(*n).name());
  const bool plain = kind == "Node" || kind == "Sprite" || kind == "Clip" || kind == "Box";
  if (!plain || !n->name().empty()) {
    path += (path.empty() ? "" : "/") + (n->name().empty() ? kind : readable(n->name().c_str()));
    if (const Rect box = seen(*n); box.w >= 0 && box.h >= 0) {
      const Vec2 middle = box.center();
      std::string line = std::to_string(int(middle.x)) + " " + std::to_string(int(frame().y - middle.y)) + " " + kind + " " + path;
      if (label) line += " \"" + label->text() + "\"";
      std::ranges::replace(line, '\n', ' ');
      lines += line + "\n";
    }
  }
  for (const Node* child : n->children()) describe(child, path, lines);
}

}  // namespace

Rect seen(const Node& n) {
  Rect content = n.size() == Vec2{} ? n.familyBox() : n.box();
  Rect rest = common(onScreen(n.parent(), content), {0, 0, frame().x, frame().y});
  for (auto* above = n.parent(); above; above = above->parent())
    if (auto* clip = dynamic_cast<const Clip*>(above)) rest = common(rest, onScreen(clip, clip->shape().box()));
  return rest;
}

std::string describeScreen() {
  std::string lines;
  describe(page(), "", lines);
  describe(overlay(), "", lines);
  return lines;
}

}  // namespace engine
