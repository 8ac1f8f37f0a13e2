#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Node.h"

namespace engine {

// What one call of onTouch, hearKeys, hearWheel or hearTilt has registered.
struct Listener {
  Node* node;
  TouchHandler touch{};
  std::function<void(int, bool)> keys{};
  std::function<void(float, Vec2)> wheel{};
  std::function<void(float, float, float)> tilt{};
  int level = 1;
  int64_t rank = 0;  // order among equal levels: by the time of entering
  bool in = false;   // in the tree that runs
  bool listed = false;
  bool hears() const { return node && in; }
};
using ListenerRef = std::shared_ptr<Listener>;

// Passes touches, keys and text on to the listeners, the front-most first, and knows who has claimed which finger.
class InputRouter {
 public:
  static InputRouter& get();
  void enter(ListenerRef l);
  void exit(Listener& l) { l.in = false; }
  void letGo(Listener& l);  // drops its fingers and keys without telling it
  void forget(Listener& l);
  void relevel(Node& n);
  void cancelBelow(const Node& n);

  void queue(std::function<void()> event) { events_.push_back(std::move(event)); }
  void ignoreQueue() { events_.clear(); }
  void handle(float dt);  // what came in since the last frame
  void cancelAll();       // fingers and keys
  void tidy();            // frees what nobody needs any more

  void touchBegan(int id, Vec2 at);
  void touchMoved(int id, Vec2 at);
  void touchEnded(int id);
  bool isSecondHalf(int finger, Vec2 at) const;  // of a double click whose first half has changed the screen: nobody gets it
  void key(int code, bool down);
  void wheel(float amount, Vec2 at);
  void tilt(float x, float y, float z);
  void text(const std::string& utf8);
  std::vector<std::function<void()>> onAnyTouch{};
  TextClient* client = nullptr;
  bool blocked = false;  // while the page changes nobody hears new presses

 private:
  struct Claim {
    int finger;
    ListenerRef who;
    bool sure;  // false while `began` still runs
  };
  struct Press {
    int finger = -1;
    Vec2 at{};
    Weak<Node> screen{};
    float age = 0;  // seconds since then, not counting page changes
  };
  struct HeldKey {
    int code;
    ListenerRef who;
  };
  static bool ahead(const Listener& a, const Listener& b) { return a.level != b.level ? a.level < b.level : a.rank < b.rank; }
  static bool reachable(const Node& node, Vec2 at);
  std::vector<ListenerRef> inOrder();
  Node* screen() const;  // the popup in front, or else the page
  bool offer(int finger, const ListenerRef& l);
  bool holds(int finger, const Listener& l) const;
  void rank(Listener& l);
  template <class P>
  void cancel(P which);
  static void cancelled(const Touch& touch, const Listener& who);

  std::vector<std::function<void()>> events_{};
  std::vector<ListenerRef> list_{};
  std::vector<Claim> claims_{};
  std::vector<HeldKey> heldKeys_{};
  int heldLineEnd_ = 0;  // the return or back key while it is held; 0 = none
  std::map<int, Touch> fingers_{};
  Press last_{};          // the latest press that was claimed, unless only by a popup's shield
  ListenerRef shield_{};  // of a popup opened by the press being handled: nobody behind it gets that press
  int64_t lastRank_ = 0;
  bool sorted_ = true, gone_ = false;
};

}  // namespace engine
