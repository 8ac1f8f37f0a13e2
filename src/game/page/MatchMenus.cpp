#include "MatchMenus.h"

#include "Commands.h"
#include "Match.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/SmileyNode.h"
#include "game/items/PopupSelectItems.h"
#include "rooms/cups/Api.h"
#include "ui/Make.h"
#include "ui/popups/PopupManager.h"

namespace {

// Dims the paused match, and repeats below it what a cup level asks for.
class PausePopup : public PopupBase {
 public:
  void setUp(std::string objective) {
    objective_ = std::move(objective);
    popup->closableByBackKey = false;
    popup->animated = false;
  }

 private:
  void build() override {
    if (objective_.empty()) return;
    auto* strip = content()->add<Box>(Place{.at = {-.5_w, -.5_h}}, Color{0, 0, 0, 0}, Vec2{1_w, .2_h});
    Label* text = addMessage(content(), {.at = {0, -.4_h}}, objective_, .042_h, {.95_w, .19_h});
    text->opacity(0);
    text->run(engine::fadeTo(255, .1f));
    strip->run(engine::fadeTo(255, .1f));
  }
  std::string objective_;
};

}  // namespace

void MatchMenus::connect() {
  const MatchStage& stage = match_.stage;
  SmileyNode* emotes = stage.smileyNode;

  stage.useItemMenu->onCanUse([this](const std::string&) { return canUsePower(); });
  stage.useItemMenu->onItemUsed([this](const std::string& name, int price) { usePower(name, price); });
  stage.useItemMenu->onOpen([emotes] {
    emotes->closeSmileyPanel();
    if (!emotes->buttonOnLeft) emotes->hideButton();
  });
  stage.useItemMenu->onClose([emotes] {
    if (!emotes->buttonOnLeft) emotes->showButton();
  });

  stage.menuInGame->onToggle([this](bool open) { toggled(open); });
  stage.menuInGame->onClick([this](const std::string& button, int) {
    if (button == "exit") match_.exit.exitAction();
  });

  emotes->onOpen([this] { emotesOpened(); });
  emotes->onClose([this] { emotesClosed(); });
  emotes->onSelect([this](int emote) { match_.chat.sendSmiley(emote); });
  emotes->onWrite([this] { match_.chat.openChat(); });

  if (auto* picker = stage.popupSelectItems.get()) {
    picker->onContinue(engine::guard(match_.alive, [this] { picked(); }));
    picker->onClose(engine::guard(match_.alive, [this](PopupBase*) { match_.start.onPopupSelectItemsClosed(); }));
  }
}

bool MatchMenus::canUsePower() const {
  const MatchContext& context = match_.context;
  if (!context.setup.localSimulation() && !match_.online.live()) return false;
  return context.ballInPlay && !context.matchOver && !context.menuPaused && !context.connectionPause;
}

void MatchMenus::usePower(const std::string& name, int diamondPrice) {
  MatchContext& context = match_.context;
  const MatchSetup& setup = context.setup;
  const bool fromNoStock =
      setup.tutorialMatch || (setup.cupMatch && delegate()->offline) || (setup.localSimulation() && context.has(RoomFeature::randomItem));
  ++context.powersUsed;
  if (!fromNoStock) reportPower(name, diamondPrice);
  if (setup.localSimulation()) match_.powers.offlineUseItemForPlayer(context.mySide, match::itemFromName(name));
  match_.tutorial.powerUsed();
}

void MatchMenus::reportPower(const std::string& name, int diamondPrice) {
  if (match::itemFromName(name) == match::Item::MoveReverse) match_.powers.moveReverseTimer = 10;
  Body use{{"item", name}, {"diamondPrice", diamondPrice}};
  if (match_.context.onlineRunning) use.add("t", match_.online.usePowerup(name));
  SocketTCP* line = match_.context.setup.localSimulation() ? nullptr : delegate()->matchSocket;
  tell(command::usePower, use, {.once = true, .via = line});
  Bridge::getInstance()->reportGAIEvent(diamondPrice < 1 ? "Use Item" : "Use Item Diamond", name, "");
}

void MatchMenus::toggled(bool open) {
  MatchContext& context = match_.context;
  const MatchStage& stage = match_.stage;
  match_.exit.closeConfirm();
  closePausePopup();

  const bool pauses = context.setup.cupMatch || (context.setup.tutorialMatch && stage.menuInGame->visible());
  if (pauses && !context.matchOver) {
    context.menuPaused = open;
    const std::string& objective = context.objective().composedText;
    if (open && (context.setup.tutorialMatch || !objective.empty())) pausePopup_ = openPopup<PausePopup>(objective);
  }

  const auto& popups = PopupManager::getInstance()->openStack();
  highestUnderMenu_ = popups.empty() ? 0 : popups.back()->z();

  if (!stage.smileyNode->buttonOnLeft) return;
  if (open)
    stage.smileyNode->hideButton();
  else
    stage.smileyNode->showButton();
}

// Whether a popup has opened since the settings menu did. The back key closes it first, although the menu is drawn above it.
bool MatchMenus::coveredByOwnPopup() const {
  const auto& popups = PopupManager::getInstance()->openStack();
  if (!match_.stage.menuInGame->isOpen() || popups.empty()) return false;
  return popups.back()->closableByBackKey && popups.back()->z() > highestUnderMenu_;  // not a result, which opens by itself
}

void MatchMenus::back() {
  MenuInGame* menu = match_.stage.menuInGame;
  const auto& popups = PopupManager::getInstance()->openStack();
  if (menu->visible() && !coveredByOwnPopup()) return menu->toggle();
  if (!popups.empty() && popups.back()->closableByBackKey) popups.back()->close();
}

bool MatchMenus::closeLatest() {
  SmileyNode* emotes = match_.stage.smileyNode;
  MenuInGame* settings = match_.stage.menuInGame;
  MenuInGameUseItem* powers = match_.stage.useItemMenu;
  if (emotes->visible() && emotes->panelOpen)
    emotes->closeSmileyPanel();
  else if (settings->visible() && settings->isOpen() && !coveredByOwnPopup())
    settings->toggle();
  else if (PopupManager::getInstance()->closeLastPopup())
    return true;
  else if (powers->visible() && powers->isOpen() && powers->canOpen())
    powers->close();
  else
    return false;
  return true;
}

void MatchMenus::closePausePopup() {
  if (pausePopup_) pausePopup_->close();
}

void MatchMenus::emotesOpened() {
  const MatchStage& stage = match_.stage;
  stage.smileyNode->dimWriting(!match_.chat.takesLines());
  if (stage.useItemMenu->isOpen()) {
    stage.useItemMenu->close();
    reopenItemsMenu_ = true;
  }
  if (stage.menuInGame->isOpen() && !stage.smileyNode->buttonOnLeft) stage.menuInGame->close();
}

void MatchMenus::emotesClosed() {
  MenuInGameUseItem* powers = match_.stage.useItemMenu;
  if (!reopenItemsMenu_ || !powers->canOpen()) return;
  reopenItemsMenu_ = false;
  powers->open();
}

void MatchMenus::picked() {
  const std::vector<std::string>& items = match_.stage.popupSelectItems->selectedItems;
  if (match_.context.setup.localSimulation())
    match_.context.selectedItems = items;
  else
    match_.link.tell(command::pickPowers, {{"items", items}});
}
