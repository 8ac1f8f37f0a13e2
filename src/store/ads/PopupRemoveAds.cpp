#include "PopupRemoveAds.h"

#include "core/Delegate.h"
#include "store/money/Api.h"
#include "store/money/IAPManager.h"
#include "store/money/Paying.h"
#include "ui/Make.h"
#include "ui/popups/Dialogs.h"

void PopupRemoveAds::build() {
  Node* in = content();
  const DialogFrame frame = dialogBody(this, tr("Remove Ads"), {.panel = "popup/com/bg-400x219.png", .height = 219_u, .closeButton = true});
  frame.title->pos({0, 70_u});
  frame.title->style(look(20_u, ink::peach).within(300_u));

  const std::string price = IAPManager::getProductPrice(IAPManager::getDiamondPacketId(1, 0));
  addMessage(in, {.at = {0, 10_u}}, tr("Purchase any diamond packet with a price equal to or over %s to disable ads.", price), 17_u,
             {360_u, 75_u});

  const bool restore = delegate()->restoreOption;
  if (restore)
    addButton(in, {.at = {-100_u, -56_u}, .height = 50_u}, "button/orange-150x50.png", tr("Restore"),
              [] { IAPManager::getInstance()->restorePurchases(); });
  addButton(in, {.at = {restore ? 100_u : 0, -56_u}, .height = 50_u}, "button/green-150x50.png", tr("Purchase"), [this] {
    close();
    openMarketSoon();
  });
  engine::after(alive, .5f, [this] { askWhetherRemoved(); });
}

void PopupRemoveAds::askWhetherRemoved() {
  askSpending(engine::page()->alive, [](const Json& spending) {
    if (spending.flag("removeAds")) delegate()->page("Modes", true);
  });
}
