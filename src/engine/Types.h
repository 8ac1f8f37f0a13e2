// Points, rectangles and colours.
#pragma once

#include <cmath>
#include <cstdint>

namespace engine {

struct Vec2 {
  float x = 0, y = 0;
  float length() const { return std::hypot(x, y); }
  Vec2& operator+=(Vec2 o) { return *this = {x + o.x, y + o.y}; }
  Vec2& operator-=(Vec2 o) { return *this = {x - o.x, y - o.y}; }
  Vec2& operator*=(float k) { return *this = {x * k, y * k}; }
  friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend Vec2 operator-(Vec2 a) { return {-a.x, -a.y}; }
  friend Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
  friend Vec2 operator*(float k, Vec2 a) { return {a.x * k, a.y * k}; }
  friend Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
  friend Vec2 operator/(Vec2 a, float k) { return {a.x / k, a.y / k}; }
  friend bool operator==(Vec2 a, Vec2 b) = default;
};

struct Rect {
  float x = 0, y = 0, w = 0, h = 0;
  float right() const { return x + w; }
  float top() const { return y + h; }
  Vec2 center() const { return {x + w / 2, y + h / 2}; }
  bool contains(Vec2 p) const { return p.x >= x && p.x <= right() && p.y >= y && p.y <= top(); }
  friend bool operator==(const Rect& a, const Rect& b) = default;
};

struct Color {
  uint8_t r = 255, g = 255, b = 255, a = 255;
  friend bool operator==(Color a, Color b) = default;
};

enum class Blend : uint8_t { Normal, Add, Copy };

namespace corner {  // for anchors; own = as the node has it
inline constexpr Vec2 own{-1, -1};
inline constexpr Vec2 topLeft{0, 1};
inline constexpr Vec2 top{.5f, 1};
inline constexpr Vec2 topRight{1, 1};
inline constexpr Vec2 left{0, .5f};
inline constexpr Vec2 center{.5f, .5f};
inline constexpr Vec2 right{1, .5f};
inline constexpr Vec2 bottomLeft{0, 0};
inline constexpr Vec2 bottom{.5f, 0};
inline constexpr Vec2 bottomRight{1, 0};
}  // namespace corner

inline constexpr float degreesPerRadian = 57.29577951f;

// Angles count clockwise in degrees, like `Node::turn`: 0 points right, 90 down.
inline float heading(Vec2 v) { return -std::atan2(v.y, v.x) * degreesPerRadian; }
inline Vec2 toward(float deg) { return {std::cos(deg / degreesPerRadian), -std::sin(deg / degreesPerRadian)}; }

}  // namespace engine
