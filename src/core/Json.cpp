#include "Json.h"

#include <rapidjson/document.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <charconv>
#include <climits>
#include <cmath>
#include <optional>

using Value = rapidjson::Value;

// Refuses brackets nested so deep that they would exhaust the stack, and infinite numbers.
struct Json::Document : rapidjson::Document {
  static constexpr int deepest = 100;
  int depth = 0;
  bool Double(double d) { return std::isfinite(d) && rapidjson::Document::Double(d); }
  bool StartObject() { return ++depth <= deepest && rapidjson::Document::StartObject(); }
  bool StartArray() { return ++depth <= deepest && rapidjson::Document::StartArray(); }
  bool EndObject(rapidjson::SizeType members) {
    --depth;
    return rapidjson::Document::EndObject(members);
  }
  bool EndArray(rapidjson::SizeType items) {
    --depth;
    return rapidjson::Document::EndArray(items);
  }
};

namespace {

const Value* as(const void* value) { return static_cast<const Value*>(value); }

template <auto question>
bool is(const void* value) {
  return value && (as(value)->*question)();
}

// The server writes some numbers as text; what follows the digits does not count.
const char* endOf(const Value& text) { return text.GetString() + text.GetStringLength(); }
const char* digitsOf(const Value& text) {
  const char* at = text.GetString();
  while (at != endOf(text) && (*at == ' ' || *at == '\t' || *at == '+')) ++at;
  return at;
}

// A number, or decimal text.
std::optional<double> readReal(const Value* v) {
  if (v && v->IsNumber()) return v->GetDouble();
  if (!v || !v->IsString()) return {};
  double real = 0;
  if (std::from_chars(digitsOf(*v), endOf(*v), real).ec != std::errc() || !std::isfinite(real)) return {};
  return real;
}

// Exact where a double would not be.
std::optional<int64_t> readWhole(const Value* v) {
  if (v && v->IsInt64()) return v->GetInt64();
  if (v && v->IsString()) {
    int64_t whole = 0;
    const auto read = std::from_chars(digitsOf(*v), endOf(*v), whole);
    if (read.ec == std::errc() && (read.ptr == endOf(*v) || *read.ptr != 'e')) return whole;
  }
  const auto real = readReal(v);
  if (!real) return {};
  constexpr double top = double(INT64_MAX);  // rounds up, and so does not fit itself
  if (*real >= top) return INT64_MAX;
  if (*real <= -top) return INT64_MIN;
  return int64_t(*real);
}

}  // namespace

Json Json::parse(std::string_view text) {
  auto document = std::make_shared<Document>();
  bool sound = false;
  auto read = [&](rapidjson::Document&) {
    rapidjson::MemoryStream stream(text.data(), text.size());
    sound = !rapidjson::Reader().Parse(stream, *document).IsError();
    return sound;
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
  return int(std::clamp<int64_t>(readWhole(as(find(path))).value_or(other), INT_MIN, INT_MAX));
}

int64_t Json::id(std::string_view path) const { return readWhole(as(find(path))).value_or(0); }

double Json::real(std::string_view path, double other) const { return readReal(as(find(path))).value_or(other); }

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

bool Json::isObject(std::string_view path) const { return is<&Value::IsObject>(find(path)); }
bool Json::isArray(std::string_view path) const { return is<&Value::IsArray>(find(path)); }
bool Json::isText(std::string_view path) const { return is<&Value::IsString>(find(path)); }
bool Json::isBool(std::string_view path) const { return is<&Value::IsBool>(find(path)); }
bool Json::isInteger(std::string_view path) const { return is<&Value::IsInt>(find(path)); }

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
