#include "Words.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "LocalizationManager.h"
#include "engine/Clock.h"

std::string tr(std::string_view english) { return LocalizationManager::getInstance()->localizeString(english); }

namespace {

struct Placeholder {
  std::string width, precision;  // "-05" and ".2" of "%-05.2f"
  char kind = 0;                 // 0: no placeholder at all
  size_t length = 0;
};

// Reads what follows a "%".
Placeholder placeholder(std::string_view text) {
  size_t i = 0;
  auto take = [&](std::string_view letters, size_t most) {
    const size_t from = i;
    while (i < text.size() && letters.find(text[i]) != letters.npos) ++i;
    return std::string(text.substr(from, std::min(i - from, most)));
  };
  Placeholder found;
  found.width = take("-+0#", 4);
  found.width += take("0123456789", 3);
  if (text.substr(i, 1) == ".") {
    ++i;
    found.precision = "." + take("0123456789", 3);
  }
  take("hlzjqL", 0);
  if (i < text.size() && std::string_view("diuoxXcfFgGeEs").find(text[i]) != std::string_view::npos) found.kind = text[i];
  found.length = i + 1;
  return found;
}

template <class... V>
std::string print(const std::string& format, V... values) {
  char small[128];
  int n = std::snprintf(small, sizeof small, format.c_str(), values...);
  if (n < 0) return "";
  if (size_t(n) < sizeof small) return {small, size_t(n)};
  std::string large(size_t(n) + 1, 0);
  std::snprintf(large.data(), large.size(), format.c_str(), values...);
  large.resize(size_t(n));
  return large;
}

// Precision means decimals for a real number, most letters for a text, least digits for a whole one. So if the argument is of another kind
// than the placeholder, only the width counts.
std::string fill(const Placeholder& at, const TextArg& arg) {
  auto is = [&](std::string_view kinds) { return kinds.find(at.kind) != kinds.npos; };
  const bool text = is("s"), real = is("fFgGeE"), hex = is("xXo");
  if (auto* words = std::get_if<std::string_view>(&arg))
    return print("%" + at.width + (text ? at.precision : "") + "s", std::string(*words).c_str());
  if (auto* number = std::get_if<double>(&arg)) {
    if (real) return print("%" + at.width + at.precision + at.kind, *number);
    return print("%" + at.width + (text ? "g" : ".0f"), *number);
  }
  const std::string start = "%" + at.width + (text || real ? "" : at.precision) + "ll";
  if (auto* whole = std::get_if<unsigned long long>(&arg)) return print(start + (hex ? at.kind : 'u'), *whole);
  const long long whole = std::get<long long>(arg);
  return at.kind == 'c' ? std::string(1, char(whole)) : print(start + (hex ? at.kind : 'd'), whole);
}

// The English texts are in the plural. After a count of 1, the noun becomes singular.
struct Noun {
  std::string_view many, one;
};
constexpr Noun nouns[] = {{" matches", " match"}, {" more matches", " more match"},
                          {" goals", " goal"},    {" wins", " win"},
                          {" fans", " fan"},      {" times", " time"},
                          {" points", " point"},  {" rooms", " room"}};

const Noun* nounAt(std::string_view text) {
  const auto* found = std::ranges::find_if(nouns, [&](const Noun& noun) { return text.starts_with(noun.many); });
  return found == std::end(nouns) ? nullptr : found;
}

}  // namespace

std::string formatted(std::string_view format, const std::vector<TextArg>& args) {
  std::string out;
  size_t next = 0;
  for (size_t i = 0; i < format.size(); ++i) {
    if (format[i] != '%') {
      out += format[i];
      continue;
    }
    if (format.substr(i + 1, 1) == "%") {
      out += '%';
      ++i;
      continue;
    }
    Placeholder at = placeholder(format.substr(i + 1));
    if (!at.kind) {
      out += '%';
      continue;
    }
    i += at.length;
    if (next >= args.size()) continue;
    const std::string filled = fill(at, args[next++]);
    out += filled;
    if (const Noun* noun = filled == "1" ? nounAt(format.substr(i + 1)) : nullptr) {
      out += noun->one;
      i += noun->many.size();
    }
  }
  return out;
}

std::string intFormat(int n) {
  std::string digits = std::to_string(std::abs(static_cast<long long>(n)));
  for (int i = int(digits.size()) - 3; i > 0; i -= 3) digits.insert(size_t(i), ".");
  return (n < 0 ? "-" : "") + digits;
}

std::string to_string(int n) { return std::to_string(n); }

std::string to_string(double x) { return print("%g", x); }

std::string doubleToString(double x) {
  std::string digits = print("%f", x);
  for (int i = 0; i < 6; ++i) digits = stringReplace(digits, ".0", ".");
  return stringReplace(digits, ".", "");
}

namespace {

struct Units {
  std::string day, hour, minute, second;
};

Units unitWords(bool small, int days) {
  const auto& language = *LocalizationManager::getInstance();
  if (language.arabic) return {" يوم", " ساعة", " دقيقة", " ثانية"};
  if (language.russian) return small ? Units{"д", "ч", "м", "с"} : Units{" день", " час", " мин", " сек"};
  if (language.portuguese || language.spanish) return small ? Units{"d", "h", "m", "s"} : Units{" dia", " hor", " min", " seg"};
  if (language.german) return small ? Units{"t", "s", "m", "s"} : Units{" tag", " stu", " min", " sek"};
  if (language.italian) return small ? Units{"g", "o", "m", "s"} : Units{" gio", " ora", " min", " sec"};
  if (language.french) return small ? Units{"j", "h", "m", "s"} : Units{" jou", " he", " min", " sec"};
  if (language.turkish) return small ? Units{"g", "s", "d", "s"} : Units{" gün", " sa", " dk", " sn"};
  return small ? Units{"d", "h", "m", "s"} : Units{days > 1 ? " days" : " day", " hr", " min", " sec"};
}

}  // namespace

std::string secondsToString(int mode, int seconds, bool clock) {
  const int days = seconds / 86400;
  const int hours = seconds % 86400 / 3600;
  const int minutes = seconds % 3600 / 60;
  const int secs = seconds % 60;
  if (mode == timeIn::shortUnits && (clock || LocalizationManager::getInstance()->arabic))
    return sformat("%02d:%02d:%02d", days * 24 + hours, minutes, secs);
  const Units word = unitWords(mode == timeIn::shortUnits, days);
  const std::string d = std::to_string(days) + word.day;
  const std::string h = std::to_string(hours) + word.hour;
  const std::string m = std::to_string(minutes) + word.minute;
  const std::string s = std::to_string(secs) + word.second;
  if (mode == timeIn::oneUnit) {
    if (days >= 1) return d;
    if (hours >= 1) return h;
    return minutes >= 1 ? m : tr("Now");
  }
  if (mode == timeIn::threeUnits && hours >= 1) return std::to_string(days * 24 + hours) + word.hour + " " + m + " " + s;
  if (days >= 1) return d + " " + h;
  if (hours >= 1) return h + " " + m;
  return minutes >= 1 ? m + " " + s : s;
}

std::string trimmed(std::string_view text) {
  const char* blank = " \t\r\n";
  size_t from = text.find_first_not_of(blank);
  return from == std::string_view::npos ? "" : std::string(text.substr(from, text.find_last_not_of(blank) - from + 1));
}

std::string cut(std::string_view text, size_t bytes) {
  if (text.size() > bytes) {
    while (bytes > 0 && (text[bytes] & 0xC0) == 0x80) --bytes;
    text = text.substr(0, bytes);
  }
  return std::string(text);
}

std::vector<std::string> characters(std::string_view text) {
  std::vector<std::string> list;
  for (char c : text) {
    if ((c & 0xC0) == 0x80 && !list.empty())
      list.back() += c;
    else
      list.emplace_back(1, c);
  }
  return list;
}

std::string toLower(std::string text) {
  for (char& c : text)
    if (c >= 'A' && c <= 'Z') c = char(c + 32);
  return text;
}

std::string toUpper(std::string text) {
  for (char& c : text)
    if (c >= 'a' && c <= 'z') c = char(c - 32);
  return text;
}

std::string stringReplace(std::string subject, std::string_view search, std::string_view replacement) {
  if (search.empty()) return subject;
  for (size_t at = 0; (at = subject.find(search, at)) != std::string::npos; at += replacement.size())
    subject.replace(at, search.size(), replacement);
  return subject;
}

std::string filteredStringReplace(std::string subject, std::string_view search, std::string_view replacement) {
  if (search.empty()) return subject;
  const std::string wanted = toLower(std::string(search));
  std::string lower = toLower(subject);
  for (size_t at = 0; (at = lower.find(wanted, at)) != std::string::npos; at += replacement.size()) {
    subject.replace(at, search.size(), replacement);
    lower.replace(at, search.size(), replacement);
  }
  return subject;
}

std::string convertUnicode(std::string text) {
  static constexpr std::pair<const char*, const char*> letters[] = {{"ı", "i"}, {"İ", "i"}, {"Ç", "c"}, {"ç", "c"}, {"Ş", "s"}, {"ş", "s"},
                                                                    {"ö", "o"}, {"Ö", "o"}, {"ğ", "g"}, {"Ğ", "g"}, {"Ü", "u"}, {"ü", "u"}};
  for (auto [letter, plain] : letters) text = stringReplace(std::move(text), letter, plain);
  stripUnicode(text);
  return text;
}

void stripUnicode(std::string& text) {
  std::erase_if(text, [](char c) { return c & 0x80; });
}

void removeNonIntegers(std::string& text) {
  std::erase_if(text, [](char c) { return c < '0' || c > '9'; });
}

int getLocalHour() { return engine::localHour(); }

int getSkyHour(std::string_view sky) {
  if (sky == "day") return 10;
  if (sky == "noon") return 16;
  if (sky == "night") return 22;
  return getLocalHour();
}

Color pingColor(int ms, Color base) {
  if (ms > 150) return {255, 90, 70};
  if (ms >= 100) return {255, 150, 40};
  return ms >= 70 ? Color{255, 220, 60} : base;
}

float distance(Vec2 a, Vec2 b) { return (a - b).length(); }

float fdistance(Vec2 a, Vec2 b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); }

void setCascadeOpacity(Node* node, int opacity) {
  for (Node* child : node->children()) setCascadeOpacity(child, opacity);
  node->opacity(opacity);
}

void setCascadeOpacityWithAction(Node* node, int opacity, float seconds) {
  if (node->tag() == -2) return;
  for (Node* child : node->children()) setCascadeOpacityWithAction(child, opacity, seconds);
  node->run(engine::fadeTo(opacity, seconds));
}
