#include "ActionRunner.h"

#include <algorithm>
#include <utility>

#include "FrameSteps.h"

namespace engine {

ActionRunner& ActionRunner::get() {
  static auto& runner = *new ActionRunner;  // never destroyed: nodes that go last still ask for it
  return runner;
}

ActionId ActionRunner::run(Node& n, const Action& a, int tag) {
  runs_.push_back(std::make_unique<Run>(Run{++lastId_, tag, &n, frameNumber(), ActionSpec::copyOf(a)}));
  ofNode_[&n].push_back(runs_.back().get());
  return lastId_;
}

void ActionRunner::step(float dt) {
  for (const Jolt& j : std::exchange(jolts_, {})) takeBack(j);
  stepping_ = true;
  for (size_t i = 0, count = runs_.size(); i < count; ++i) {
    Run& r = *runs_[i];
    if (!r.over && r.frame != frameNumber() && r.node->awake_) advance(r, dt);
  }
  stepping_ = false;
  for (Jolt& j : jolts_) {
    j.place = j.node->pos();
    j.shown = j.place + j.offset;
    j.node->pos(j.shown);
  }
  sweep();
}

void ActionRunner::advance(Run& r, float dt) {
  if (!r.begun) {
    r.begun = true;
    r.spec->begin(*r.node);
    dt = 0;  // the time that its node took to build doesn't count
  }
  if (!r.spec->step(*r.node, dt) || r.over) return;
  r.over = true;
  const auto runs = ofNode_.find(r.node);
  std::erase(runs->second, &r);
  if (runs->second.empty()) ofNode_.erase(runs);
}

void ActionRunner::stop(const Node& n, const std::function<bool(ActionId, int tag)>& which) {
  const auto runs = ofNode_.find(&n);
  if (runs == ofNode_.end()) return;
  std::vector<Run*> stopped;
  for (Run* r : runs->second)
    if (which(r->id, r->tag)) stopped.push_back(r);
  for (Run* r : stopped) std::erase(runs->second, r);
  if (runs->second.empty()) ofNode_.erase(runs);
  for (Run* r : stopped) {
    r->over = true;
    if (r->begun) r->spec->stop(*r->node);
    if (!stepping_) r->spec.reset();  // during a step it may be the one that called this
  }
}

bool ActionRunner::running(const Node& n, ActionId id) const {
  const auto runs = ofNode_.find(&n);
  return runs != ofNode_.end() && std::ranges::find(runs->second, id, &Run::id) != runs->second.end();
}

void ActionRunner::jolt(Node& n, Vec2 offset) {
  const auto j = std::ranges::find(jolts_, &n, &Jolt::node);
  if (j == jolts_.end())
    jolts_.push_back({&n, offset});
  else
    j->offset += offset;
}

void ActionRunner::calm(const Node& n) {
  const auto j = std::ranges::find(jolts_, &n, &Jolt::node);
  if (j == jolts_.end()) return;
  if (!stepping_) takeBack(*j);
  jolts_.erase(j);
}

void ActionRunner::takeBack(const Jolt& j) {
  const Vec2 now = j.node->pos();
  j.node->pos(now == j.shown ? j.place : now - j.offset);
}

void ActionRunner::sweep() {
  std::vector<std::unique_ptr<Run>> ended;  // freed last: what they hold may start or stop others
  for (auto& r : runs_)
    if (r->over) ended.push_back(std::move(r));
  std::erase(runs_, nullptr);
}

ActionId Node::run(Action a, int tag) { return ActionRunner::get().run(*this, a, tag); }

bool Node::busy() const { return ActionRunner::get().busy(*this); }

bool Node::running(ActionId id) const { return ActionRunner::get().running(*this, id); }

void Node::stop(ActionId id) {
  ActionRunner::get().stop(*this, [id](ActionId other, int) { return other == id; });
}

void Node::stopTag(int tag) {
  ActionRunner::get().stop(*this, [tag](ActionId, int other) { return tag != 0 && other == tag; });
}

void Node::stopActions() {
  ActionRunner::get().stop(*this, [](ActionId, int) { return true; });
}

}  // namespace engine
