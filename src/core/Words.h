// What every screen uses: the engine's everyday names, lengths, and helpers for texts.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "engine/App.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/Node.h"
#include "engine/Sprite.h"

using engine::Action, engine::Alive, engine::Art, engine::Box, engine::Clip, engine::Color, engine::Label, engine::Node, engine::Place,
    engine::Rect, engine::Ref, engine::Sprite, engine::TextStyle, engine::Touch, engine::Vec2;

using Fn = std::function<void()>;

// Lengths: .2_h is a fifth of the frame height, 20_u are 20 of its 320 units, .2_w is a fifth of the width; all in pixels.
inline float operator""_h(long double k) { return float(k) * engine::frame().y; }
inline float operator""_h(unsigned long long k) { return float(k) * engine::frame().y; }
inline float operator""_w(long double k) { return float(k) * engine::frame().x; }
inline float operator""_w(unsigned long long k) { return float(k) * engine::frame().x; }
inline float operator""_u(long double k) { return float(k) / 320 * engine::frame().y; }
inline float operator""_u(unsigned long long k) { return float(k) / 320 * engine::frame().y; }

float getSceneScale();            // what a dialog is scaled by, so that it fits a narrow frame
float getSceneScaleForStadium();  // the same for the stadium, which may be zoomed
float getSceneOffset();           // how far that lowers the stadium

class Delegate* delegate();  // Delegate.h

// One argument of a text, in its own type whatever the placeholder says.
using TextArg = std::variant<long long, unsigned long long, double, std::string_view>;
std::string formatted(std::string_view format, const std::vector<TextArg>& args);
template <class A>
TextArg textArg(const A& a) {
  if constexpr (std::is_convertible_v<const A&, std::string_view>)
    return std::string_view(a);
  else if constexpr (std::is_floating_point_v<A>)
    return double(a);
  else if constexpr (std::is_unsigned_v<A>)
    return static_cast<unsigned long long>(a);
  else
    return static_cast<long long>(a);
}

// printf's placeholders with width and precision; each takes the next argument. A missing argument prints
// nothing, and "% s" is text: so no translation can crash the game.
template <class... A>
std::string sformat(std::string_view format, const A&... args) {
  return formatted(format, {textArg(args)...});
}

std::string tr(std::string_view english);
template <class... A>
std::string tr(std::string_view english, const A&... args) {  // translated, then filled
  return formatted(tr(english), {textArg(args)...});
}

std::string intFormat(int n);          // 1.234.567
std::string to_string(int n);          // plain digits
std::string to_string(double x);       // at most 6 significant digits
std::string doubleToString(double x);  // the digits of a whole number

// The modes of `secondsToString` and `countdown`.
namespace timeIn {
enum {
  shortUnits,  // "1d 2h", or "26:03:04" with `clock`
  twoUnits,    // "1 day 2 hr"
  threeUnits,  // "26 hr 3 min 4 sec"
  oneUnit,     // "1 day", or "Now"
};
}
std::string secondsToString(int mode, int seconds, bool clock = false);

std::string trimmed(std::string_view text);
std::string cut(std::string_view text, size_t bytes);        // at most so many bytes, in whole characters
std::vector<std::string> characters(std::string_view text);  // one a character
std::string toLower(std::string text);                       // ASCII letters only
std::string toUpper(std::string text);
std::string stringReplace(std::string subject, std::string_view search, std::string_view replacement);
std::string filteredStringReplace(std::string subject, std::string_view search, std::string_view replacement);  // in any letter case
std::string convertUnicode(std::string text);                                                                   // plain ASCII
void stripUnicode(std::string& text);
void removeNonIntegers(std::string& text);

int getLocalHour();
int getSkyHour(std::string_view sky);
Color pingColor(int ms, Color base);
float distance(Vec2 a, Vec2 b);
float fdistance(Vec2 a, Vec2 b);  // squared
void setCascadeOpacity(Node* node, int opacity);
void setCascadeOpacityWithAction(Node* node, int opacity, float seconds);  // a node tagged -2 stays out, with all below
