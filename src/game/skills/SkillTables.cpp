#include "SkillTables.h"

#include <algorithm>

#include "core/Json.h"

namespace {

using FactorRow = std::array<float, topSkillLevel>;
constexpr FactorRow kickRow{1, 1.042f, 1.078f, 1.114f, 1.144f, 1.174f, 1.21f, 1.24f, 1.27f, 1.3f};
constexpr FactorRow moveRow{1, 1.02f, 1.03f, 1.05f, 1.06f, 1.08f, 1.09f, 1.1f, 1.11f, 1.2f};
constexpr FactorRow jumpRow{1, 1.06f, 1.12f, 1.16f, 1.18f, 1.22f, 1.28f, 1.32f, 1.34f, 1.36f};
constexpr FactorRow scaleRow{1, 1.06f, 1.12f, 1.16f, 1.18f, 1.22f, 1.26f, 1.28f, 1.32f, 1.36f};

float factorAt(const FactorRow& row, int level) { return row[size_t(std::clamp(level, 1, topSkillLevel) - 1)]; }

}  // namespace

std::string skillKey(SkillType skill) {
  constexpr std::array keys{"move", "jump", "kick", "scale"};
  return keys[size_t(skill)];
}

SkillRecord readSkillRecord(const Json& skillData, SkillType skill) {
  const Json own = skillData.object("userCharData." + skillKey(skill));
  SkillRecord record;
  record.level = std::clamp(own.number("level"), 0, topSkillLevel);
  record.maxLevel = std::clamp(own.number("maxLevel", record.level), 0, topSkillLevel);
  const int pricedLevel = std::min(record.maxLevel, topSkillLevel - 1);
  record.upgradeGold = skillData.number(sformat("config.%s.%i.price", skillKey(skill), pricedLevel));
  record.skipDiamond = own.number("skipDiamond");
  record.ready = own.flag("levelUp");
  record.videoAllowed = skillData.flag("watchVideo");
  const int remaining = std::min(own.number("remainingTime"), 1'000'000'000);  // rounded up, it still fits an int
  record.upgrading = remaining > 0;
  record.endTime = engine::Deadline::in(remaining);
  return record;
}

match::Skills factorsOfLevels(const SkillLevels& levels) {
  return {.scale = factorAt(scaleRow, levels.scale),
          .kick = factorAt(kickRow, levels.kick),
          .move = factorAt(moveRow, levels.move),
          .jump = factorAt(jumpRow, levels.jump)};
}

SkillLevels skillLevelsFrom(const Json& skill) {
  auto level = [&](SkillType type) { return std::clamp(skill.number(skillKey(type) + ".level"), 1, topSkillLevel); };
  return {.scale = level(SkillType::scale), .jump = level(SkillType::jump), .kick = level(SkillType::kick), .move = level(SkillType::move)};
}
