// The store's page: the tab bar, the row of the current tab, the balances, and the button that fits the tile in the centre.
#include <optional>

#include "Api.h"
#include "ConsumableTab.h"
#include "CosmeticTab.h"
#include "ItemRow.h"
#include "StoreData.h"
#include "StorePurchase.h"
#include "StoreScrollPanel.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Page.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "game/stadium/Api.h"
#include "net/SocketTCP.h"
#include "progress/events/Api.h"
#include "progress/wheel/Api.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "ui/Counters.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/PopupManager.h"

using namespace engine;

namespace {

float rowCentre() { return 45_u; }

const TabInfo* infoOf(StoreTab tab) {
  for (const TabInfo& info : storeTabs)
    if (info.tab == tab) return &info;
  return nullptr;
}

StoreTab tabOf(const ItemKind& kind) {
  for (const TabInfo& info : storeTabs)
    if (info.kind && kind.is(info.kind)) return info.tab;
  return StoreTab::Head;
}

class StorePage : public Page {
 protected:
  void build() override;
  void entered() override;
  void step(float dt) override;
  void onBack() override { delegate()->gotoCurrentGameModeScene(true); }

 private:
  StoreTab startTab() const;
  void addRow();
  void addActionButtons();
  void addCornerButtons();
  void addBalances();

  void refresh();
  void choose(const TabInfo& tab);
  void updateNav();
  void openTab();
  std::unique_ptr<TabTiles> makeTiles();
  bool sellsSpecialProducts() const { return currentTab == StoreTab::X2 || currentTab == StoreTab::Stadium; }

  void onItemSelected(const StoreOffer& selected);
  void updateWatchButton();
  void updateGold();
  void putOn(const ItemKind& kind, int id);
  void use();
  void explain();
  void onPurchased(const StoreOffer& bought);
  void popTick();
  PurchaseOutcomes outcomes();

  Outfit outfit_ = Outfit::stored();
  StoreData data;
  StoreTab currentTab = StoreTab::Head;
  StoreOffer offer;
  Alive tabSwitch_ = Alive::under(alive);
  std::string lastPack_;  // its key
  int lastBoughtX2 = 0;
  int lastBoughtStadium = 0;
  bool glassesOverMask = false;
  bool tickIsDue_ = false;  // the tick pops up when the tab opens again
  bool wheelIsOpen_ = false;

  StoreScrollPanel* tabBar = nullptr;
  ItemRow* row = nullptr;
  Node* pointer_ = nullptr;  // under the tile in the centre: one of the next three
  Sprite* selectedArrow = nullptr;
  Sprite* discountArrow = nullptr;
  ButtonImageWithText* infoButton = nullptr;
  Sprite* centerBg = nullptr;
  Sprite* tick = nullptr;
  ButtonImage* newItemLeftArrow = nullptr;
  ButtonImage* newItemRightArrow = nullptr;
  ButtonImageWithText* purchaseButton = nullptr;
  ButtonImageWithText* watchButton = nullptr;
  ButtonImageWithText* useButton = nullptr;
  ButtonImageWithText* goldDisplay = nullptr;
  ButtonImageWithText* diamondDisplay = nullptr;
  std::optional<Busy> entering_;
};

// ---- Layout

void StorePage::build() {
  AudioManager::getInstance()->stopBackgroundMusic();
  currentTab = startTab();
  cover(content()->add<Sprite>("page/com/bg.jpg"));
  addRow();
  tabBar = content()->add<StoreScrollPanel>({.at = {-.5_w, 0}}, [this](const TabInfo& tab) { choose(tab); });
  addActionButtons();
  addCornerButtons();
  addBalances();
  tick = content()->add<Sprite>({.at = {rowCentre(), 80_u}, .name = "tick"}, "page/store/tick.png");
  tick->opacity(0);

  hearWheel([this](float amount, Vec2 at) {
    if (!PopupManager::getInstance()->openStack().empty()) return;
    if (StoreScrollPanel::covers(at))
      tabBar->wheel(amount);
    else
      row->onWheel(amount);
  });
  SpecialProductManager::getInstance()->onDataReceived(alive, [this] {
    if (sellsSpecialProducts()) row->refill();
  });
  SpecialProductManager::getInstance()->getSpecialProductData(false);
  entering_ = Busy();
}

StoreTab StorePage::startTab() const {
  const auto& params = delegate()->pageParams;
  const std::string wanted = params.contains("Nav") ? params.at("Nav") : "";
  if (wanted == "X2" && delegate()->featureOn("boosts")) return StoreTab::X2;
  if (wanted == "Discount") return StoreTab::Discount;
  if (outfit_.worn.kombin > 0) return StoreTab::Combine;
  return outfit_.wearsMask() ? StoreTab::Mask : StoreTab::Head;
}

void StorePage::addRow() {
  centerBg = content()->add<Sprite>({.at = {rowCentre(), -70_u}, .anchor = corner::bottom, .height = 230_u}, "page/store/bg-center.png");
  row = content()->add<ItemRow>({.at = {rowCentre(), -70_u}, .name = "row"});
  row->onItemSelected = [this](const StoreOffer& selected) { onItemSelected(selected); };

  pointer_ = content()->add<Node>({.hidden = true});
  selectedArrow = pointer_->add<Sprite>({.height = 33.5_u}, "page/store/selected-arrow.png");
  discountArrow = pointer_->add<Sprite>({.at = {0, -5_u}, .hidden = true});
  infoButton = addButton(pointer_, {.height = 33.5_u, .name = "info"}, "page/store/selected-arrow.png", "?", [this] { explain(); });
  infoButton->labelFitH(15_u);
  infoButton->setLabelOffset({0, -3_u});

  auto addArrow = [this](int side, float x) {
    auto* arrow = addButton(content(), {.at = {x, .3_h}, .height = 30_u, .hidden = true, .name = side < 0 ? "new left" : "new right"},
                            "page/store/newItemBadge2.png", [this, side] { row->bringToCentre(row->nearestNew(side)); });
    arrow->image->flip(side < 0);
    return arrow;
  };
  newItemLeftArrow = addArrow(-1, -.5_w + 117.5_u);
  newItemRightArrow = addArrow(1, .5_w - 27.5_u);
}

void StorePage::addActionButtons() {
  const float scale = getSceneScale();
  auto addAction = [&](const char* name, const char* picture, Fn tap) {
    const Place place{.at = {.5_w - scale * 60_u, -135_u}, .height = scale * 34_u, .hidden = true, .name = name};
    auto onOffer = [this, tap = std::move(tap)] {
      row->settle();  // or another tile would come to the centre behind the question
      tap();
    };
    auto* button = addButton(content(), place, picture, tr(name), onOffer);
    button->labelFitH(scale * 15_u);
    button->label->maxWidth(scale * .25_h);
    return button;
  };
  purchaseButton = addAction("Purchase", "button/orange-150x50.png", [this] {
    tick->stopActions();
    tick->opacity(0);
    purchaseOffer(offer, outcomes());
  });
  watchButton = addAction("Watch", "button/blue-150x50.png", [this] { watchVideoFor(offer, outcomes()); });
  watchButton->setLabelShadowColor({96, 206, 244, 125});
  useButton = addAction("Use", "button/orange-150x50.png", [this] { use(); });
}

void StorePage::addCornerButtons() {
  Node* corner = content()->add<Node>({.at = {-.5_w + 115_u, -135_u}, .scale = getSceneScale()});
  addButton(corner, {.height = 43.2_u, .name = "exit"}, "button/exit.png", [this] { onBack(); });
  if (delegate()->featureOn("wheel")) addWheelButton(corner, {.at = {45_u, 0}}, 43.2_u);
}

void StorePage::addBalances() {
  auto addDisplay = [this](const char* name, const char* picture, float x) {
    auto* display = content()->add<ButtonImageWithText>({.at = {x, 144.25_u}, .name = name}, picture, "", "forcetogrobold");
    display->fitH(47.5_u);
    display->label->style(look(12_u, ink::white, "forcetogrobold").shaded({20, 20, 20, 125}, {1_u, -1_u}).within(52_u));
    display->setLabelOffset({14_u, -1_u});
    return display;
  };
  goldDisplay = addDisplay("gold", "page/store/bg-gold-new.png", .5_w - 56_u);
  diamondDisplay = addDisplay("diamonds", "page/store/bg-diamond.png", .5_w - 166_u);
  GameManager::goldOpensMarket(goldDisplay);
  diamondDisplay->disable();
  updateGold();
}

void StorePage::updateGold() {
  goldDisplay->setText(intFormat(UserSettings::getInstance()->getGold()));
  diamondDisplay->setText(intFormat(UserSettings::getInstance()->getDiamond()));
}

void StorePage::step(float) {
  if (std::exchange(delegate()->storeNeedsRefresh, false)) updateGold();
  const bool wheelWasOpen = std::exchange(wheelIsOpen_, PopupFortuneWheel::isActive());
  if (wheelWasOpen && !wheelIsOpen_) {  // a spin may cost diamonds, and win an item of this row
    updateGold();
    row->refill();
  }
  newItemLeftArrow->visible(row->nearestNew(-1) >= 0);
  newItemRightArrow->visible(row->nearestNew(1) >= 0);
}

// ---- Tabs

void StorePage::entered() {
  delegate()->mainSocket->connectToLobby({});
  refresh();
  entering_.reset();
}

void StorePage::refresh() {
  data.refresh([this] {
    StoreDiscountManager::getInstance()->discountsSeen();
    updateNav();
  });
}

void StorePage::choose(const TabInfo& tab) {
  if (tab.tab == currentTab) return;
  glassesOverMask = tab.tab == StoreTab::Gozluk && outfit_.wearsMask();
  currentTab = tab.tab;
  Bridge::getInstance()->reportGAIEvent("Store", tab.analytics, "");
  if (sellsSpecialProducts() && !data.specialListLoaded())
    refresh();
  else
    updateNav();
}

void StorePage::updateNav() {
  row->stopMoving();
  tabBar->dimButtons();
  tabBar->updateNewItemBadges();
  tabSwitch_.renew();
  after(tabSwitch_, .1f, [this, overlay = Busy()]() mutable {
    overlay.end();
    openTab();
  });
}

std::unique_ptr<TabTiles> StorePage::makeTiles() {
  const int wanted = std::atoi(std::exchange(delegate()->pageParams["item"], "0").c_str());
  switch (currentTab) {
    case StoreTab::Ozel:
      return std::make_unique<PowerPackTab>(lastPack_);
    case StoreTab::X2:
      return std::make_unique<SpecialProductTab>(currentTab, data.boosters, lastBoughtX2 > 0 ? lastBoughtX2 : wanted);
    case StoreTab::Stadium:
      return std::make_unique<SpecialProductTab>(currentTab, data.stadiumItems, lastBoughtStadium);
    case StoreTab::Discount:
      return std::make_unique<CosmeticTab>(outfit_);
    default:
      return std::make_unique<CosmeticTab>(*infoOf(currentTab), outfit_);
  }
}

void StorePage::openTab() {
  const bool plinths = sellsSpecialProducts() || currentTab == StoreTab::Ozel;
  const float lowered = plinths ? .035_h : 0;
  centerBg->visible(!plinths);
  pointer_->visible(true);
  pointer_->pos({rowCentre(), -98_u - lowered});
  tabBar->showCurrent(currentTab);
  row->show(makeTiles(), -9_u - lowered);

  if (std::exchange(tickIsDue_, false)) {
    popTick();
    // Packs are bought without a question, so the second of two quick taps would buy another.
    purchaseButton->disabled = true;
    after(alive, 1, [this] { purchaseButton->disabled = false; });
  }
  // If the tab's list hasn't come yet, fetch again later. Every catalogue has heads, so without any it hasn't come.
  const bool listHasCome = sellsSpecialProducts() ? data.specialListLoaded() : !QXAssetManager::getInstance()->storeItems["head"].empty();
  if (!listHasCome) after(tabSwitch_, 5, [this] { refresh(); });
  if (std::exchange(glassesOverMask, false))
    DialogSimpleAlert::show(tr("You have a mask"), tr("Masks and glasses can not be weared at the same time."));
}

// ---- The tile in the centre

void StorePage::onItemSelected(const StoreOffer& selected) {
  offer = selected;
  if (offer.tab == StoreTab::Ozel) lastPack_ = offer.product.key;
  purchaseButton->visible(offer.step == StoreOffer::Step::Buy);
  watchButton->visible(offer.step == StoreOffer::Step::Watch);
  useButton->visible(offer.step == StoreOffer::Step::Use);
  if (watchButton->visible()) updateWatchButton();
  tabBar->updateNewItemBadges();

  infoButton->visible(offer.tab == StoreTab::Ozel || offer.tab == StoreTab::Stadium);
  discountArrow->visible(offer.tab == StoreTab::Discount);
  selectedArrow->visible(!infoButton->visible() && !discountArrow->visible());
  if (discountArrow->visible()) {
    discountArrow->picture(
        sformat("page/store/selected-discount-arrows/arrow-%s.png", offer.kind->is("mask") ? "maske" : offer.kind->word));
    discountArrow->fitHeight(39_u);
  }
}

void StorePage::updateWatchButton() {
  const int wait = PurchaseManager::getInstance()->nextVideoTime();
  auto ready = [this] { watchButton->setText(tr("Watch")); };
  if (wait > 0) return countdown(watchButton->label, Deadline::in(wait), timeIn::shortUnits, ready);
  stopCountdown(watchButton->label);
  ready();
}

void StorePage::putOn(const ItemKind& kind, int id) {
  if (kind.is("head")) outfit_.showFace();
  outfit_.wear(kind, id);
  outfit_.saveCharacter(kind);
}

void StorePage::use() {
  putOn(*offer.kind, offer.item.id);
  updateNav();
}

void StorePage::explain() { DialogSimpleAlert::show(offer.product.title, offer.product.description); }

PurchaseOutcomes StorePage::outcomes() {
  auto videoCounted = [this](const StoreOffer& watched) {
    updateWatchButton();
    if (offer.item == watched.item && row->focusedTile()) CosmeticTab::showVideoProgress(row->focusedTile(), watched.item);
  };
  return {.bought = guard(alive, [this](const StoreOffer& bought) { onPurchased(bought); }),
          .videoCounted = guard(alive, videoCounted),
          .unsure = guard(alive, [this] { refresh(); })};
}

void StorePage::onPurchased(const StoreOffer& bought) {
  if (bought.tab == StoreTab::X2)
    lastBoughtX2 = bought.index;
  else if (bought.tab == StoreTab::Stadium)
    lastBoughtStadium = bought.index;
  else
    EventManager::getInstance()->checkIfCompletedEvent(EventManager::PurchaseItem);

  if (bought.kind) {
    currentTab = tabOf(*bought.kind);
    putOn(*bought.kind, bought.item.id);
  }
  sound("purchase.wav");
  // A tick confirms a pack, which changes only a small number on the screen, and the whole stadium, which changes nothing there.
  const bool wholeStadium = bought.tab == StoreTab::Stadium && StadiumItem(bought.index) == StadiumItem::bundle;
  tickIsDue_ = bought.tab == StoreTab::Ozel || wholeStadium;
  refresh();
}

void StorePage::popTick() {
  const float size = 40_u / tick->size().y;
  tick->stopActions();
  tick->scale(size / 4);
  tick->run(sequence(together(fadeTo(255, 1, ease::expoOut), scaleTo(size, 1, ease::expoOut)),
                     together(fadeTo(0, .6f, ease::expoOut), scaleTo(size / 4, .4f, ease::expoOut))));
}

}  // namespace

Ref<Node> Store::createScene() { return make<StorePage>(); }
