#include "engine/Node.h"

#include <gtest/gtest.h>

#include "engine/Loop.h"

using namespace engine;

namespace {

struct Blank : App {
  bool onStart() override {
    showPage(make<Node>());
    return true;
  }
};

class NodeInPage : public testing::Test {
 protected:
  NodeInPage() { Loop::get().start(app, {1280, 720}); }
  ~NodeInPage() override { Loop::get().end(); }
  Blank app;
};

TEST_F(NodeInPage, RemovesItsParentFromAnUpdate) {
  struct Child : Node {
    Child() { updates(true); }
    void update(float) override { parent()->remove(); }
  };
  Node* group = page()->add<Node>();
  group->add<Child>();
  Loop::get().frame(1 / 60.f);
  EXPECT_TRUE(page()->children().empty());
}

}  // namespace
