#include "Garble.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <set>
#include <sstream>
#include <stdexcept>

namespace standin {
namespace {

using NewText = std::optional<std::string>;

enum class JsonKind { Number, Text, Flag, List, Object };

// A text of digits counts as a number, because the server writes many numbers that way.
JsonKind jsonKindOf(const Json& value) {
  if (value.isObject()) return JsonKind::Object;
  const char first = value.dump().front();
  if (first == '[') return JsonKind::List;
  if (first != '"') return std::isalpha(first) ? JsonKind::Flag : JsonKind::Number;
  const std::string text = value.text("");
  return !text.empty() && text.find_first_not_of("-0123456789") == text.npos ? JsonKind::Number : JsonKind::Text;
}

bool isLeaf(const Member& member) { return jsonKindOf(member.value) < JsonKind::List; }

std::string rewrittenMember(const Member& member, const Rewrite& rewrite);

std::string rewrittenInside(const Member& parent, const Rewrite& rewrite) {
  int place = 0;
  if (parent.value.isObject()) {
    Body object = emptyObject();
    for (const std::string& key : parent.value.keys()) {
      if (!parent.value.has(key)) continue;  // skips keys with a dot, because `Json` takes them for a path
      const std::string text = rewrittenMember({key, parent.value.object(key), place++}, rewrite);
      if (!text.empty()) object.add(key, Body::literal(text));
    }
    return object.text();
  }
  if (isLeaf(parent)) return parent.value.dump();
  std::vector<Body> items;
  for (const Json& item : parent.value.array(""))
    if (const std::string text = rewrittenMember({parent.key, item, place++, true}, rewrite); !text.empty())
      items.push_back(Body::literal(text));
  return Body::Value(items).json;
}

std::string rewrittenMember(const Member& member, const Rewrite& rewrite) {
  const NewText text = rewrite(member);
  return text ? *text : rewrittenInside(member, rewrite);
}

// ---- The garblings

// Never garbled: the status, because another is a mere refusal, and addresses, because the game would connect to them.
bool isUntouchable(const Member& member) {
  static const std::set<std::string> addresses{"ip", "port", "chat_ip", "chat_port"};
  if (addresses.contains(member.key) || member.value.text("").starts_with("127.")) return true;
  return member.key == "status" && jsonKindOf(member.value) == JsonKind::Text;
}

// Most garblings leave these alone, because without them the game drops the message and never reads its other members.
bool steers(const Member& member) {
  static const std::set<std::string> keys{"id",        "iid",  "no",   "userid",    "userId",      "clanid",   "leagueId",   "type",
                                          "eventType", "role", "side", "messageId", "messageType", "password", "spinSection"};
  return isLeaf(member) && keys.contains(member.key);
}

struct Values {
  std::vector<std::string> numbers{};  // the members get them in turn
  NewText text{};
  bool flagsFlip = false;
  bool steeringToo = false;
};

Rewrite giving(Values values) {
  return [values](const Member& member) -> NewText {
    if (steers(member) && !values.steeringToo) return {};
    const JsonKind kind = jsonKindOf(member.value);
    if (kind == JsonKind::Flag && values.flagsFlip) return Body::Value(!member.value.flag("")).json;
    if (kind == JsonKind::Text && values.text) return Body::Value(*values.text).json;
    if (kind != JsonKind::Number || values.numbers.empty()) return {};
    const std::string& number = values.numbers[size_t(member.place) % values.numbers.size()];
    return member.value.text("").empty() ? number : Body::Value(number).json;
  };
}

Rewrite without(std::function<bool(const Member&)> goes) {
  return [goes](const Member& member) { return goes(member) ? NewText("") : NewText(); };
}

NewText ofAnotherKind(const Member& member) {
  if (!isLeaf(member) || steers(member)) return {};
  const char* const others[] = {"[7]", "{\"a\":null}", "null"};
  return member.place % 2 ? others[member.place % 3] : member.value.text("").empty() ? "\"seven\"" : "7.5";
}

NewText ofAnotherShape(const Member& member) {
  if (isLeaf(member) || member.key == "result") return {};
  return member.value.isObject() ? "[[],7,\"\"]" : "{\"0\":7}";
}

NewText emptied(const Member& member) { return jsonKindOf(member.value) == JsonKind::List ? NewText("[]") : NewText(); }

NewText crowded(const Member& member) {
  constexpr size_t many = 600;
  const std::vector<Json> items = member.value.array("");
  if (items.empty()) return {};
  std::vector<Body> crowd;
  for (size_t i = 0; i < many; ++i) crowd.push_back(Body::literal(items[i % items.size()].dump()));
  return Body::Value(crowd).json;
}

std::vector<Garbling> makeGarblings() {
  using namespace std::string_literals;
  const std::string most = "2147483647";
  const std::string least = "-2147483648";
  const std::string oddText = "%s%n%999d ../\\\"\n\t\0\xff\xc3 مرحبا\u202e🙂 XXX"s;
  const std::string longText = std::string(1000, 'W') + " " + std::string(1000, 'i');
  return {
      {"bare", without([](const Member&) { return true; }), ""},
      {"hollow", without(isLeaf), ""},
      {"halved", without([](const Member& m) { return isLeaf(m) && !steers(m) && m.place % 2 == 1; }), "\1"},
      {"halvedReversed", without([](const Member& m) { return isLeaf(m) && !steers(m) && m.place % 2 == 0; }), "\1"},
      {"mistyped", ofAnotherKind, "{}"},
      {"misshapen", ofAnotherShape, "[]"},
      {"emptied", emptied, ""},
      {"crowded", crowded, longText},
      {"zero", giving({.numbers = {"0"}, .text = ""}), "\0\0\0\0"s},
      {"negative", giving({.numbers = {"-1"}, .flagsFlip = true}), "\xff\xff\xff\xff"},
      {"most", giving({.numbers = {most}, .text = longText}), "\x7f\x7f\x7f\x7f"},
      {"least", giving({.numbers = {least}, .text = oddText}), "\x80\x80\x80\x80"},
      {"vast", giving({.numbers = {"1e300", "-1e300"}}), oddText},
      {"vastReversed", giving({.numbers = {"-1e300", "1e300"}}), oddText},
      {"mostIds", giving({.numbers = {most}, .steeringToo = true}), "\x7f"},
      {"leastIds", giving({.numbers = {least}, .steeringToo = true}), "\x80"},
      {"oddWords", giving({.text = oddText, .steeringToo = true}), oddText},
  };
}

const Garbling& garblingCalled(const std::string& name) {
  const auto found = std::ranges::find(garblings(), name, &Garbling::name);
  if (found == garblings().end()) throw std::invalid_argument("There is no garbling called " + name);
  return *found;
}

std::vector<const Garbler*> garblersAtWork;

void heedEnvironment() {
  const char* wish = std::getenv("GARBLE");
  if (!wish) return;
  std::string name;
  int command = 0;
  std::istringstream(wish) >> name >> command;
  static const Garbler garbler(name, command);
}

}  // namespace

std::string rewritten(const Json& message, const Rewrite& rewrite) {
  return message.exists() ? rewrittenInside({"", message, 0}, rewrite) : "";
}

const std::vector<Garbling>& garblings() {
  static const std::vector<Garbling> all = makeGarblings();
  return all;
}

Garbler::Garbler(const std::string& garbling, int command) : garbling_(garblingCalled(garbling)), command_(command) {
  garblersAtWork.push_back(this);
}

Garbler::~Garbler() { std::erase(garblersAtWork, this); }

Answer Garbler::pass(int command, Answer honest) {
  heedEnvironment();
  const auto garbler = std::ranges::find_if(garblersAtWork, [&](const Garbler* g) { return g->command_ == 0 || g->command_ == command; });
  if (garbler == garblersAtWork.end()) return honest;
  const Garbling& garbling = (*garbler)->garbling_;
  const auto rewrite = [&](const Member& member) { return isUntouchable(member) ? NewText() : garbling.rewrite(member); };
  honest.payload = honest.kind == Answer::Bytes ? garbling.bytes : rewritten(Json::parse(honest.payload), rewrite);
  return honest;
}

}  // namespace standin
