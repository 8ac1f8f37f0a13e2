#pragma once

#include <string>
#include <vector>

#include "core/Words.h"

struct FPlayerStyle;

// The match page, as pages and the application call it.
class Game {
 public:
  static Ref<Node> createScene();
  static void DEACTIVATE();                  // the page is being left
  static void enteredBackground();           // pauses a local match
  static void justCameBackFromBackground();  // ends a robot match that stood still for too long
};

// One entry of an item catalogue.
struct FGameItemInfo {
  std::string key;  // "freeze", "x2_gold"
};
const std::vector<FGameItemInfo>& gameItems();          // super powers
const std::vector<FGameItemInfo>& boosterItems();       // what doubles gold, fans and the like
const std::vector<FGameItemInfo>& stadiumStoreItems();  // what stands in a stadium

class PlayerSkillManager {
 public:
  static PlayerSkillManager* getInstance();
  void fetchData(Fn done = {});
};

class PopupPlayerSkills {
 public:
  static PopupPlayerSkills* getActivePopup();  // null: not open
  void updateData();
};
