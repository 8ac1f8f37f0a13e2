#include "Call.h"

namespace standin {

Body emptyObject() { return Body::literal("{}"); }

Answer ok(const Body& result) { return plain({{"status", "ok"}, {"result", result}}); }

Answer refusal(std::string why) { return plain({{"status", "error"}, {"error", why}}); }

Answer plain(const Body& whole) { return {Answer::Text, whole.text().empty() ? "{}" : whole.text()}; }

Answer raw(std::string bytes) { return {Answer::Bytes, std::move(bytes)}; }

Meaning with(std::string key) {
  return [key = std::move(key)](const Call& call) { return call.body.has(key); };
}

Meaning over(Line line) {
  return [line](const Call& call) { return call.line() == line; };
}

}  // namespace standin
