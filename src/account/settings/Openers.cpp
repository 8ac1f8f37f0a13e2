#include "Api.h"
#include "PopupRateGame.h"
#include "PopupScreenshot.h"
#include "PopupSettings.h"
#include "PopupVolume.h"

void openSettings() { openPopup<PopupSettings>(); }

void openRateGame() { openPopup<PopupRateGame>(); }

void openVolume(Fn closed) { openPopup<PopupVolume>()->onClose(std::move(closed)); }

void shareScreenshot(Fn opened, Fn closed) {
  auto* popup = new PopupScreenshot;
  popup->onOpenCompleted([opened = std::move(opened)](PopupBase*) { engine::fire(opened); });
  popup->onClose(std::move(closed));
  popup->setUp();
}
