#pragma once

#include <functional>

#include "core/Words.h"

// The shell of a dialog: the dark layer behind it, a container that springs open, and the content, built anew at
// every opening. It takes every touch that its content doesn't take.
class Popup : public Node {
 public:
  using Callback = std::function<void(Popup*)>;
  enum class Rank {
    usual,
    awaited,  // somebody waits for the answer
    vital,    // the player's only way on: `closeAllPopups` spares it, and it goes only with its page
  };
  static constexpr int darkness = 200;  // opacity of the overlay
  Popup();
  ~Popup() override;

  void open();
  void close();
  void destroy();
  bool isOpen() const { return opened; }
  bool isOpenComplete() const { return openComplete; }
  int priorityForElements() const { return priority - 2; }
  void showOverlay();
  void hideOverlay();
  Rank rank() const { return rank_; }
  bool vital() const { return rank_ == Rank::vital; }
  void rank(Rank rank);                // popups of a lower rank never cover it, even if they open later
  void setHiddenByOwner(bool hidden);  // an open popup shows when it is neither hidden nor covered by a full-screen one
  static void onPageChanged();         // the touch levels begin anew
  static int darkUntilNow();           // opacity of an overlay that was hidden in this frame; 0 = none was

  void onBuild(Callback fn) { build_ = std::move(fn); }
  void onUpdate(std::function<void(Popup*, float dt)> fn) { update_ = std::move(fn); }
  void onOpenComplete(Callback fn) { openComplete_ = std::move(fn); }
  void onClose(Callback fn) { close_ = std::move(fn); }
  void onDestroy(Callback fn) { destroy_ = std::move(fn); }

  bool fullScreen = false;  // hides the popups beneath and the page's content
  bool closableByBackKey = true;
  Fn onBackKey{};          // what it does instead of closing
  bool endsTyping = true;  // off if the text field in use lies above the popup
  bool silent = false;     // no opening sound
  bool hasOverlay = true;
  bool animated = true;    // grows from 0
  bool pageStyle = false;  // shrinks from 1.35 instead, without overlay and sound; goes with `fullScreen`
  bool opened = false;
  bool openComplete = false;
  Node* content = nullptr;
  Node* container = nullptr;
  Box* overlay = nullptr;
  int priority = 0;
  Alive wholeLife;  // for a `Weak`: `alive` is renewed at every closing, this one isn't

 protected:
  void update(float dt) override;

 private:
  friend class PopupBase;
  void comeUp();
  void takeLevel();
  void springOpen();
  void leaveStack();
  void shut();
  void openingDone();
  void checkVisible();

  Callback build_, openComplete_, close_, destroy_;
  std::function<void(Popup*, float)> update_;
  class PopupBase* owner_ = nullptr;
  Rank rank_ = Rank::usual;
  bool hiddenByOwner_ = false;
  bool building_ = false;
  bool closeWhenBuilt_ = false;
  bool destroyed_ = false;
};
