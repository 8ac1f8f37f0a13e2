#include "PlayerProfileCard.h"

#include <algorithm>

#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/LocalizationManager.h"
#include "core/UserSettings.h"
#include "game/figure/Api.h"
#include "game/skills/Api.h"
#include "ui/Make.h"

namespace {

TextStyle cardText(float size, std::string font = "forcetogrobold") {
  return look(size, ink::white, std::move(font)).shaded({0, 0, 0, 80}, {1_u, -1_u});
}

std::array<const char*, 4> countCaptions() {
  const auto* language = LocalizationManager::getInstance();
  if (language->arabic) return {"فوز", "هزيمة", "تعادل", "متوسط"};
  if (language->turkish) return {"G", "M", "B", "A"};
  return {"W", "L", "D", "A"};
}

}  // namespace

PlayerProfileCard* PlayerProfileCard::setUp(bool ownCard) {
  add<Sprite>({.height = 117.5_u}, "ui/playercardBg.png");
  addPlates();
  addCounts();
  rankLabel =
      addText(this, {.at = {-71.5_u, -43.5_u}}, "", cardText(LocalizationManager::getInstance()->russian ? 13_u : 14_u).within(44_u));
  stand_ = add<Node>({.at = {-70_u, -23_u}});
  figure = stand_->add<PlayerActor>()->init(0, false);
  figure->setScale(.00165_h);
  addTapArea({-110_u, -30_u, 60_u, 60_u}, "cardFigure", clickCallback);
  addTapArea({-20_u, -23_u, 120_u, 63_u}, "cardStats", statsCallback);  // clear of the skills
  addSkills(ownCard);
  updateData();
  figure->animateForUI(true, false);
  if (ownCard) PlayerSkillManager::getInstance()->fetched.connect(alive, [this] { updateSkills(); });
  return this;
}

void PlayerProfileCard::addPlates() {
  const Rect name = add<Sprite>({.at = {48_u, 32_u}, .height = 14_u}, "ui/name-bg.png")->box();
  nameLabel = addText(this, {.at = name.center() + Vec2{5_u, 0}}, "", cardText(10_u).within(.24_h));  // beside the flag
  flag = add<Sprite>({.at = {name.x, 32_u}, .name = "cardFlag"});

  auto plate = [this](float x, const char* icon, TextStyle style) {
    const Rect box = add<Sprite>({.at = {x, 13_u}, .height = 14_u}, "ui/point-fan-bg.png")->box();
    add<Sprite>({.at = {x - .45f * box.w, 13_u}, .height = 14_u}, icon);
    return addText(this, {.at = {x + .05f * box.w, 13_u}}, "-", style.within(.65f * box.w));
  };
  pointsLabel = plate(15_u, "ui/point-icon.png", cardText(10_u, "grobold.ttf"));
  fansLabel = plate(76_u, "ui/fan-icon.png", look(10_u).plain());
}

void PlayerProfileCard::addCounts() {
  const TextStyle captionLook = look(LocalizationManager::getInstance()->arabic ? 9_u : 10_u, {249, 204, 50}).plain();
  const auto captions = countCaptions();
  const std::array labels{&winLabel, &loseLabel, &drawLabel, &avgLabel};
  for (size_t i = 0; i < labels.size(); ++i) {
    const float x = 1_u + 30_u * float(i);
    addText(this, {.at = {x, -4.5_u}}, captions[i], captionLook.within(28_u));
    *labels[i] = addText(this, {.at = {x, -16_u}}, "", cardText(9_u).within(27_u));
  }
}

void PlayerProfileCard::addTapArea(Rect area, const char* name, const Fn& callback) {
  auto* button = addButton(this, {.at = area.center(), .width = area.w, .height = area.h, .name = name}, "nothing.png", [&callback] {
    if (!delegate()->pageSwitching) engine::fire(callback);
  });
  button->onPressFilter([&callback](ButtonImage*) { return bool(callback); });
}

void PlayerProfileCard::addSkills(bool ownCard) {
  constexpr std::array names{"speed", "jump", "shot", "size"};
  auto* skills = PlayerSkillManager::getInstance();
  for (size_t i = 0; i < names.size(); ++i) {
    auto* row = add<Node>({.at = {-6_u + 34.5_u * float(i), -33_u}});
    auto* bar = addButton(row, {.height = 16_u, .name = names[i]}, "ui/skill-bg.png", [skills] { skills->openSkillPage(); });
    bar->noPressScale = true;
    if (!ownCard) bar->disable();
    const Vec2 size = bar->size();
    row->add<Sprite>({.at = {-.26f * size.x, 0}, .height = 1.05f * size.y}, sformat("popup/playerSkills/%s.png", names[i]));
    skillLevelLabels[i] = addText(row, {.at = {.22f * size.x, 0}}, "", look(11_u).plain().within(.8f * size.y));
  }
}

void PlayerProfileCard::updateData() {
  const auto* user = UserSettings::getInstance();
  setRank(user->getRank());
  setName(user->getUsername());
  setCountry(user->getCountry());
  setPoints(user->getPoints());
  setFans(user->getSupporters());
  setWin(user->getWin());
  setLose(user->getLose());
  setDraw(user->getDraw());
  setAvg(user->getAverage());
  updateSkills();
}

void PlayerProfileCard::updateSkills() {
  const auto* skills = PlayerSkillManager::getInstance();
  for (SkillType skill : allSkills) skillLevelLabels[size_t(skill)]->text(to_string(skills->getSkillLevel(skill)));
  setFigure(UserSettings::getInstance()->getStyle(), skills->getSkillLevel(SkillType::scale));
}

// Scales the node under the figure, because the figure's idle motion was made for the size that it had at first.
void PlayerProfileCard::setFigure(const FPlayerStyle& style, int sizeLevel) {
  figure->setStyle(style);
  stand_->scale(PlayerSkillManager::getScaleFactorForLevel(std::clamp(sizeLevel, 1, topSkillLevel)));
}

void PlayerProfileCard::setName(const std::string& name) { nameLabel->text(name); }

void PlayerProfileCard::setCountry(const std::string& code) {
  flag->picture(GameManager::getCountryTexture(code));
  flag->fitHeight(18_u);
}

void PlayerProfileCard::setRank(int rank) { rankLabel->text(rank == 0 ? "-" : sformat("%i.", rank)); }
void PlayerProfileCard::setPoints(int points) { pointsLabel->text(intFormat(points)); }
void PlayerProfileCard::setFans(int fans) { fansLabel->text(intFormat(fans)); }
void PlayerProfileCard::setWin(int count) { winLabel->text(to_string(count)); }
void PlayerProfileCard::setLose(int count) { loseLabel->text(to_string(count)); }
void PlayerProfileCard::setDraw(int count) { drawLabel->text(to_string(count)); }
void PlayerProfileCard::setAvg(int average) { avgLabel->text(to_string(average)); }
