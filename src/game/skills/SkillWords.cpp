#include "SkillWords.h"

#include "ui/Price.h"

SkillWords SkillWords::of(SkillType skill) {
  switch (skill) {
    case SkillType::move:
      return {tr("Speed"), "popup/playerSkills/speed.png", tr("Upgrade Speed Level"),
              tr("Do you want to start upgrading Speed power to level %i?"),
              tr("Upgrading speed level allows player to move left and right faster. By moving fast, you take advantage on your opponents "
                 "both offensive and defensive positions.")};
    case SkillType::jump:
      return {tr("Jump"), "popup/playerSkills/jump.png", tr("Upgrade Jump Level"),
              tr("Do you want to start upgrading Jump power to level %i?"),
              tr("Upgrading jumping speed allows you to jump higher than your opponent. The higher jump than your opponent, the more "
                 "chance you get to hit the ball.")};
    case SkillType::kick:
      return {tr("Shoot"), "popup/playerSkills/shot.png", tr("Upgrade Shoot Level"),
              tr("Do you want to start upgrading Shoot power to level %i?"),
              tr("Upgrading shoot level allows your shot go faster. The faster the shot you shoot, the harder your opponent return it.")};
    case SkillType::scale:
      break;
  }
  return {tr("Size"), "popup/playerSkills/size.png", tr("Upgrade Size Level"), tr("Do you want to start upgrading Size power to level %i?"),
          tr("Upgrading size level provides height advantage in positions. The larger size compared to your opponent increases your chance "
             "to hit the ball first.")};
}

std::string SkillWords::upgradeNow(SkillType skill) {
  return withPrice(tr("Upgrade Now"), intFormat(PlayerSkillManager::getInstance()->getSkillSkipCostDiamond(skill)));
}
