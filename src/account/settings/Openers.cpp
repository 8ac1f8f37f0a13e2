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
  // Takes the rank of the popup in front, because a match's menu can be tapped while a question is open, and that would cover this popup.
  volume->popup->rank(PopupManager::getInstance()->openStack().back()->rank());
  volume->onClose(std::move(closed));
}

void shareScreenshot(Fn opened, Fn closed) {
  auto* popup = new PopupScreenshot;
  popup->onOpenCompleted([opened = std::move(opened)](PopupBase*) { engine::fire(opened); });
  popup->onClose(std::move(closed));
  popup->setUp();
}
