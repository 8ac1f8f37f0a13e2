#include "tour/Flaws.h"

#include "Sight.h"
#include "core/Words.h"
#include "engine/App.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/SmileyNode.h"
#include "progress/wheel/WheelCarousel.h"
#include "store/page/ItemRow.h"
#include "ui/ButtonImage.h"
#include "ui/LabelMarqueeNode.h"
#include "ui/lists/CardRow.h"
#include "ui/lists/SlideAxis.h"

namespace {

constexpr float overhang = .35f;      // part of a button that may lie outside, because tabs and plates hang over the frame's edge
constexpr float pictureMargin = .2f;  // part of a button: a text this near its edge is a badge
constexpr float lineMargin = .25f;    // of a line of text: the room above and below its letters

Rect onScreen(const Node& node) {
  const Rect box = node.box();
  const Vec2 a = node.parent()->toScreen({box.x, box.y});
  const Vec2 b = node.parent()->toScreen({box.right(), box.top()});
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

Rect inset(Rect r, Vec2 by) { return {r.x + by.x, r.y + by.y, r.w - 2 * by.x, r.h - 2 * by.y}; }
bool holds(Rect outer, Rect inner) { return outer.contains({inner.x, inner.y}) && outer.contains({inner.right(), inner.top()}); }
bool meet(Rect a, Rect b) { return a.x < b.right() && b.x < a.right() && a.y < b.top() && b.y < a.top(); }

Rect lettersOf(const Label& label) {
  const Rect all = onScreen(label);
  return inset(all, {1, lineMargin * all.h / float(std::max(1, label.lines()))});
}

template <class... Kinds>
bool isOneOf(const Node& node) {
  return (dynamic_cast<const Kinds*>(&node) || ...);
}

// Rows, lists and drawers, which are meant to reach beyond the frame.
bool scrolls(const Node& node) {
  return isOneOf<Clip, SlideStrip, CardRow, ItemRow, LabelMarqueeNode, WheelCarousel, MenuInGame, SmileyNode, MenuInGameUseItem>(node);
}

std::string quoted(const Label& label) { return '"' + label.text() + '"'; }

class Inspection {
 public:
  struct Surroundings {
    bool scrolling = false;
    const ButtonImage* button = nullptr;
  };

  explicit Inspection(bool parks) : parks_(parks) {}

  void inspect(const Node& node, Surroundings around) {
    if (!node.visible() || node.scale().x == 0 || node.scale().y == 0) return;
    around.scrolling |= scrolls(node);
    if (const auto* button = dynamic_cast<const ButtonImage*>(&node)) {
      around.button = button;
      if (!around.scrolling) inspectButton(*button);
    }
    if (const auto* label = dynamic_cast<const Label*>(&node); label && label->opacity() > 0 && !label->text().empty())
      inspectText(*label, around);
    for (const Node* child : node.children()) inspect(*child, around);
  }

  std::vector<std::string> flaws;

 private:
  bool inFrame(Rect r) const { return holds(frame_, r) || (parks_ && !meet(frame_, r)); }

  void inspectButton(const ButtonImage& button) {
    const Rect surface = onScreen(button);
    if (inFrame(inset(surface, overhang * Vec2{surface.w, surface.h}))) return;
    flaws.push_back(sformat("The button \"%s\" at %i, %i is outside the frame.", button.name(), int(surface.x), int(surface.y)));
  }

  void inspectText(const Label& label, Surroundings around) {
    const TextStyle& style = label.style();
    if (style.box.y > 0 && (float(label.lines()) - 2 * lineMargin) * label.lineHeight() > style.box.y)
      flaws.push_back(quoted(label) + " has more lines than room.");
    if (style.box.x > 0) return;  // a box doesn't say where in it the letters are

    const Rect letters = lettersOf(label);
    if (!around.scrolling && !inFrame(letters)) flaws.push_back(quoted(label) + " leaves the frame.");
    if (around.button && leaves(letters, onScreen(*around.button))) flaws.push_back(quoted(label) + " leaves its button.");
  }

  // A caption below the picture, or a badge on its corner, doesn't count as the button's text.
  static bool leaves(Rect letters, Rect surface) {
    const bool onIt = inset(surface, pictureMargin * Vec2{surface.w, surface.h}).contains(letters.center());
    return onIt && !holds(surface, letters);
  }

  const bool parks_;
  const Rect frame_{0, 0, 1_w, 1_h};
};

}  // namespace

std::vector<std::string> flawsOnScreen(bool parks) {
  const Node* popup = sight::frontPopup();
  Inspection inspection(parks);
  inspection.inspect(popup ? *popup : *engine::page(), {});
  return inspection.flaws;
}
