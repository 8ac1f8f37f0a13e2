// Clouds of small pictures, described by a file.
#pragma once

#include <memory>
#include <string_view>

#include "Node.h"
#include "Texture.h"

namespace engine {

// The keys of a particle file, which is an XML property list with one dict: numbers as <real>, flags as <true/>,
// colours as <string>#FFC300</string> or, with their alpha, #FFC300FF, the picture as its file name.
// Each `Var` is how far a value strays either way.
struct Emitter {
  int count = 0;                               // visible at the same time: count / life are emitted each second
  float duration = -1, life = 1, lifeVar = 0;  // duration -1: endless, 0: all in one burst
  float angle = 0, angleVar = 0, speed = 0, speedVar = 0, gravityX = 0, gravityY = 0;
  float startSize = 10, startSizeVar = 0, endSize = 10, endSizeVar = 0, spin = 0, spinVar = 0;
  Color startColor{}, startColorVar{0, 0, 0, 0}, endColor{}, endColorVar{0, 0, 0, 0};
  float sourceVarX = 0, sourceVarY = 0;
  bool additive = false;
  TextureRef picture{};
};

class Particles : public Node {
 public:
  explicit Particles(std::string_view file);  // stopped at first
  ~Particles() override;
  Emitter& emitter();
  void start();
  void stop();
  void restart();       // a fresh burst
  bool active() const;  // emitting
  void removeWhenDone();
  void source(Vec2 own);
  void stayPut(bool on);  // particles stay where they were emitted
  void manual(bool on);   // moved by `advance` alone
  void advance(float dt);

 protected:
  void update(float dt) override;
  void draw(Renderer& r) override;

 private:
  std::unique_ptr<struct ParticleCloud> cloud_;
};

}  // namespace engine
