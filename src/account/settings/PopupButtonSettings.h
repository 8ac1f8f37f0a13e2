#pragma once

#include <optional>

#include "ControlsLayout.h"
#include "game/stadium/Api.h"
#include "ui/popups/PopupBase.h"

class ButtonImage;

// The editor of the match's on-screen controls, over an empty stadium. The layout is stored when it ends.
class PopupButtonSettings : public PopupBase {
 public:
  void setUp();

 private:
  struct Drag {
    Sprite* button;
    int finger;
    float grabOffset, fingerX;
    bool moved = false;
    bool movingRight = false;
  };

  void build() override;
  void step(float dt) override;
  void addBackdrop();
  void addHeader();
  void addTools(Node* header);
  void addControls();
  float ctns(float screenX) const;  // in the space of the controls
  void save();

  bool onTouchBegan(const Touch& touch);
  void onTouchMoved(const Touch& touch);
  void onTouchEnded(const Touch& touch);
  void follow(float dt);
  void toggleTheme();
  void setSmileyButtonPosition();
  void showSaving();
  void vibrate();  // until a newcomer touches a button
  void endVibration();

  Stadium* stadium_ = nullptr;
  Node* controls_ = nullptr;
  GameButtons buttons_{};
  std::optional<ControlsLayout> layout_;
  std::optional<Drag> drag_;
  ButtonImage *reset_ = nullptr, *swap_ = nullptr, *theme_ = nullptr, *smiley_ = nullptr;
  Sprite* saving_ = nullptr;
  bool smileyOnLeft_ = true;
  bool firstTime_ = false;
};
