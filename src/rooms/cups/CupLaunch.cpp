// Starts cup levels and custom matches, and makes up their opponents.
#include <algorithm>

#include "Api.h"
#include "CupJudge.h"
#include "CupTable.h"
#include "core/Delegate.h"
#include "core/Stored.h"
#include "engine/Random.h"
#include "rooms/hosted/RoomLaunch.h"
#include "store/catalogue/Api.h"

namespace {

// The id at `place` in the catalogue's list of this kind, which wraps around at its end.
int catalogueItem(const char* kind, int place, int firstId = 0) {
  const auto& lists = QXAssetManager::getInstance()->storeItems;
  const auto list = lists.find(kind);
  if (list == lists.end() || list->second.empty()) return 0;
  return firstId + list->second[unsigned(place) % list->second.size()];
}

}  // namespace

void ZebCupManager::gotoMatch(int level) {
  StoreTogether whole;
  customMatch = false;
  replaying = getCupLevel() > level;
  setCurrentCupLevel(level);
  setup_ = {.matchTime = cupMatchSeconds(selectedCup, level)};
  setObjectiveForCupLevel(selectedCup, level);
  launch(cupOpponentFans(selectedCup, level));
}

void ZebCupManager::gotoCustomMatch(int difficulty, int roomFeature, int constraint, int goal, const match::Rules& rules,
                                    const std::string& powerMode, bool largeStadium, int slots, int ballNumber, bool ownSkills) {
  customMatch = true;
  replaying = true;
  botDifficulty = std::clamp(difficulty, 1, 10);
  secondStadium = largeStadium;
  customRules = rules;
  powerSlots = slots;
  ball = ballNumber;
  customSkills = ownSkills;

  setup_ = {.largeStadium = largeStadium, .roomFeatures = featuresWith(roomFeature), .matchTime = rules.timed ? rules.length : 0};
  setup_.roomFeatures.merge(featuresOf(leagueOfMode(powerMode)));
  if (slots == 0 || rules.powers == 0) setup_.roomFeatures.insert(RoomFeature::noSuperPowers);

  objective = customObjective(constraint, goal);
  objective.roomFeature = roomFeatureText();
  composeObjectiveText(objective);
  const int64_t fansOfTheBest = delegate()->number("mistakeFrequencyMaxFans");
  launch(int((botDifficulty - 1) * fansOfTheBest / 9));
}

void ZebCupManager::launch(int opponentFans) {
  advanceLadder = false;
  setup_.cupMatch = true;
  setup_.params = {{"opponentFans", to_string(opponentFans)}};
  launchMatch(setup_, .5f, true);
}

void ZebCupManager::leftMatch() {
  if (!customMatch) returnToLadder = true;
  advanceLadder = false;
  customMatch = false;
}

std::string ZebCupManager::customMatchText() const {
  const std::string time = customRules.timed ? tr("%s sec", to_string(customRules.length)) : tr("No time limit");
  std::string text = tr("%s: %s", tr("Bot Difficulty"), botDifficulty) + "\n" + tr("%s: %s", tr("Game Time"), time);
  if (customRules.goalLimit > 0) text += "\n" + tr("%s: %s", tr("Goals to win"), customRules.goalLimit);
  return text;
}

FPlayerStyle ZebCupManager::getRivalStyleForCupLevel(int cup, int level) const {
  if (customMatch) return customRivalStyle;
  const int place = 20 * cup + level;
  return {.head = catalogueItem("head", place),
          .yaka = catalogueItem("forma", place),
          .krampon = catalogueItem("krampon", place),
          .sapka = catalogueItem("sapka", place),
          .gozluk = level % 3 ? catalogueItem("gozluk", place + 4 * cup) : catalogueItem("mask", 5 * cup + level, firstMask),
          .kuyruk = catalogueItem("kuyruk", place),
          .kombin = 0};
}

void ZebCupManager::newCustomRivalStyle() {
  using engine::random31;
  customRivalStyle = {.head = catalogueItem("head", random31()),
                      .yaka = catalogueItem("forma", random31()),
                      .krampon = catalogueItem("krampon", random31()),
                      .sapka = catalogueItem("sapka", random31()),
                      .gozluk = engine::roll(3) ? catalogueItem("gozluk", random31()) : catalogueItem("mask", random31(), firstMask),
                      .kuyruk = catalogueItem("kuyruk", random31()),
                      .kombin = 0};
}

std::string ZebCupManager::rivalName(int level) const { return customMatch ? tr("Bot") : sformat("%s %i", tr("Opponent"), level + 1); }
