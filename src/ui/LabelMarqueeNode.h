#pragma once

#include <string>

#include "core/Words.h"

struct LabelMarqueeConfig {
  Color stripColor{};
  std::string text{};
  bool scrolling = true;
  Color textColor{};
  float height = 0;
  Ref<Node> node{};  // in place of the text
};

// A strip across the screen. Its content moves to the left, or in Arabic to the right; a finger may drag it.
// Its origin is the middle of the strip's lower edge.
class LabelMarqueeNode : public Node {
 public:
  LabelMarqueeNode* init(LabelMarqueeConfig config, bool withLabel = true);
  void setString(std::string text);
  void updateNode(Ref<Node> node);
  void setPriority(int priority) { touchLevel(priority); }

 protected:
  void update(float dt) override;

 private:
  void createMarqueeWithLabel(const LabelMarqueeConfig& config);
  bool began(const Touch& touch);

  Node* runner_ = nullptr;
  Label* label_ = nullptr;
  float stripHeight_ = 0, grabbedAt_ = 0;  // `grabbedAt_`: the finger's x, from the runner's origin
  int finger_ = -1;
  bool scrolling_ = true;
};
