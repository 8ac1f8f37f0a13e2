#pragma once

#include <string>
#include <vector>

#include "engine/Shader.h"
#include "engine/Types.h"

namespace engine {

// The values that every draw call passes to its shader.
struct DrawValues {
  std::array<float, 4> screen;  // factors, then offsets, from units to the chip's -1 to 1
  std::array<float, 4> region;  // of the texture: x, y, w, h
};

class Shader {
 public:
  Shader(std::string name, std::string vertex, std::string fragment);  // built at the first use
  bool use(const DrawValues& draw, const ShaderValues& own);           // false: it could not be built
  static Shader& plain();                                              // the texture times the corners' colour
  static Shader& untinted();                                           // the texture alone
  static Shader& color();                                              // the corners' colour alone
  static Shader& mask();                                               // lets through what is more opaque than `u_above`

 private:
  struct Uniform {
    int place, size;
    std::string name;
  };
  void build();
  std::string attach(unsigned kind, const std::string& source);  // what the compiler complains of
  void listUniforms();

  std::string name_, vertex_, fragment_;
  bool built_ = false;
  unsigned program_ = 0;
  std::vector<Uniform> uniforms_{};
};

}  // namespace engine
