#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Action.h"
#include "Input.h"
#include "Life.h"
#include "Transform.h"
#include "Types.h"

namespace engine {

struct Place {  // optional first argument of `add`; what it leaves out stays as the node has it
  Vec2 at{};
  int z = 0;
  Vec2 anchor = corner::own;
  float width = 0, height = 0;  // of the picture without its children; one alone scales it evenly, both stretch it
  float scale = 1;              // on top of the fit
  bool hidden = false;
  std::string name{};
};

// An element of the tree that is shown. Its origin is its anchor point: children, scale and rotation refer to it, and the node's own
// picture or text is laid around it.
class Node : public Counted {
 public:
  Node();
  virtual ~Node();
  template <class T, class... A>
  T* add(A&&... a) {
    return add(make<T>(std::forward<A>(a)...), Place{});
  }
  template <class T, class... A>
  T* add(Place p, A&&... a) {
    return add(make<T>(std::forward<A>(a)...), p);
  }
  template <class T>
  T* add(Ref<T> n, const Place& p = {}) {
    adopt(n.get(), p);
    return n.get();
  }
  void remove();  // safe in every callback; ends all that runs in the subtree
  void removeChildren();
  Ref<Node> take();  // takes it out, to be added elsewhere; its actions pause meanwhile
  Node* parent() const { return parent_; }
  const std::vector<Node*>& children() const;  // in drawing order
  Node* child(int tag) const;
  Node* child(std::string_view name) const;

  void pos(Vec2 p);
  Vec2 pos() const { return pos_; }
  void z(int z);
  int z() const { return z_; }
  void scale(float k) { scale(Vec2{k, k}); }
  void scale(Vec2 k);
  Vec2 scale() const { return scale_; }
  void turn(float deg);  // clockwise
  float turn() const { return turn_; }
  void anchor(Vec2 a);
  Vec2 anchor() const { return anchor_; }
  void size(Vec2 s);  // content, unscaled
  Vec2 size() const { return size_; }
  void opacity(int o);  // 0 to 255; this node's alone, like the tint
  int opacity() const { return opacity_; }
  void tint(Color c);
  Color tint() const { return tint_; }
  void visible(bool v);
  bool visible() const { return visible_; }
  bool shown() const;  // with all ancestors
  void tag(int t) { tag_ = t; }
  int tag() const { return tag_; }
  void name(std::string n) { name_ = std::move(n); }
  const std::string& name() const { return name_; }

  void fitHeight(float h);
  void fitWidth(float w);
  void stretch(float w, float h);
  Rect box() const;        // own content, in the parent's space
  Rect familyBox() const;  // with all that is visible below
  Vec2 toScreen(Vec2 local) const;
  Vec2 toLocal(Vec2 screen) const;
  const Transform& world() const;
  void leanBack(float deg);  // with its children, about the x axis; negative = the upper edge moves away
  void standOut(float d);    // how far it stands out of its parent's leaning plane

  ActionId run(Action a, int tag = 0);
  bool busy() const;
  bool running(ActionId id) const;
  void stop(ActionId id);
  void stopTag(int tag);
  void stopActions();
  void updates(bool on);         // update(dt) every frame; off at first
  void onTouch(TouchHandler h);  // hears as long as the node lives
  void touchLevel(int level);    // of this node and its children; a lower level gets touches first
  int touchLevel() const;
  void dropTouches();  // cancels the fingers that nodes below hold
  void hearKeys(std::function<void(int key, bool down)> fn);
  void hearWheel(std::function<void(float amount, Vec2 at)> fn);
  void hearTilt(std::function<void(float x, float y, float z)> fn);
  Alive alive;

 protected:
  virtual void update(float /*dt*/) {}
  virtual void draw(class Renderer&) {}
  virtual void onEnter() {}
  virtual void onEntered() {}
  virtual void onLeaving() {}
  virtual void onExit() {}
  Rect content() const { return {-anchor_.x * size_.x, -anchor_.y * size_.y, size_.x, size_.y}; }  // in own space
  struct Flat local() const;                                                                       // from own space to the parent's

 private:
  friend class ActionRunner;
  friend class InputRouter;
  friend class Loop;
  friend class Pages;
  friend class TreePainter;

  void adopt(Node* n, const Place& p);
  void place(const Place& p);
  void withdraw();  // takes it out of the tree, but ends nothing that runs
  void unlink();
  template <class F>
  void eachChild(F f);  // they may come and go meanwhile
  void enter();
  void settle();
  void leave();
  void exit();
  void freeze();  // the page is going: no late call reaches it
  void cease();   // ends all that runs, here and below

  void refresh() const;  // updates its own transform; the parent's must be up to date
  void surround(struct Bounds& all, const Flat& to) const;
  const class Clip* asClip() const;

  Node* parent_ = nullptr;
  mutable std::vector<Node*> children_{};
  Vec2 pos_{}, scale_{1, 1}, anchor_{}, size_{};
  float turn_ = 0, sin_ = 0, cos_ = 1, lean_ = 0, out_ = 0;
  int z_ = 0;
  uint32_t order_ = 0;  // of adding
  mutable uint32_t version_ = 0, versionAbove_ = 0;
  mutable Transform world_{};
  mutable bool moved_ = true;   // since `world_` was worked out
  mutable bool sorted_ = true;  // `children_`
  mutable enum class Kind : uint8_t { Unknown, Plain, Clip } kind_ = Kind::Unknown;
  bool visible_ = true;
  bool in_ = false;       // it is in the tree of the running page or of the overlay
  bool settled_ = false;  // the page change is over
  bool leaving_ = false;
  bool awake_ = false;  // in, and the page is not going
  bool ownLevel_ = false;
  uint8_t opacity_ = 255;
  Color tint_{};
  int level_ = 1;
  int tag_ = 0;
  int updating_ = -1;  // its place in the loop's list
  std::vector<std::shared_ptr<struct Listener>> listeners_{};
  std::string name_{};
};

}  // namespace engine
