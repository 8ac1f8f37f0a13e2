#pragma once

#include <vector>

#include "PopupBase.h"

// The open popups from oldest to latest, and the page that each popup was made on.
class PopupManager {
 public:
  static PopupManager* getInstance();
  bool closeLastPopup();                                              // the back key's first stop; false: none is open
  bool hasActiveFullscreenPopup(const Popup* popup = nullptr) const;  // above this one; null: any
  void closeOpenPopups();                                             // the running page's, but for vital ones
  void closeAllPopups(int page);                                      // does nothing unless `page` is the running page's number
  void closePopupsOf(const Node* page);                               // a leaving page's own, never those that the next one has opened

  void newPopup(PopupBase* holder);
  void removePopup(PopupBase* holder);
  void popupOpened(Popup* popup);
  void popupClosed(Popup* popup);
  const std::vector<Popup*>& openStack() const { return openStack_; }

  engine::Alive wanted;  // guards late replies that open a popup: `closeOpenPopups` drops them

 private:
  struct PopupData {
    PopupBase* popupBase;
    const Node* page;
    int64_t number;
  };
  void destroyPopupsOf(const Node* page, bool vitalToo);

  std::vector<Popup*> openStack_;
  std::vector<PopupData> popups_;
  int64_t made_ = 0;
};
