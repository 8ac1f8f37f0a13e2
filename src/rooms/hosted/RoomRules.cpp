#include "RoomRules.h"

#include <algorithm>

#include "core/Words.h"

namespace {

// Ignores numbers in quotes.
double readNumber(const Json& from, const char* key, double other) { return from.text(key).empty() ? from.real(key, other) : other; }

void loadNumber(Option& option, const Json& from, const char* key) { option.choose(readNumber(from, key, option.value())); }

void loadToggle(Option& option, const Json& from, const char* key) { option.choose(from.flag(key, option.on())); }

template <class Names>
void loadName(Option& option, const Names& names, const std::string& name) {
  const auto found = std::ranges::find(names, name);
  option.choose(found == names.end() ? 0 : double(found - names.begin()));
}

Json partOf(const Json& document, const char* key) { return document.isObject(key) ? document.object(key) : document; }

}  // namespace

std::optional<std::vector<std::string>> listedPowers(const Json& rules) {
  if (!rules.isArray("powers")) return {};
  std::vector<std::string> names;
  for (const Json& listed : rules.array("powers"))
    if (const std::string name = listed.text(""); !name.empty()) names.push_back(name);
  return names;
}

RoomRules::RoomRules(const Json& document, bool againstBot) : RoomOptions(againstBot) {
  if (!againstBot) {
    roomName = cut(document.text("name"), longestName);
    roomPassword = cut(document.text("password"), longestPassword);
  }
  loadName(spectate, spectateNames, document.text("spectate", document.text("rules.spectate")));
  loadRules(partOf(document, "rules"));

  const Json bot = partOf(document, "bot");
  loadNumber(difficulty, bot, "difficulty");
  loadNumber(rule, bot, "rule");
  loadNumber(behaviour, bot, "behaviour");
  loadNumber(goal, bot, "goal");
}

void RoomRules::loadRules(const Json& rules) {
  time.choose(rules.flag("timed", true) ? readNumber(rules, "time", time.value()) : 0);
  loadNumber(goalLimit, rules, "goalLimit");
  loadNumber(matches, rules, "matches");
  loadToggle(goldenGoal, rules, "goldenGoal");
  loadName(gameMode, gameModeNames, rules.text("mode"));
  loadNumber(stadium, rules, "stadium");
  loadNumber(goalArea, rules, "goalArea");
  loadNumber(ball, rules, "ball");
  loadNumber(gravity, rules, "gravity");
  loadNumber(ballSpeed, rules, "ballSpeed");
  loadNumber(bounce, rules, "bounce");
  loadNumber(ballSize, rules, "ballSize");
  powers = listedPowers(rules).value_or(std::vector<std::string>(match::itemNames.begin(), match::itemNames.end()));
  loadNumber(powerSlots, rules, "powerSlots");
  loadNumber(powerSeconds, rules, "powerSeconds");
  loadNumber(bombMin, rules, "bombMin");
  loadNumber(bombMax, rules, "bombMax");
  bombMax.choose(std::max(bombMin.value(), bombMax.value()));
  loadToggle(timeWasting, rules, "timeWasting");
  loadToggle(hits, rules, "hits");

  skillsMode.choose(rules.text("skillsMode") == "custom");
  std::vector<Json> sides = rules.array("skills");
  sides.resize(skills.size());
  for (size_t side = 0; side < skills.size(); ++side)
    for (size_t k = 0; k < skillKeys.size(); ++k) skills[side][k] = skillOptions[k].choose(readNumber(sides[side], skillKeys[k], 1));
  showSkills();
}

void RoomRules::showSkills() {
  for (size_t k = 0; k < skillKeys.size(); ++k) skillOptions[k].choose(skills[size_t(skillSide.selectedIndex)][k]);
}

bool RoomRules::allows(const std::string& power) const { return std::ranges::count(powers, power); }

void RoomRules::togglePower(const std::string& power) {
  if (!std::erase(powers, power)) powers.push_back(power);
}

Body RoomRules::settingsJson() const {
  const Body bot{{"difficulty", difficulty.whole()}, {"rule", rule.whole()}, {"behaviour", behaviour.whole()}, {"goal", goal.whole()}};
  return {{"name", roomName},
          {"password", roomPassword},
          {"spectate", spectateNames[size_t(spectate.selectedIndex)]},
          {"rules", rulesJson()},
          {"bot", bot}};
}

Body RoomRules::rulesJson() const {
  std::vector<Body> sides(skills.size());
  for (size_t side = 0; side < skills.size(); ++side)
    for (size_t k = 0; k < skillKeys.size(); ++k) sides[side].add(skillKeys[k], skills[side][k]);
  return {{"timed", time.on()},
          {"time", time.on() ? time.whole() : match::Rules().length},
          {"goalLimit", goalLimit.whole()},
          {"matches", matches.whole()},
          {"goldenGoal", goldenGoal.on()},
          {"mode", gameModeName()},
          {"stadium", stadium.whole()},
          {"goalArea", goalArea.value()},
          {"ball", ball.whole()},
          {"gravity", gravity.value()},
          {"ballSpeed", ballSpeed.value()},
          {"bounce", bounce.value()},
          {"ballSize", ballSize.value()},
          {"powers", powers},
          {"powerSlots", powerSlots.whole()},
          {"powerSeconds", powerSeconds.value()},
          {"bombMin", bombMin.whole()},
          {"bombMax", bombMax.whole()},
          {"timeWasting", timeWasting.on()},
          {"hits", hits.on()},
          {"skillsMode", skillsMode.on() ? "custom" : "own"},
          {"skills", sides}};
}

match::Rules RoomRules::rules() const {
  match::Rules made{.length = time.whole(),
                    .goalArea = float(goalArea.value()),
                    .continuousPowershot = gameModeName() == "fireball",
                    .bomb = gameModeName() == "bomb",
                    .goldenGoal = goldenGoal.on(),
                    .bombMin = bombMin.whole(),
                    .bombMax = bombMax.whole(),
                    .ballGravity = float(gravity.value()),
                    .ballSpeed = float(ballSpeed.value()),
                    .ballBounce = float(bounce.value()),
                    .ballSize = float(ballSize.value()),
                    .goalLimit = goalLimit.whole(),
                    .timed = time.on(),
                    .powers = 0,
                    .powerSeconds = float(powerSeconds.value()),
                    .timeWasting = timeWasting.on(),
                    .hits = hits.on()};
  for (size_t side = 0; side < skills.size(); ++side) {
    const auto [scale, kick, move, jump] = skills[side];
    made.skills[side] = {float(scale), float(kick), float(move), float(jump)};
  }
  for (const std::string& name : powers)
    if (const match::Item item = match::itemFromName(name); item != match::Item::None) made.powers |= uint16_t(1 << int(item));
  return made;
}
