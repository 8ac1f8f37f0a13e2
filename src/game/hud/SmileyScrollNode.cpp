#include "SmileyScrollNode.h"

#include <array>

#include "HudParts.h"
#include "core/Stored.h"
#include "ui/Make.h"

namespace {

Stored<int> teamEmotePicks(int index) { return Stored<int>(Of::Account, sformat("teamSmileyUseCounts%d", index)); }

}  // namespace

SmileyScrollNode* SmileyScrollNode::init(Ref<Sprite> shape) {
  CustomScrollNode::init(std::move(shape), -.2_h);
  return this;
}

void SmileyScrollNode::addItems() {
  std::array<int, 20> picks{};
  for (int i = 0; i < int(picks.size()); ++i) picks[i] = teamEmotePicks(i);
  int place = 0;
  for (int index : mostUsedFirst(picks)) {
    Node* item = content->add<Node>({.at = Vec2{float(place % 4) - 1.5f, -float(place / 4)} * .33_h});
    ++place;
    auto* tile = item->add<Sprite>({.height = 100_u}, "popup/team/smiley/smiley-item-bg.png");
    auto* button = addButton(item, {.height = 75_u, .name = sformat("teamEmote%i", index + 1)},
                             sformat("popup/team/smiley/%i.png", index + 1), [this, index] {
                               if (!onPick) return;
                               teamEmotePicks(index).add(1);
                               engine::fire(onPick, index + 1);
                             });
    if (button->size().x > 75_u) button->fitW(75_u);
    button->extraHitNode = tile;
  }
  calculateLimits(true);
}
