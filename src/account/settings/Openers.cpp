#include "Api.h"
#include "PopupRateGame.h"
#include "PopupScreenshot.h"
#include "PopupSettings.h"
#include "PopupVolume.h"

void openSettings() { openPopup<PopupSettings>(); }

void openRateGame() { openPopup<PopupRateGame>(); }

void openVolume(Fn closed) {
  openPopup<PopupVolume>()->onClose([closed = std::move(closed)](PopupBase*) { engine::fire(closed); });
}

void shareScreenshot(Fn opened, Fn closed) {
  auto* popup = new PopupScreenshot;
  popup->onOpenCompleted([opened = std::move(opened)](PopupBase*) { engine::fire(opened); });
  popup->onClose([closed = std::move(closed)](PopupBase*) { engine::fire(closed); });
  popup->setUp();
}
