#include "Particles.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstdio>
#include <map>
#include <random>
#include <variant>
#include <vector>

#include "Files.h"
#include "engine/draw/Colors.h"
#include "engine/draw/Renderer.h"
#include "engine/files/Missing.h"

namespace engine {

namespace {

// ---- Files

using Field = std::variant<int Emitter::*, float Emitter::*, bool Emitter::*, Color Emitter::*, TextureRef Emitter::*>;

const std::map<std::string_view, Field> fields{
    {"count", &Emitter::count},
    {"duration", &Emitter::duration},
    {"life", &Emitter::life},
    {"lifeVar", &Emitter::lifeVar},
    {"angle", &Emitter::angle},
    {"angleVar", &Emitter::angleVar},
    {"speed", &Emitter::speed},
    {"speedVar", &Emitter::speedVar},
    {"gravityX", &Emitter::gravityX},
    {"gravityY", &Emitter::gravityY},
    {"startSize", &Emitter::startSize},
    {"startSizeVar", &Emitter::startSizeVar},
    {"endSize", &Emitter::endSize},
    {"endSizeVar", &Emitter::endSizeVar},
    {"spin", &Emitter::spin},
    {"spinVar", &Emitter::spinVar},
    {"startColor", &Emitter::startColor},
    {"startColorVar", &Emitter::startColorVar},
    {"endColor", &Emitter::endColor},
    {"endColorVar", &Emitter::endColorVar},
    {"sourceVarX", &Emitter::sourceVarX},
    {"sourceVarY", &Emitter::sourceVarY},
    {"additive", &Emitter::additive},
    {"picture", &Emitter::picture},
};

template <class T>
void read(std::string_view text, T& number) {
  std::from_chars(text.data(), text.data() + text.size(), number);
}
void read(std::string_view text, Color& c) {
  uint32_t v = 0;
  if (text.starts_with('#')) std::from_chars(text.data() + 1, text.data() + text.size(), v, 16);
  if (text.size() < 9) v = v << 8 | 255;
  c = {uint8_t(v >> 24), uint8_t(v >> 16), uint8_t(v >> 8), uint8_t(v)};
}
void read(std::string_view text, bool& flag) { flag = text.starts_with("true"); }
void read(std::string_view text, TextureRef& picture) { picture = texture(text); }

// Takes the text from the front up to the mark, and the mark with it.
std::string_view takeUntil(std::string_view& text, std::string_view mark) {
  const auto end = std::min(text.find(mark), text.size());
  const auto taken = text.substr(0, end);
  text.remove_prefix(std::min(end + mark.size(), text.size()));
  return taken;
}

Emitter readEmitter(std::string_view file) {
  Emitter e;
  const std::string bytes = readFile(file);
  if (bytes.empty()) reportMissing("particles", file);
  std::string_view rest = bytes;
  for (takeUntil(rest, "<key>"); !rest.empty(); takeUntil(rest, "<key>")) {
    const auto key = takeUntil(rest, "</key>");
    takeUntil(rest, "<");
    const auto tag = takeUntil(rest, ">");
    const auto value = tag.ends_with('/') ? tag : rest.substr(0, rest.find('<'));
    if (const auto field = fields.find(key); field != fields.end())
      std::visit([&](auto member) { read(value, e.*member); }, field->second);
    else
      std::fprintf(stderr, "%.*s: nothing is called %.*s\n", int(file.size()), file.data(), int(key.size()), key.data());
  }
  return e;
}

// ---- Flight

// Has its own random numbers, so that particles don't change those of the game.
float stray(float range) {
  static std::minstd_rand source;
  return range * (float(source()) / float(source.max()) * 2 - 1);
}

using Shade = std::array<float, 4>;
Shade strayed(Color c, Color range) {
  const auto one = [](uint8_t middle, uint8_t range) { return std::clamp(float(middle) + stray(range), 0.f, 255.f); };
  return {one(c.r, range.r), one(c.g, range.g), one(c.b, range.b), one(c.a, range.a)};
}

struct Particle {
  Vec2 at, speed;
  float life, age = 0;
  float startSize, endSize, turn = 0, spin;
  Shade startColor, endColor;
  Vec2 origin;  // where the node was on the screen
};

}  // namespace

struct ParticleCloud {
  Emitter emitter;
  std::vector<Particle> particles{};
  Vec2 source{};
  float emitted = 0;  // seconds
  float due = 0;      // particles still to emit, and a fraction of one
  bool emitting = false, begun = false, stayPut = false, manual = false, removeWhenDone = false;

  void emit(Vec2 origin, float ahead) {
    if (particles.size() >= 10000) return;  // their corners are counted in 16 bits
    const Emitter& e = emitter;
    particles.push_back({.at = source + Vec2{stray(e.sourceVarX), stray(e.sourceVarY)},
                         .speed = toward(e.angle + stray(e.angleVar)) * (e.speed + stray(e.speedVar)),
                         .life = std::max(e.life + stray(e.lifeVar), .001f),
                         .startSize = e.startSize + stray(e.startSizeVar),
                         .endSize = e.endSize + stray(e.endSizeVar),
                         .spin = e.spin + stray(e.spinVar),
                         .startColor = strayed(e.startColor, e.startColorVar),
                         .endColor = strayed(e.endColor, e.endColorVar),
                         .origin = origin});
    fly(particles.back(), ahead);
  }

  void fly(Particle& p, float dt) const {
    p.age += dt;
    p.speed += Vec2{emitter.gravityX, emitter.gravityY} * dt;
    p.at += p.speed * dt;
    p.turn += p.spin * dt;
  }

  void emitFor(float dt, Vec2 origin) {
    const bool burst = emitter.duration == 0, ends = emitter.duration >= 0 && emitted + dt >= emitter.duration;
    const float rate = float(emitter.count) / std::max(emitter.life, .001f);
    due = burst ? float(emitter.count) : due + rate * (ends ? emitter.duration - emitted : dt);
    emitted += dt;
    emitting = !ends;
    for (; due >= 1; --due) emit(origin, burst ? 0 : (due - 1) / rate);
  }

  void step(float dt, Vec2 origin) {
    for (Particle& p : particles) fly(p, dt);
    std::erase_if(particles, [](const Particle& p) { return p.age >= p.life; });
    if (emitting) emitFor(dt, origin);
  }

  bool done() const { return begun && !emitting && particles.empty(); }
};

Particles::Particles(std::string_view file) : cloud_(new ParticleCloud{readEmitter(file)}) { updates(true); }

Particles::~Particles() = default;

Emitter& Particles::emitter() { return cloud_->emitter; }

void Particles::start() {
  cloud_->emitting = cloud_->begun = true;
  cloud_->emitted = cloud_->due = 0;
}

void Particles::stop() { cloud_->emitting = false; }

void Particles::restart() {
  cloud_->particles.clear();
  start();
}

bool Particles::active() const { return cloud_->emitting; }
void Particles::removeWhenDone() { cloud_->removeWhenDone = true; }
void Particles::source(Vec2 own) { cloud_->source = own; }
void Particles::stayPut(bool on) { cloud_->stayPut = on; }
void Particles::manual(bool on) { cloud_->manual = on; }

void Particles::advance(float dt) {
  cloud_->step(dt, world().flat({}));
  if (cloud_->removeWhenDone && cloud_->done()) remove();
}

void Particles::update(float dt) {
  if (!cloud_->manual) advance(std::min(dt, .1f));  // a burst is to be seen even if its page took long to build
}

void Particles::draw(Renderer& r) {
  static std::vector<Vertex> corners;
  static std::vector<uint16_t> index;
  corners.clear();
  index.clear();
  Transform to = world();
  for (const Particle& p : cloud_->particles) {
    if (cloud_->stayPut) {
      to.m[0][3] = p.origin.x;
      to.m[1][3] = p.origin.y;
    }
    const float t = std::min(p.age / p.life, 1.f), half = (p.startSize + (p.endSize - p.startSize) * t) / 2;
    const auto now = [&](int part) { return uint8_t(p.startColor[part] + (p.endColor[part] - p.startColor[part]) * t); };
    const Color c = faded(tinted({now(0), now(1), now(2), now(3)}, tint()), opacity());
    const Vec2 right = toward(p.turn) * half, up{-right.y, right.x};
    for (int corner : {0, 1, 2, 2, 1, 3}) index.push_back(uint16_t(corners.size() + corner));
    corners.push_back(project(to, p.at - right + up, {0, 0}, c));
    corners.push_back(project(to, p.at + right + up, {1, 0}, c));
    corners.push_back(project(to, p.at - right - up, {0, 1}, c));
    corners.push_back(project(to, p.at + right - up, {1, 1}, c));
  }
  const Emitter& e = cloud_->emitter;
  if (!corners.empty()) r.triangles(corners, index, {.texture = e.picture.get(), .blend = e.additive ? Blend::Add : Blend::Normal});
}

}  // namespace engine
