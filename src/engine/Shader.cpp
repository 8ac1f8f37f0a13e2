#include "engine/draw/GlShader.h"

#include <GLES2/gl2.h>

#include <cmath>
#include <utility>

#include "Clock.h"
#include "Files.h"
#include "engine/files/Missing.h"

namespace engine {
namespace {

const char* const vertexHead = R"(
precision highp float;
attribute vec3 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform vec4 u_screen;
uniform float u_time;
uniform vec4 u_region;
vec4 onScreen(vec3 p) { return vec4((p.xy * u_screen.xy + u_screen.zw) * p.z, 0.0, p.z); }
#line 1
)";

// Names in the shaders; each one's index is its location.
const char* const attributes[] = {"a_position", "a_color", "a_texCoord"};

const char* const plainVertex = R"(
varying vec4 v_color;
varying vec2 v_texCoord;
void main() {
  gl_Position = onScreen(a_position);
  v_color = a_color;
  v_texCoord = a_texCoord;
}
)";

// A software renderer has a quick way for shaders as simple as these three, but not with a sampler of the usual low precision.
const char* const plainFragment = R"(
precision highp float;
varying vec4 v_color;
varying vec2 v_texCoord;
uniform highp sampler2D u_texture;
void main() { gl_FragColor = texture2D(u_texture, v_texCoord) * v_color; }
)";

const char* const untintedFragment = R"(
precision highp float;
varying vec2 v_texCoord;
uniform highp sampler2D u_texture;
void main() { gl_FragColor = texture2D(u_texture, v_texCoord); }
)";

const char* const colorFragment = R"(
precision highp float;
varying vec4 v_color;
void main() { gl_FragColor = v_color; }
)";

const char* const maskFragment = R"(
precision highp float;
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform float u_above;
void main() {
  if (texture2D(u_texture, v_texCoord).a <= u_above) discard;
  gl_FragColor = v_color;
}
)";

// The software renderer's quick way mixes up the colours of some other simple shaders. The clamp changes no pixel, but avoids that way.
std::string keptGeneral(const std::string& fragment) {
  if (fragment.empty()) return {};
  return "#define main ownMain\n#line 1\n" + fragment + R"(
#undef main
void main() {
  ownMain();
  gl_FragColor = clamp(gl_FragColor, 0.0, 1.0);
}
)";
}

int floatsIn(GLenum type) {
  switch (type) {
    case GL_FLOAT:
      return 1;
    case GL_FLOAT_VEC2:
      return 2;
    case GL_FLOAT_VEC3:
      return 3;
    case GL_FLOAT_VEC4:
      return 4;
    default:
      return 0;
  }
}

void set(int place, int size, const float* v) {
  switch (size) {
    case 1:
      return glUniform1fv(place, 1, v);
    case 2:
      return glUniform2fv(place, 1, v);
    case 3:
      return glUniform3fv(place, 1, v);
    default:
      return glUniform4fv(place, 1, v);
  }
}

}  // namespace

ShaderRef loadShader(std::string_view fileBase, std::string_view name) {
  static auto& known = *new std::map<std::string, ShaderRef, std::less<>>;
  auto at = known.find(name);
  if (at == known.end()) {
    std::string base = "shaders/" + std::string(fileBase);
    at = known.emplace(name, std::make_shared<Shader>(base, readFile(base + "-vs.h"), keptGeneral(readFile(base + "-ps.h")))).first;
  }
  return at->second;
}

Shader::Shader(std::string name, std::string vertex, std::string fragment)
    : name_(std::move(name)), vertex_(std::move(vertex)), fragment_(std::move(fragment)) {}

Shader& Shader::plain() {
  static Shader& shader = *new Shader("plain", plainVertex, plainFragment);
  return shader;
}

Shader& Shader::untinted() {
  static Shader& shader = *new Shader("untinted", plainVertex, untintedFragment);
  return shader;
}

Shader& Shader::color() {
  static Shader& shader = *new Shader("color", plainVertex, colorFragment);
  return shader;
}

Shader& Shader::mask() {
  static Shader& shader = *new Shader("mask", plainVertex, maskFragment);
  return shader;
}

bool Shader::use(const DrawValues& draw, const ShaderValues& own) {
  if (!std::exchange(built_, true)) build();
  if (!program_) return false;
  glUseProgram(program_);
  // A program is shared: what this sprite leaves unset must not keep the value of another one.
  for (const auto& u : uniforms_) {
    std::array<float, 4> value{};
    if (auto at = own.find(u.name); at != own.end())
      value = at->second;
    else if (u.name == "u_screen")
      value = draw.screen;
    else if (u.name == "u_region")
      value = draw.region;
    else if (u.name == "u_time")
      value[0] = float(std::fmod(seconds(), 3600));  // a float that counted for days would jerk
    set(u.place, u.size, value.data());
  }
  return true;
}

void Shader::build() {
  if (vertex_.empty() || fragment_.empty()) return reportMissing("shader", name_);
  program_ = glCreateProgram();
  std::string trouble = attach(GL_VERTEX_SHADER, vertexHead + vertex_) + attach(GL_FRAGMENT_SHADER, fragment_);
  for (unsigned i = 0; i < std::size(attributes); ++i) glBindAttribLocation(program_, i, attributes[i]);
  glLinkProgram(program_);
  int linked = 0;
  glGetProgramiv(program_, GL_LINK_STATUS, &linked);
  if (linked) return listUniforms();
  char log[1024] = "";
  glGetProgramInfoLog(program_, sizeof log, nullptr, log);
  reportMissing("shader", name_, trouble.empty() ? log : trouble);
  glDeleteProgram(std::exchange(program_, 0));
}

std::string Shader::attach(unsigned kind, const std::string& source) {
  const unsigned shader = glCreateShader(kind);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  int good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  char log[1024] = "";
  if (!good) glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  glAttachShader(program_, shader);
  glDeleteShader(shader);  // takes effect when the program is deleted
  return log;
}

void Shader::listUniforms() {
  int count = 0;
  glGetProgramiv(program_, GL_ACTIVE_UNIFORMS, &count);
  for (int i = 0; i < count; ++i) {
    char name[128];
    int length = 0;
    GLenum type = 0;
    glGetActiveUniform(program_, unsigned(i), sizeof name, nullptr, &length, &type, name);
    if (int size = floatsIn(type)) uniforms_.push_back({glGetUniformLocation(program_, name), size, name});
  }
}

}  // namespace engine
