#pragma once

#include "Popup.h"

// The base of all dialog screens. Override `build` to fill `content()`. Its popup owns it, and frees it only at the end of a frame, so a
// tap may close the popup and read a member afterwards.
class PopupBase {
 public:
  using Callback = std::function<void(PopupBase*)>;
  PopupBase();
  virtual ~PopupBase();
  PopupBase(const PopupBase&) = delete;
  PopupBase& operator=(const PopupBase&) = delete;

  void setUp() {}  // define your own to take the arguments of `openPopup`
  void open();
  bool openAndForget();  // closing then deletes the screen
  void close();
  void destroy();
  void onWillClose(Callback fn) { willClose_ = std::move(fn); }
  void onClose(Callback fn) { close_ = std::move(fn); }
  void onClose(Fn fn);  // may be empty
  void onOpenCompleted(Callback fn) { openCompleted_ = std::move(fn); }

  Popup* const popup;
  Alive& alive;  // that of `popup`, renewed when it closes
  Alive& wholeLife;
  bool forgotten = false;

 protected:
  virtual void build() {}
  virtual void step(float /*dt*/) {}
  virtual void closed() {}  // isn't called when the page goes
  Node* content() const { return popup->content; }

 private:
  friend class Popup;
  explicit PopupBase(Ref<Popup> made);
  Ref<Popup> hold_;
  Callback willClose_, close_, openCompleted_;
};

template <class P, class... A>
P* openPopup(A&&... args) {
  auto* popup = new P;
  popup->setUp(std::forward<A>(args)...);
  popup->openAndForget();
  return popup;
}

// A screen of which one is open at most: a second one closes the first.
template <class P>
class OnlyPopup : public PopupBase {
 public:
  OnlyPopup() {
    closeActivePopup();
    active() = this;
  }
  ~OnlyPopup() override {
    if (active() == this) active() = nullptr;
  }
  static P* getActivePopup() { return active() && active()->popup->isOpen() ? static_cast<P*>(active()) : nullptr; }
  static void closeActivePopup() {
    if (auto* popup = getActivePopup()) popup->close();
  }
  static void setVisibleActivePopup(bool on) {
    if (auto* popup = getActivePopup()) popup->popup->setHiddenByOwner(!on);
  }

 private:
  static OnlyPopup*& active() {
    static OnlyPopup* popup = nullptr;
    return popup;
  }
};
