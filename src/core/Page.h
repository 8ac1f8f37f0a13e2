#pragma once

#include "Words.h"

// All pages derive from this. Fill `content()` in `build`. `root()` is at the centre of the frame; it also holds the popups, and moves up
// for the keyboard.
class Page : public Node {
 public:
  Page();
  static Page* current();
  Node* root() const { return root_; }
  Node* content() const { return content_; }  // hides under a full-screen popup

 protected:
  virtual void build() = 0;           // on entering
  virtual void entered() {}           // the change is over
  virtual void step(float /*dt*/) {}  // every frame
  virtual void leaving() {}           // everything still stands
  virtual void back();                // the back key: the latest popup, then `onBack`
  virtual void onBack() {}
  void onEnter() final;
  void onEntered() final;
  void onLeaving() final;
  void onExit() final;
  void update(float dt) final;

 private:
  Node *root_ = nullptr, *content_ = nullptr;
};
