#include "Xml.h"

#include <algorithm>
#include <stdexcept>

namespace {

constexpr std::string_view kBlank = " \t\r\n";

class Parser {
 public:
  explicit Parser(std::string_view text) : text_(text) {}

  Element document() {
    while (true) {
      at_ = text_.find('<', at_);
      if (at_ == text_.npos) fail("no element");
      if (next() != '?' && next() != '!') return element();
      skipAside();
    }
  }

 private:
  char next() const { return at_ + 1 < text_.size() ? text_[at_ + 1] : '\0'; }

  [[noreturn]] void fail(const std::string& what) const {
    const auto line = std::count(text_.begin(), text_.begin() + std::min(at_, text_.size()), '\n') + 1;
    throw std::runtime_error("line " + std::to_string(line) + ": " + what);
  }

  void skipAside() {
    const bool comment = text_.substr(at_).starts_with("<!--");
    at_ = text_.find(comment ? "-->" : ">", at_);
    if (at_ == text_.npos) fail("unfinished comment");
    at_ += comment ? 3 : 1;
  }

  std::string_view until(std::string_view stops) {
    const auto end = std::min(text_.find_first_of(stops, at_), text_.size());
    const auto found = text_.substr(at_, end - at_);
    at_ = end;
    return found;
  }

  void skipBlank() { at_ = std::min(text_.find_first_not_of(kBlank, at_), text_.size()); }

  Element element() {
    Element made;
    ++at_;
    made.name = until(" \t\r\n/>");
    for (skipBlank(); at_ < text_.size() && text_[at_] != '>' && text_[at_] != '/'; skipBlank()) made.attributes.push_back(attribute());
    if (at_ >= text_.size()) fail("<" + made.name + "> is not closed");
    if (text_[at_] == '/') {
      at_ += 2;
      return made;
    }
    ++at_;
    children(made);
    return made;
  }

  std::pair<std::string, std::string> attribute() {
    std::string key(until(" \t\r\n=/>"));
    skipBlank();
    if (at_ >= text_.size() || text_[at_] != '=') fail("attribute " + key + " has no value");
    ++at_;
    skipBlank();
    const char quote = at_ < text_.size() ? text_[at_++] : '\0';
    if (quote != '"' && quote != '\'') fail("attribute " + key + " is not quoted");
    std::string value(until({&quote, 1}));
    ++at_;
    return {std::move(key), std::move(value)};
  }

  void children(Element& parent) {
    while (true) {
      const auto text = until("<");
      if (at_ >= text_.size()) fail("<" + parent.name + "> is not closed");
      if (text.find_first_not_of(kBlank) != text.npos) parent.children.push_back({.text = std::string(text)});
      if (next() == '!') {
        skipAside();
      } else if (next() == '/') {
        at_ += 2;
        if (until(" \t\r\n>") != parent.name) fail("<" + parent.name + "> is closed by another name");
        until(">");
        ++at_;
        return;
      } else {
        parent.children.push_back(element());
      }
    }
  }

  std::string_view text_;
  size_t at_ = 0;
};

}  // namespace

std::string_view Element::get(std::string_view key) const {
  for (const auto& [name, value] : attributes)
    if (name == key) return value;
  return {};
}

const Element* Element::find(std::string_view id) const {
  if (get("id") == id) return this;
  for (const auto& child : children)
    if (const auto* found = child.find(id)) return found;
  return nullptr;
}

Element parseXml(std::string_view text) { return Parser(text).document(); }

std::string escaped(std::string_view text) {
  std::string out;
  for (const char c : text) {
    if (c == '&')
      out += "&amp;";
    else if (c == '<')
      out += "&lt;";
    else if (c == '"')
      out += "&quot;";
    else
      out += c;
  }
  return out;
}
