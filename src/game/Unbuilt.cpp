#include "Api.h"
#include "core/PlainPage.h"

Ref<Node> Game::createScene() { return engine::make<PlainPage>("Game"); }
void Game::DEACTIVATE() {}
void Game::enteredBackground() {}
void Game::justCameBackFromBackground() {}

PlayerSkillManager* PlayerSkillManager::getInstance() {
  static auto* instance = new PlayerSkillManager;
  return instance;
}
void PlayerSkillManager::fetchData(Fn done) {
  if (done) engine::post(std::move(done));
}

PopupPlayerSkills* PopupPlayerSkills::getActivePopup() { return nullptr; }
void PopupPlayerSkills::updateData() {}

namespace {
std::vector<FGameItemInfo> catalogue(std::initializer_list<const char*> keys) {
  std::vector<FGameItemInfo> items;
  for (const char* key : keys) items.push_back({key});
  return items;
}
}  // namespace

const std::vector<FGameItemInfo>& gameItems() {
  static const auto items = catalogue({"explodeBall", "playerup", "freeze", "movereverse", "goalsmall", "powershot", "goallarge",
                                       "invisibility", "ballfreeze", "clone", "plustime"});
  return items;
}

const std::vector<FGameItemInfo>& boosterItems() {
  static const auto items = catalogue({"x2_gold", "x2_supporter", "x2_point", "combined_ticket", "extra_power"});
  return items;
}

const std::vector<FGameItemInfo>& stadiumStoreItems() {
  static const auto items =
      catalogue({"stadiumDrum", "stadiumTourch", "stadiumFlag", "stadiumBanner", "stadiumNameTag", "stadiumJersey", "stadiumBundle"});
  return items;
}
