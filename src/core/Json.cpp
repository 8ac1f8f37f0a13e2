#include "Json.h"

#include <rapidjson/document.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

using Value = rapidjson::Value;

// Takes no more than its readers can follow: brackets so deep would exhaust the stack, and nothing holds an infinite number.
struct Json::Document : rapidjson::Document {
  static constexpr int deepest = 100;
  int depth = 0;
  bool Double(double d) { return std::isfinite(d) && rapidjson::Document::Double(d); }
  bool StartObject() { return ++depth <= deepest && rapidjson::Document::StartObject(); }
  bool StartArray() { return ++depth <= deepest && rapidjson::Document::StartArray(); }
  bool EndObject(rapidjson::SizeType members) { return --depth, rapidjson::Document::EndObject(members); }
  bool EndArray(rapidjson::SizeType items) { return --depth, rapidjson::Document::EndArray(items); }
};

namespace {

const Value* as(const void* value) { return static_cast<const Value*>(value); }

// The server writes some numbers as text; what follows the digits does not count.
const char* endOf(const Value& text) { return text.GetString() + text.GetStringLength(); }
const char* digitsOf(const Value& text) {
  const char* at = text.GetString();
  while (at != endOf(text) && (*at == ' ' || *at == '\t' || *at == '+')) ++at;
  return at;
}

// A number, or decimal text, as the wider type.
bool readReal(const Value* v, double& out) {
  if (!v) return false;
  if (v->IsNumber()) return out = v->GetDouble(), true;
  if (!v->IsString()) return false;
  return std::from_chars(digitsOf(*v), endOf(*v), out).ec == std::errc() && std::isfinite(out);
}

template <class T>
bool readWhole(const Value* v, T& out) {
  if (!v) return false;
  if (v->IsInt64()) {
    out = T(std::clamp<int64_t>(v->GetInt64(), std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    return true;
  }
  if (v->IsString()) {
    int64_t whole = 0;  // exact where a double would not be
    const auto read = std::from_chars(digitsOf(*v), endOf(*v), whole);
    if (read.ec == std::errc() && (read.ptr == endOf(*v) || *read.ptr != 'e')) {
      out = T(std::clamp<int64_t>(whole, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
      return true;
    }
  }
  double real = 0;
  if (!readReal(v, real)) return false;
  constexpr double top = double(std::numeric_limits<T>::max());  // 2^63 does not fit itself
  out = real >= top ? std::numeric_limits<T>::max() : real <= -top ? std::numeric_limits<T>::min() : T(real);
  return true;
}

}  // namespace

Json Json::parse(std::string_view text) {
  auto document = std::make_shared<Document>();
  bool sound = false;
  auto read = [&](rapidjson::Document&) {
    rapidjson::MemoryStream stream(text.data(), text.size());
    return sound = !rapidjson::Reader().Parse(stream, *document).IsError();
  };
  document->Populate(read);
  if (!sound) return {};
  const void* value = static_cast<const Value*>(document.get());
  return Json(std::move(document), value);
}

const void* Json::find(std::string_view path) const {
  const Value* v = as(value_);
  while (v && !path.empty()) {
    if (!v->IsObject()) return nullptr;
    size_t dot = path.find('.');
    std::string_view key = path.substr(0, dot);
    auto member = v->FindMember(Value(rapidjson::StringRef(key.data(), key.size())));
    if (member == v->MemberEnd()) return nullptr;
    v = &member->value;
    path = dot == std::string_view::npos ? "" : path.substr(dot + 1);
  }
  return v;
}

int Json::number(std::string_view path, int other) const {
  int out = 0;
  return readWhole(as(find(path)), out) ? out : other;
}

int64_t Json::id(std::string_view path) const {
  int64_t out = 0;
  return readWhole(as(find(path)), out) ? out : 0;
}

double Json::real(std::string_view path, double other) const {
  double out = 0;
  return readReal(as(find(path)), out) ? out : other;
}

bool Json::flag(std::string_view path, bool other) const {
  const Value* v = as(find(path));
  return v && v->IsBool() ? v->GetBool() : other;
}

std::string Json::text(std::string_view path, std::string other) const {
  const Value* v = as(find(path));
  return v && v->IsString() ? std::string(v->GetString(), v->GetStringLength()) : other;
}

Json Json::object(std::string_view path) const {
  const void* v = find(path);
  return v ? Json(document_, v) : Json();
}

std::vector<Json> Json::array(std::string_view path) const {
  std::vector<Json> list;
  const Value* v = as(find(path));
  if (v && v->IsArray())
    for (const Value& item : v->GetArray()) list.push_back(Json(document_, &item));
  return list;
}

bool Json::isInteger(std::string_view path) const {
  const Value* v = as(find(path));
  return v && v->IsInt();
}

bool Json::has(std::string_view path) const { return find(path); }

bool Json::isObject() const { return value_ && as(value_)->IsObject(); }

std::vector<std::string> Json::keys() const {
  std::vector<std::string> list;
  if (isObject())
    for (const auto& member : as(value_)->GetObject()) list.emplace_back(member.name.GetString(), member.name.GetStringLength());
  return list;
}

std::string Json::dump() const {
  if (!value_) return "";
  rapidjson::StringBuffer out;
  rapidjson::Writer<rapidjson::StringBuffer> writer(out);
  as(value_)->Accept(writer);
  return {out.GetString(), out.GetSize()};
}

Body::Body(std::initializer_list<std::pair<std::string, Value>> members) {
  for (const auto& [key, value] : members) add(key, value);
}

Body Body::literal(std::string json) {
  Body body;
  body.json_ = std::move(json);
  return body;
}

Body& Body::add(std::string_view key, const Value& value) {
  if (json_.empty() || json_ == "{}")
    json_ = "{";
  else
    json_.back() = ',';
  json_ += quoted(key) + ":" + value.json + "}";
  return *this;
}

std::string Body::quoted(std::string_view text) {
  rapidjson::StringBuffer out;
  rapidjson::Writer<rapidjson::StringBuffer> writer(out);
  writer.String(text.data(), rapidjson::SizeType(text.size()));
  return {out.GetString(), out.GetSize()};
}

std::string Body::real(double v) {
  if (!std::isfinite(v)) return "0.0";
  char digits[32];
  auto [end, error] = std::to_chars(digits, digits + sizeof digits, v);
  std::string text(digits, end);
  return text.find_first_of(".e") == std::string::npos ? text + ".0" : text;
}
