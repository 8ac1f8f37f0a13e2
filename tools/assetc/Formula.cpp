#include "Formula.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <utility>
#include <vector>

namespace {

std::string written(double value) {
  char text[32];
  std::snprintf(text, sizeof text, "%.3f", value);
  std::string out = text;
  out.erase(out.find_last_not_of('0') + 1);
  if (out.back() == '.') out.pop_back();
  return out == "-0" ? "0" : out;
}

// Above 1 a colour goes towards white, below towards black.
std::string toned(std::string_view given, double by) {
  const auto rgb = colour(given);
  const auto tone = [&](int shift) {
    const double part = (rgb >> shift) & 255;
    return static_cast<unsigned>(std::lround(std::clamp(by <= 1 ? part * by : part + (255 - part) * (by - 1), 0., 255.)));
  };
  char text[8];
  std::snprintf(text, sizeof text, "#%02x%02x%02x", tone(16), tone(8), tone(0));
  return text;
}

// A random number that depends only on `seed`, so that a picture changes only when its line does.
double scattered(double seed, double from, double to) {
  auto bits = static_cast<std::uint64_t>(std::llround(seed * 1000)) + 0x9E3779B97F4A7C15ull;
  bits = (bits ^ (bits >> 30)) * 0xBF58476D1CE4E5B9ull;
  bits = (bits ^ (bits >> 27)) * 0x94D049BB133111EBull;
  return from + (to - from) * static_cast<double>((bits ^ (bits >> 31)) >> 11) / 9007199254740992.;
}

bool isLetter(char c) { return std::isalpha(static_cast<unsigned char>(c)) || static_cast<unsigned char>(c) >= 128; }

class Formula {
 public:
  Formula(std::string_view text, const Scope& scope) : text_(text), scope_(scope) {}

  std::string result() {
    const auto value = choice();
    if (at_ < text_.size()) fail();
    return value;
  }

 private:
  [[noreturn]] void fail() const { throw std::runtime_error("can't read ${" + std::string(text_) + "}"); }

  bool take(std::string_view sign) {
    while (at_ < text_.size() && text_[at_] == ' ') ++at_;
    if (!text_.substr(at_).starts_with(sign)) return false;
    at_ += sign.size();
    return true;
  }

  std::string choice() {
    const auto condition = comparison();
    if (!take("?")) return condition;
    const auto yes = choice();
    if (!take(":")) fail();
    const auto no = choice();
    return condition.empty() || condition == "0" ? no : yes;
  }

  std::string comparison() {
    const auto left = sum();
    if (take("==")) return left == word() ? "1" : "0";
    if (take("!=")) return left != word() ? "1" : "0";
    if (take("<")) return number(left) < number(sum()) ? "1" : "0";
    if (take(">")) return number(left) > number(sum()) ? "1" : "0";
    return left;
  }

  std::string sum() {
    auto value = product();
    while (true) {
      if (take("+"))
        value = written(number(value) + number(product()));
      else if (take("-"))
        value = written(number(value) - number(product()));
      else
        return value;
    }
  }

  std::string product() {
    auto value = single();
    while (true) {
      if (take("*")) {
        const auto by = number(single());
        value = value.starts_with('#') ? toned(value, by) : written(number(value) * by);
      } else if (take("/")) {
        value = written(number(value) / number(single()));
      } else if (take("%")) {
        value = written(std::fmod(number(value), number(single())));
      } else {
        return value;
      }
    }
  }

  std::string single() {
    if (take("(")) {
      const auto value = choice();
      if (!take(")")) fail();
      return value;
    }
    if (take("-")) return written(-number(single()));
    const auto name = word();
    if (take("(")) return call(name);
    if (!isLetter(name[0])) return name;
    const auto found = scope_.find(name);
    if (found != scope_.end()) return found->second;
    if (!literal_) throw std::runtime_error("nothing says what " + name + " is");
    return name;
  }

  std::string word() {
    take("");
    const auto start = at_;
    while (at_ < text_.size() &&
           (isLetter(text_[at_]) || std::isdigit(static_cast<unsigned char>(text_[at_])) || text_[at_] == '.' || text_[at_] == '#'))
      ++at_;
    if (at_ == start) fail();
    return std::string(text_.substr(start, at_ - start));
  }

  std::string call(std::string_view name) {
    std::vector<std::string> texts;
    const bool outer = std::exchange(literal_, name == "pick");
    do texts.push_back(choice());
    while (take(","));
    literal_ = outer;
    if (!take(")")) fail();
    if (name == "pick") return texts.at(1 + static_cast<size_t>(number(texts[0])) % (texts.size() - 1));
    std::vector<double> given;
    for (const auto& text : texts) given.push_back(number(text));
    given.resize(3);
    const auto [a, b, c] = std::tuple(given[0], given[1], given[2]);
    constexpr double kDegree = 3.14159265358979 / 180;
    if (name == "min") return written(std::min(a, b));
    if (name == "max") return written(std::max(a, b));
    if (name == "sin") return written(std::sin(a * kDegree));
    if (name == "cos") return written(std::cos(a * kDegree));
    if (name == "floor") return written(std::floor(a));
    if (name == "random") return written(scattered(a, b, c));
    fail();
  }

  std::string_view text_;
  const Scope& scope_;
  size_t at_ = 0;
  bool literal_ = false;  // a choice may be a plain word
};

}  // namespace

std::string fill(std::string_view text, const Scope& scope) {
  std::string out;
  while (true) {
    const auto start = text.find("${");
    out += text.substr(0, start);
    if (start == text.npos) return out;
    const auto end = text.find('}', start);
    if (end == text.npos) throw std::runtime_error("no } after " + std::string(text.substr(start)));
    out += Formula(text.substr(start + 2, end - start - 2), scope).result();
    text.remove_prefix(end + 1);
  }
}

std::uint32_t colour(std::string_view hex) {
  std::string digits(hex.substr(1));
  if (digits.size() == 3) digits = {digits[0], digits[0], digits[1], digits[1], digits[2], digits[2]};
  return static_cast<std::uint32_t>(std::strtoul(digits.c_str(), nullptr, 16));
}

double number(std::string_view text) {
  const std::string copy(text);
  char* end = nullptr;
  const double value = std::strtod(copy.c_str(), &end);
  if (end == copy.c_str() || *end) throw std::runtime_error("\"" + copy + "\" is no number");
  return value;
}
