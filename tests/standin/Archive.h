#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/Json.h"

namespace standin {

// Writes state as JSON and reads it back, through one list of fields: `archive("name", field)`. It takes numbers, enumerations,
// texts, a `Body`, records with a `keep(Archive&)` of their own, and vectors, sets and maps of all these.
class Archive {
 public:
  Archive() = default;
  explicit Archive(Json from) : from_(std::move(from)), reading_(true) {}

  template <class T>
  void operator()(std::string_view name, T& field) {
    if (!reading_)
      written_.add(name, write(field));
    else if (from_.has(name))
      read(from_.object(name), field);
  }
  const Body& written() const { return written_; }

 private:
  template <class T>
  static Body write(const T& value) {
    if constexpr (requires(T record, Archive archive) { record.keep(archive); }) {
      Archive inner;
      const_cast<T&>(value).keep(inner);
      return inner.written_;
    } else if constexpr (std::is_scalar_v<T> || std::is_same_v<T, std::string> || std::is_same_v<T, Body>) {
      return Body::literal(Body::Value(value).json);
    } else if constexpr (requires { value.second; }) {
      return {{"key", write(value.first)}, {"value", write(value.second)}};
    } else {
      std::vector<Body> items;
      for (const auto& item : value) items.push_back(write(item));
      return Body::literal(Body::Value(items).json);
    }
  }

  template <class T>
  static T readNew(const Json& json) {
    T value{};
    read(json, value);
    return value;
  }

  template <class T>
  static void read(const Json& json, T& value) {
    if constexpr (requires(Archive archive) { value.keep(archive); }) {
      Archive inner(json);
      value.keep(inner);
    } else if constexpr (std::is_same_v<T, bool>) {
      value = json.flag("");
    } else if constexpr (std::is_floating_point_v<T>) {
      value = T(json.real(""));
    } else if constexpr (std::is_scalar_v<T>) {
      value = T(json.id(""));
    } else if constexpr (std::is_same_v<T, std::string>) {
      value = json.text("");
    } else if constexpr (std::is_same_v<T, Body>) {
      value = Body::literal(json.dump());
    } else {
      value.clear();
      for (const Json& item : json.array("")) {
        if constexpr (requires { typename T::mapped_type; })
          read(item.object("value"), value[readNew<typename T::key_type>(item.object("key"))]);
        else
          value.insert(value.end(), readNew<typename T::value_type>(item));
      }
    }
  }

  Json from_;
  Body written_;
  bool reading_ = false;
};

}  // namespace standin
