#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "Device.h"

namespace platform {

using Value = std::variant<std::monostate, int, float, std::string>;
struct Call {
  std::string name, signature;
  std::vector<Value> args;
};

// The phone's activity, as the game sees it: methods that it answers, events that it raises.
class Activity {
 public:
  // The signature follows from the types. An unknown method gives R{}.
  template <class R = void, class... A>
  R call(std::string_view method, const A&... args) {
    Value value = ask({std::string(method), "(" + (std::string() + ... + letter<A>()) + ")" + letter<R>(), {wrap(args)...}});
    if constexpr (!std::is_void_v<R>) return unwrap<R>(value);
  }
  template <class... A>
  void raise(std::string_view event, const A&... args) {  // any thread
    deliver({std::string(event), "(" + (std::string() + ... + letter<A>()) + ")V", {wrap(args)...}});
  }
  void answer(std::string method, std::function<Value(const Call&)> fn);  // desktop and tests
  void on(std::string event, std::function<void(const Call&)> fn);        // `fn` runs on the main thread, in order, for earlier events, too
  bool recording = false;                                                 // for tests
  std::vector<Call> calls;                                                // those made while `recording`

 private:
  template <class T>
  static constexpr bool isText = std::is_convertible_v<T, std::string_view>;
  template <class T>
  static std::string letter() {
    if constexpr (std::is_void_v<T>)
      return "V";
    else if constexpr (isText<T>)
      return "Ljava/lang/String;";
    else if constexpr (std::is_same_v<T, bool>)
      return "Z";
    else if constexpr (std::is_floating_point_v<T>)
      return "F";
    else
      return "I";
  }
  template <class T>
  static Value wrap(const T& v) {
    if constexpr (isText<T>)
      return std::string(std::string_view(v));
    else if constexpr (std::is_floating_point_v<T>)
      return float(v);
    else
      return int(v);
  }
  template <class R>
  static R unwrap(const Value& v) {
    if constexpr (isText<R>) {
      auto* text = std::get_if<std::string>(&v);
      return text ? R(*text) : R{};
    } else {
      if (auto* i = std::get_if<int>(&v)) return R(*i);
      if (auto* f = std::get_if<float>(&v)) return R(*f);
      return R{};
    }
  }
  Value ask(Call call);
  void deliver(Call event);
  void handOver();
  std::map<std::string, std::function<Value(const Call&)>, std::less<>> answers_;
  std::map<std::string, std::function<void(const Call&)>, std::less<>> handlers_;
  std::vector<Call> waiting_;
};
Activity& activity();
void answerAsDesktop();  // requests that need a phone end as if the player had cancelled them

}  // namespace platform
