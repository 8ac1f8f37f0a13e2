#include "Call.h"

#include <map>

#include "core/LocalizationManager.h"

namespace standin {

Body emptyObject() { return Body::literal("{}"); }

Answer ok(const Body& result) { return plain({{"status", "ok"}, {"result", result}}); }

Answer refusal(std::string why) {
  Answer answer = plain({{"status", "error"}, {"error", why}});
  answer.why = std::move(why);
  return answer;
}

Answer plain(const Body& whole) { return {Answer::Text, whole.text().empty() ? "{}" : whole.text()}; }

Answer raw(std::string bytes) { return {Answer::Bytes, std::move(bytes)}; }

std::string translated(std::string_view english, const std::string& language) {
  static std::map<std::string, Translations> tables;
  const auto [table, isNew] = tables.try_emplace(language);
  if (isNew) table->second = translationsTo(language);
  const auto found = table->second.find(english);
  return found == table->second.end() ? std::string(english) : found->second;
}

Meaning with(std::string key) {
  return [key = std::move(key)](const Call& call) { return call.body.has(key); };
}

Meaning over(Line line) {
  return [line](const Call& call) { return call.line() == line; };
}

}  // namespace standin
