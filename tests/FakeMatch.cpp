#include "FakeMatch.h"

#include "engine/Clock.h"
#include "match/Wire.h"

namespace {

int64_t clockUs() { return int64_t(engine::seconds() * 1e6); }

Body simulation(const match::Rules& r) {
  std::vector<Body> skills;
  for (const match::Skills& s : r.skills) skills.push_back({{"scale", s.scale}, {"kick", s.kick}, {"move", s.move}, {"jump", s.jump}});
  return {{"length", r.length},
          {"goalArea", r.goalArea},
          {"continuousPowershot", r.continuousPowershot},
          {"bomb", r.bomb},
          {"goldenGoal", r.goldenGoal},
          {"bombMin", r.bombMin},
          {"bombMax", r.bombMax},
          {"extraWidth", r.extraWidth},
          {"extraHeight", r.extraHeight},
          {"seed", r.seed},
          {"precise", r.precise},
          {"ballGravity", r.ballGravity},
          {"ballSpeed", r.ballSpeed},
          {"ballBounce", r.ballBounce},
          {"ballSize", r.ballSize},
          {"goalLimit", r.goalLimit},
          {"timed", r.timed},
          {"powers", int(r.powers)},
          {"powerSeconds", r.powerSeconds},
          {"timeWasting", r.timeWasting},
          {"hits", r.hits},
          {"skills", skills}};
}

}  // namespace

match::MatchHost& FakeMatch::prepare(const match::Rules& rules) {
  rules_ = rules;
  running_ = false;
  match::MatchHost::Listener listener;
  listener.send = [this](int player, int datagram, std::string_view bytes) {
    if (player == 0) player_.datagram(datagram, bytes);
  };
  listener.event = [this](const match::Event& event) { happened(event); };
  host_ = std::make_unique<match::MatchHost>(rules, match::HostSettings{.tickrate = 60, .cmdrate = 60}, std::move(listener));
  return *host_;
}

void FakeMatch::joined(Line line) {
  player_ = std::move(line);
  powers_.clear();
  player_.pushBytes(5515, "");
}

void FakeMatch::picked(const Json& choice) {
  for (const Json& power : choice.array("items")) powers_.push_back(power.text(""));
}

void FakeMatch::ready() {
  if (!player_.push) return;
  if (!host_ || host_->state.phase == match::Phase::Over) prepare({});
  player_.pushBytes(5504, "");
  player_.push(5508, Body{{"sim", simulation(rules_)},
                          {"tickrate", 60},
                          {"cmdrate", 60},
                          {"opponentbehind", 0},
                          {"p1supporters", 10},
                          {"p2supporters", 10},
                          {"p1_stadiumFlag", true},
                          {"p2_stadiumFlag", true},
                          {"goalarea", std::to_string(rules_.goalArea)},
                          {"time", std::to_string(rules_.length)},
                          {"ball", "1"},
                          {"p1items", powers_},
                          {"p2items", std::vector<std::string>()}}
                         .text());
  host_->start(clockUs());
  running_ = true;
}

void FakeMatch::usePower(const Json& use) {
  if (running_) host_->usePowerup(0, match::itemFromName(use.text("item").c_str()), use.id("t"), clockUs());
}

void FakeMatch::received(std::string_view inputPacket) {
  if (running_) host_->receive(0, inputPacket, clockUs());
}

void FakeMatch::step() {
  if (!running_) return;
  std::string idle;
  match::writeInputPacket({}, idle);
  host_->receive(1, idle, clockUs());
  host_->update(clockUs());
}

void FakeMatch::happened(const match::Event& event) {
  if (event.kind != match::EventKind::MatchOver) return;
  const int left = host_->state.players[0].score, right = host_->state.players[1].score;
  player_.push(5506, Body{{"type", "TimeUp"},
                          {"won", left == right  ? 0
                                  : left > right ? 1
                                                 : 2},
                          {"p1Score", left},
                          {"p2Score", right},
                          {"withoutpoint", false}}
                         .text());
}
