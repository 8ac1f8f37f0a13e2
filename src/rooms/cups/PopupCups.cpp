#include "PopupCups.h"

#include "Api.h"
#include "CupRoom.h"
#include "PopupCupMatches.h"
#include "PopupCupWon.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/OfflineProfile.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "rooms/hosted/Api.h"
#include "store/money/Api.h"
#include "ui/CurrencyBar.h"
#include "ui/Make.h"
#include "ui/lists/CardRow.h"
#include "ui/popups/Dialogs.h"

void openCups(Fn willClose) {
  auto* list = (new PopupCups)->setUp();
  if (willClose) list->onWillClose([willClose](PopupBase*) { willClose(); });
  list->openAndForget();
}

PopupCups* PopupCups::setUp() {
  popup->fullScreen = true;
  popup->hasOverlay = false;
  popup->animated = false;
  popup->onDestroy([](Popup*) { ZebCupManager::getInstance()->advanceLadder = false; });
  return this;
}

void PopupCups::build() {
  ZebCupManager& cups = *ZebCupManager::getInstance();
  cups.customMatch = false;
  delegate()->match.roomType = leagueId::amateur;

  Sprite* background = addSlidingBackdrop(content(), "popup/zebcup/ZebCupBg.jpg", 1.98_h);
  background->pos({0, -.2_h});
  auto* frame = content()->add<Sprite>({.height = 1_h}, "popup/zebcup/ZebCupBgOverlay.png");
  if (frame->box().w < 1_w) frame->stretch(1_w, 1_h);
  const auto addTile = [this](Node* in, int cup) {
    tiles_[cup] = in->add<CupRoom>(cup);
    return tiles_[cup];
  };
  row_ = addCardRow(content(), cupCount, addTile, [this](int cup) { openPopupCupMatches(cup); });
  row_->slide(background);
  addButtons();

  const int played = std::exchange(cups.selectedCup, -1);
  row_->select(played);
  if (played >= 0 && (cups.advanceLadder || cups.returnToLadder)) openPopupCupMatches(row_->selected());
}

void PopupCups::addButtons() {
  addButton(content(), {.at = {.5_w - 30_u, .5_h - 30_u}, .height = 42.3_u, .name = "close"}, "button/close.png", [this] { close(); });
  addInfoButton(content(), {-.5_w + 15_u, -.5_h + 15_u}, Stored<bool>(Of::Account, "sawInfoCup"), tr("Offline Mode"),
                tr("You can play offline matches in this mode. Your number of fans and season ranking will not be effected."))
      ->name("info");
  auto* custom = addButton(content(), {.at = {0, .5_h - 30_u}, .height = 40_u}, "button/green-150x50.png", tr("Custom Match"),
                           [] { openRoomSettings(RoomSettingsMode::robotMatch); });
  custom->labelFitH(13_u);
  custom->label->maxWidth(custom->size().x * .85f);
  custom->setLabelOffset({0, 3_u});
  addGoldPlate(content());
}

// A hidden way to call up an advertisement: hold the second card for three seconds.
void PopupCups::step(float dt) {
  constexpr int secretCard = 1, adPlacement = 5;
  longPressFrames_ = row_->held() == secretCard ? longPressFrames_ + engine::frames(dt) : 0;
  if (longPressFrames_ < 180) return;
  row_->letGo();
  Bridge::getInstance()->showNativeAd(adPlacement);
}

void PopupCups::openPopupCupMatches(int cup) {
  ZebCupManager& cups = *ZebCupManager::getInstance();
  cups.selectedCup = cup;
  cups.returnToLadder = false;
  const int level = cups.getCupLevel();
  const int price = cups.getEntryPriceForCup(cup);
  if (cups.isCupCompleted(cup))
    openCup(cup);
  else if (level == cups.getNumberOfLevelsForCup(cup))
    completeCup(cup);
  else if (level != -1)
    openCup(cup);
  else if (price > 0)
    askForEntrance(cup, price);
  else
    unlockCup(cup);
}

void PopupCups::completeCup(int cup) {
  ZebCupManager& cups = *ZebCupManager::getInstance();
  {
    StoreTogether paidOnce;
    cups.setCupCompleted(cup, true);
    OfflineProfile::addGold(cups.getRewardForCup(cup));
  }
  CurrencyBar::updateAll();
  cups.advanceLadder = false;
  openPopup<PopupCupWon>(cup)->onClose(engine::guard(alive, [this, cup](PopupBase*) { tiles_[cup]->cupCompleted(); }));
}

void PopupCups::askForEntrance(int cup, int price) {
  if (!payable({price}, tr("You don't have enough gold to play in this cup."), true)) return;
  confirm({.title = tr("%s : %s", tr("Entrance Cost"), intFormat(price)),
           .message = tr("Are you sure you want to join this cup?"),
           .goldTitle = true},
          engine::guard(alive, [this, cup] {
            sound("purchase.wav");
            unlockCup(cup);
          }));
}

void PopupCups::unlockCup(int cup) {
  ZebCupManager& cups = *ZebCupManager::getInstance();
  cups.startedNewCup(cup);
  cups.setCupLevel(cup, 0);
  tiles_[cup]->convertStatus(true);
  openCup(cup);
}

void PopupCups::openCup(int cup) { openPopup<PopupCupMatches>(cup); }
