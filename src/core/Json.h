#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// Data from outside. Whatever is missing or of another type gives `other`; a path is "server.ip", "" the value itself.
class Json {
 public:
  Json() = default;
  static Json parse(std::string_view text);                // broken text: nothing is there
  int number(std::string_view path, int other = 0) const;  // a number cut toward zero, or decimal text
  int64_t id(std::string_view path) const;
  double real(std::string_view path, double other = 0) const;
  bool flag(std::string_view path, bool other = false) const;
  std::string text(std::string_view path, std::string other = "") const;
  Json object(std::string_view path) const;
  std::vector<Json> array(std::string_view path) const;
  bool exists() const { return value_; }  // `null` does, too
  bool has(std::string_view path) const { return find(path); }
  bool isObject(std::string_view path = "") const;
  bool isArray(std::string_view path = "") const;
  bool isText(std::string_view path = "") const;
  bool isBool(std::string_view path = "") const;
  bool isInteger(std::string_view path = "") const;  // written as one: no fraction, no text
  std::vector<std::string> keys() const;
  std::string dump() const;  // as text again

 private:
  struct Document;
  Json(std::shared_ptr<const Document> document, const void* value) : document_(std::move(document)), value_(value) {}
  const void* find(std::string_view path) const;
  std::shared_ptr<const Document> document_{};
  const void* value_ = nullptr;
};

// What is sent: {{"userid", id}, {"rules", Body{...}}}. Members keep their order.
class Body {
 public:
  struct Value {  // number, bool, text, Body, or a vector of one kind
    template <class T>
    Value(const T& v) : json(write(v)) {}
    std::string json;
  };
  Body() = default;  // no body at all; `literal("{}")` is an empty object
  Body(std::initializer_list<std::pair<std::string, Value>> members);
  static Body literal(std::string json);  // for stored texts and templates
  Body& add(std::string_view key, const Value& value);
  const std::string& text() const { return json_; }

 private:
  static std::string quoted(std::string_view text);
  static std::string real(double v);
  template <class T>
  static std::string write(const T& v) {
    if constexpr (std::is_same_v<T, Body>)
      return v.json_.empty() ? "{}" : v.json_;
    else if constexpr (std::is_same_v<T, bool>)
      return v ? "true" : "false";
    else if constexpr (std::is_convertible_v<const T&, std::string_view>)
      return quoted(v);
    else if constexpr (std::is_floating_point_v<T>)
      return real(v);
    else if constexpr (std::is_enum_v<T>)
      return std::to_string(static_cast<long long>(v));
    else if constexpr (std::is_arithmetic_v<T>)
      return std::to_string(v);
    else {
      std::string list;
      for (const auto& item : v) list += (list.empty() ? "" : ",") + Value(item).json;
      return "[" + list + "]";
    }
  }
  std::string json_;
};
