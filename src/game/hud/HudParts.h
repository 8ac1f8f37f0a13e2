#pragma once

// What the controls at the edges of a match have in common.

#include <algorithm>
#include <numeric>
#include <vector>

#include "core/Words.h"

inline constexpr int hudTouchLevel = -128;  // ahead of popups: sound, exit and emotes stay within reach

inline void slideTo(Node* node, float x) {
  node->stopActions();
  node->run(engine::moveTo({x, node->pos().y}, .1f));
}

// The indices of the counts, the highest count first; equal ones keep their order.
template <class Counts>
std::vector<int> mostUsedFirst(const Counts& counts) {
  std::vector<int> order(counts.size());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, [&](int a, int b) { return counts[a] > counts[b]; });
  return order;
}
