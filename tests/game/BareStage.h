#pragma once

#include <gtest/gtest.h>

#include "app/GameApp.h"
#include "core/Delegate.h"
#include "core/Page.h"
#include "engine/Testing.h"

struct StagedGame {  // a base, so that the game exists before the `TestApp` that runs it
  GameApp game;
};

// The game on an empty page, for the pieces of a match that need no match around them.
class BareStage : private StagedGame, public engine::TestApp {
 public:
  explicit BareStage(MatchSetup match = {}, Options options = {}) : TestApp(game, std::move(options)) {
    struct Empty : Page {
      void build() override {}
    };
    step(2);
    const Ref<Page> page = engine::make<Empty>();
    engine::showPage(page);
    step(3);
    centre = page->content();
    delegate()->match = std::move(match);
  }

  void wait(float seconds) { step(int(seconds * 60 + .5f)); }

  Node* centre = nullptr;
};

inline std::vector<Node*> allNamed(Node* in, const std::string& name) {
  std::vector<Node*> found;
  if (in->name() == name) found.push_back(in);
  for (Node* child : in->children()) std::ranges::copy(allNamed(child, name), std::back_inserter(found));
  return found;
}
