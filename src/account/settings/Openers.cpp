#include "Api.h"
#include "PopupRateGame.h"
#include "PopupScreenshot.h"
#include "PopupSettings.h"
#include "PopupVolume.h"
#include "ui/popups/PopupManager.h"

void openSettings() { openPopup<PopupSettings>(); }

void openRateGame() { openPopup<PopupRateGame>(); }

void openVolume(Fn closed) {
  auto* volume = openPopup<PopupVolume>();
  // The menu of a match is within reach even while a question is open, which would hide what it opens.
  volume->popup->rank(PopupManager::getInstance()->openStack().back()->rank());
  volume->onClose(std::move(closed));
}

void shareScreenshot(Fn opened, Fn closed) {
  auto* popup = new PopupScreenshot;
  popup->onOpenCompleted([opened = std::move(opened)](PopupBase*) { engine::fire(opened); });
  popup->onClose(std::move(closed));
  popup->setUp();
}
