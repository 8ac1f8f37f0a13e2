#include "Translations.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "Job.h"

namespace {

void replaceAll(std::string& text, std::string_view from, std::string_view to) {
  for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
}

std::string broken(std::string text) {
  replaceAll(text, "\\n", "\n");
  return text;
}

// Translators type plainly. This prints their apostrophes properly, and keeps French punctuation on the line of its word.
std::string typeset(std::string text, std::string_view language) {
  replaceAll(text, "'", "’");
  if (language == "fr")
    for (const std::string sign : {":", ";", "!", "?"}) replaceAll(text, " " + sign, "\u00A0" + sign);
  return broken(std::move(text));
}

class Reader {
 public:
  std::vector<Translation> read(const fs::path& folder) {
    std::set<fs::path> files;
    for (const auto& entry : fs::directory_iterator(folder)) files.insert(entry.path());
    for (const auto& file : files)
      eachLine(file, [&](const std::string& line, int number) { take(line, file.string() + ":" + std::to_string(number)); });
    return std::move(all_);
  }

 private:
  void take(const std::string& line, const std::string& place) {
    const auto start = line.find_first_not_of(' ');
    if (start == line.npos) return;
    // The packaged files have their texts between two #.
    if (line.find('#') != line.npos) throw std::runtime_error("a # can't be translated");
    if (!start) {
      const auto [first, isNew] = known_.emplace(line, place);
      if (!isNew) throw std::runtime_error("this text stands already in " + first->second);
      all_.push_back({.english = broken(line), .place = place});
      return;
    }
    const auto code = line.substr(start, 2);
    if (std::ranges::find(kLanguages, code, &Language::code) == kLanguages.end() || line.size() < start + 4 || line[start + 2] != ' ')
      throw std::runtime_error("a language and its text are expected");
    if (all_.empty() || !all_.back().others.emplace(code, typeset(line.substr(start + 3), code)).second)
      throw std::runtime_error("nothing is left to translate to " + code);
  }

  std::vector<Translation> all_;
  std::map<std::string, std::string> known_;  // each English text, and where it stands
};

}  // namespace

std::vector<Translation> readTranslations(const fs::path& folder) { return Reader().read(folder); }

std::vector<Job> textJobs(const fs::path& source) {
  std::vector<Job> jobs;
  const auto all = readTranslations(source / "texts");
  for (const auto& language : kLanguages) {
    std::string content;
    for (const auto& text : all)
      if (const auto found = text.others.find(language.code); found != text.others.end())
        content.append("#").append(text.english).append("#\n#").append(found->second).append("#\n");
    if (content.empty()) continue;
    const auto key = digest(content);
    jobs.push_back({.files = {language.file}, .digest = key, .make = [content = std::move(content)] { return std::vector{content}; }});
  }
  return jobs;
}
