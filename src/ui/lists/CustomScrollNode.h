#pragma once

#include <functional>
#include <vector>

#include "core/Words.h"

// The scrolling surface under every list: clips `content` to a picture, follows the finger, glides and springs back.
// Most lists use `addRow`. To lay rows out yourself, add them to `content`, downwards from its origin, and then call `calculateLimits`.
class CustomScrollNode : public Node {
 public:
  using Callback = std::function<void(CustomScrollNode*)>;
  CustomScrollNode* init(Ref<Sprite> stencil, float topOffset = 0, float bottomOffset = 0);
  Node* addRow(float height);  // below the last one, its origin in its middle; as long as it is out of view it costs nothing
  void setPriority(int priority);
  void calculateLimits(bool anchorTop = true);  // from what the content holds
  void calculateLimitsWithHeight(bool anchorTop, float contentHeight);
  void setDisabledSpaceFromTop(float h);
  void setDisabledSpaceFromBottom(float h);
  void enableScrolling() { scrollingEnabled = true; }
  void disableScrolling() { scrollingEnabled = false; }
  void reset();
  void showLoading();
  void hideLoading();
  void focusToItem(float offset, bool animated, Fn done = {});
  void onScrollBegin(Callback fn) { scrollBegin_ = std::move(fn); }  // after a long pull down, wherever the list is
  void onScrollEnd(Callback fn) { scrollEnd_ = std::move(fn); }      // after a long push up, or at the end; the two alternate

  Node* content = nullptr;
  Sprite* stencil = nullptr;
  Sprite* spinner = nullptr;
  float viewWidth = 0, viewHeight = 0;
  float minY = 0, maxY = 0;  // the content's y at the start and at the end of the list
  float topOffset = 0, bottomOffset = 0;
  float pending = 0;       // how far the content still has to follow the finger
  float velocity = 0;      // how far it will still glide
  float dragDistance = 0;  // the whole way of this finger, back and forth added up
  float dragOffset = 0;    // how far the finger is from where it came down
  int itemPriority = 0;
  bool touching = false;
  bool rowsCancelled = false;
  bool scrollingEnabled = true;
  bool atEnd = true;

 protected:
  virtual void cancelTouch();  // ends the presses on rows, once a finger has dragged far enough
  void update(float dt) override;

 private:
  bool began(const Touch& touch);
  void moved(const Touch& touch);
  float endFor(float contentHeight) const;
  void showRows();
  void follow(float n);
  void glide(float n);
  void triggers();

  struct Row {
    Ref<Node> node;
    float bottom;  // how far it reaches down from the content's origin
  };
  std::vector<Row> rows_;
  size_t firstShown_ = 0, endShown_ = 0;  // the rows that are in the tree
  Callback scrollBegin_, scrollEnd_;
  Clip* clip_ = nullptr;
  float disabledTop_ = 0;
  float disabledBottom_ = 0;
  float lastTouchY_ = 0;
  int finger_ = -1;
};
