#pragma once

#include <vector>

#include "PopupBase.h"

// The open popups from oldest to latest, and which page each one was made on.
class PopupManager {
 public:
  static PopupManager* getInstance();
  bool closeLastPopup();                                        // the back key's first stop; false: none is open
  bool hasActiveFullscreenPopup(Popup* popup = nullptr) const;  // above this one; null: any
  void closeAllPopups(int page);                                // of the page that is running now, when its number is this
  void closePopupsOf(const Node* page);                         // a leaving page's own

  void newPopup(PopupBase* holder);
  void removePopup(PopupBase* holder);
  void popupOpened(Popup* popup);
  void popupClosed(Popup* popup);
  const std::vector<Popup*>& openStack() const { return openStack_; }

 private:
  struct PopupData {
    PopupBase* popupBase;
    const Node* page;
    int pageState;
  };
  std::vector<Popup*> openStack_;
  std::vector<PopupData> popups_;
};
