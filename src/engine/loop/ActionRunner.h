#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/Node.h"

namespace engine {

// A plan; each run works on a copy, which also keeps the progress.
struct ActionSpec {
  virtual ~ActionSpec() = default;
  virtual std::unique_ptr<ActionSpec> copy() const = 0;
  virtual void ease(const Curve&) {}
  virtual void begin(Node&) {}
  virtual std::optional<double> step(Node& n, double dt) = 0;  // nothing = goes on; at its end the time left over
  virtual void stop(Node&) {}                                  // before its end

  static Action action(std::shared_ptr<const ActionSpec> spec);
  static std::unique_ptr<ActionSpec> copyOf(const Action& a);
};

// Runs the actions of all nodes in the order in which they were started.
class ActionRunner {
 public:
  static ActionRunner& get();
  ActionId run(Node& n, const Action& a, int tag);
  bool busy(const Node& n) const { return ofNode_.contains(&n); }
  bool running(const Node& n, ActionId id) const;
  void step(float dt);
  void stop(const Node& n, const std::function<bool(ActionId, int tag)>& which);

  // Moves a node for this frame only. Actions and their callbacks still find it at its real place.
  void jolt(Node& n, Vec2 offset);
  void calm(const Node& n);

 private:
  struct Run {
    ActionId id;
    int tag;
    Node* node;
    uint32_t frame;  // in which it was started
    std::unique_ptr<ActionSpec> spec;
    bool begun = false, over = false;
  };
  struct Jolt {
    Node* node;
    Vec2 offset, place{}, shown{};
  };
  void advance(Run& r, float dt);
  void takeBack(const Jolt& j);
  void sweep();

  std::vector<std::unique_ptr<Run>> runs_{};
  std::unordered_map<const Node*, std::vector<Run*>> ofNode_{};
  std::vector<Jolt> jolts_{};
  ActionId lastId_ = 0;
  bool stepping_ = false;
};

}  // namespace engine
