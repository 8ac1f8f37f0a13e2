#include "PopupManager.h"

#include <algorithm>

#include "core/Delegate.h"
#include "core/GameManager.h"

PopupManager* PopupManager::getInstance() {
  static auto* instance = new PopupManager;
  return instance;
}

void PopupManager::newPopup(PopupBase* holder) { popups_.push_back({holder, engine::page(), ++made_}); }

void PopupManager::removePopup(PopupBase* holder) {
  std::erase_if(popups_, [&](const PopupData& entry) { return entry.popupBase == holder; });
}

void PopupManager::popupOpened(Popup* popup) { openStack_.push_back(popup); }

void PopupManager::popupClosed(Popup* popup) { std::erase(openStack_, popup); }

bool PopupManager::closeLastPopup() {
  if (openStack_.empty()) return false;
  if (!std::ranges::all_of(openStack_, &Popup::closableByBackKey)) return true;
  Popup* front = openStack_.back();
  if (front->onBackKey)
    engine::fire(front->onBackKey);
  else
    front->close();
  return true;
}

bool PopupManager::hasActiveFullscreenPopup(const Popup* popup) const {
  for (size_t i = openStack_.size(); i-- > 0 && openStack_[i] != popup;)
    if (openStack_[i]->fullScreen) return true;
  return false;
}

// Popups opened with `openAndForget` are destroyed without `onClose`, as at a page change. The others are closed: their owners keep them.
void PopupManager::closeOpenPopups() {
  wanted.renew();
  std::vector<engine::Weak<PopupBase>> open;
  for (const PopupData& entry : popups_)
    if (const Popup* popup = entry.popupBase->popup; entry.page == engine::page() && popup->isOpen() && !popup->vital())
      open.emplace_back(entry.popupBase);
  for (const auto& popup : open) {
    if (!popup) continue;  // it went with another
    if (popup->forgotten)
      popup->destroy();
    else
      popup->close();
  }
}

void PopupManager::closeAllPopups(int page) {
  if (page == delegate()->pageState) destroyPopupsOf(engine::page(), false);
}

void PopupManager::closePopupsOf(const Node* page) { destroyPopupsOf(page, true); }

void PopupManager::destroyPopupsOf(const Node* page, bool vitalToo) {
  GameManager::getInstance()->adCounter = 0;
  const int64_t latest = made_;
  while (true) {  // a popup that goes may take others along, or open one
    auto entry =
        std::ranges::find_if(popups_, [&](const PopupData& p) { return p.page == page && (vitalToo || !p.popupBase->popup->vital()); });
    if (entry == popups_.end()) return;
    Popup* popup = entry->popupBase->popup;
    if (entry->number > latest) popup->onDestroy({});  // a question that asks again when refused would never end
    popups_.erase(entry);
    popup->destroy();
  }
}
