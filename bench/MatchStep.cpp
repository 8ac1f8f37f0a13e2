// A step of the match beside one of a general physics library, with the same two players who never rest.
#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

#include <random>

#include "match/Advance.h"

namespace {

std::vector<match::InputEvent> restless(unsigned seed) {
  std::mt19937 random(seed);
  std::vector<match::InputEvent> inputs;
  for (int64_t time = 7'000'000; time < 100'000'000; time += 50'000 + random() % 150'000) {
    const uint8_t actions[] = {0, match::button::jump, match::button::highKick, match::button::lowKick};
    inputs.push_back({time, uint8_t(random() % 3), actions[random() % 4]});
  }
  return inputs;
}

void step(benchmark::State& run, bool precise) {
  const std::vector<match::InputEvent> left = restless(1), right = restless(2);
  const match::Inputs inputs{{&left, &right}};
  match::Rules rules;
  rules.precise = precise;
  const int64_t length = match::stepUs(rules);
  match::State start = match::initialState(rules);
  match::advance(start, rules, {}, 7'100'000, nullptr);
  match::State state = start;
  std::vector<match::Event> events;
  events.reserve(100);
  for (auto _ : run) {
    if (state.phase == match::Phase::Over) state = start;
    if (events.size() > 50) events.clear();
    match::advance(state, rules, inputs, state.time + length, &events);
  }
  run.SetItemsProcessed(run.iterations());
}

void MatchStep(benchmark::State& run) { step(run, false); }
void MatchStepPrecise(benchmark::State& run) { step(run, true); }

class PhysicsScene {
 public:
  PhysicsScene() {
    b2BodyDef ground;
    b2Body* edges = world_.CreateBody(&ground);
    const b2Vec2 lines[6][2] = {{{-8, 0}, {8, 0}}, {{-8, 7}, {8, 7}},  {{-8, 0}, {-8, 7}},
                                {{8, 0}, {8, 7}},  {{-8, 3}, {-7, 3}}, {{7, 3}, {8, 3}}};
    for (const auto& [from, to] : lines) {
      b2EdgeShape edge;
      edge.SetTwoSided(from, to);
      edges->CreateFixture(&edge, 0);
    }
    bodies_[0] = round(-5, 1, 1);
    bodies_[1] = round(5, 1, 1);
    round(0, 0.33f, 0.2f);
  }
  void step() {
    time_ += 16'667;
    if (time_ > 97'000'000) time_ = 7'000'000, next_[0] = next_[1] = 0;
    for (int p : {0, 1}) {
      for (; next_[p] < inputs_[p].size() && inputs_[p][next_[p]].time < time_; ++next_[p]) press(bodies_[p], inputs_[p][next_[p]]);
    }
    world_.Step(1 / 60.0f, 8, 3);
  }

 private:
  void press(b2Body* player, const match::InputEvent& input) {
    const float walk = input.buttons == match::button::left ? -5 : input.buttons == match::button::right ? 5 : 0;
    const bool jumps = input.actions == match::button::jump && player->GetPosition().y < 1.1f;
    player->SetLinearVelocity({walk, jumps ? 7 : player->GetLinearVelocity().y});
  }
  b2Body* round(float x, float radius, float density) {
    b2BodyDef def;
    def.type = b2_dynamicBody;
    def.position = {x, 2};
    def.allowSleep = false;
    def.fixedRotation = true;
    b2CircleShape shape;
    shape.m_radius = radius;
    b2FixtureDef fixture;
    fixture.shape = &shape;
    fixture.density = density;
    fixture.restitution = 0.75f;
    b2Body* body = world_.CreateBody(&def);
    body->CreateFixture(&fixture);
    return body;
  }
  b2World world_{{0, -10}};
  b2Body* bodies_[2];
  const std::vector<match::InputEvent> inputs_[2] = {restless(1), restless(2)};
  size_t next_[2] = {};
  int64_t time_ = 7'000'000;
};

void PhysicsLibraryStep(benchmark::State& run) {
  PhysicsScene scene;
  for (auto _ : run) scene.step();
  run.SetItemsProcessed(run.iterations());
}

// What a client does when a snapshot arrives.
void Replay250Ms(benchmark::State& run) {
  const std::vector<match::InputEvent> left = restless(1), right = restless(2);
  const match::Inputs inputs{{&left, &right}};
  const match::Rules rules;
  match::State start = match::initialState(rules);
  match::advance(start, rules, inputs, 20'000'000, nullptr);
  std::vector<match::State> timeline;
  std::vector<match::Event> events;
  for (auto _ : run) {
    timeline.assign(1, start);
    events.clear();
    while (timeline.back().time < start.time + 250'000) {
      match::State next = timeline.back();
      match::advance(next, rules, inputs, next.time + match::stepUs(rules), &events);
      timeline.push_back(next);
    }
    benchmark::DoNotOptimize(timeline.data());
  }
}

BENCHMARK(MatchStep);
BENCHMARK(MatchStepPrecise);
BENCHMARK(PhysicsLibraryStep);
BENCHMARK(Replay250Ms);

}  // namespace
