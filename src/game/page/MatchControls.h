#pragma once

#include <array>
#include <optional>

#include "Api.h"
#include "Input.h"

// Turns touches and keys into presses of the five controls, for the device's own match or the match client.
class MatchControls {
 public:
  explicit MatchControls(Match& match) : match_(match) {}
  void createGameButtons();
  void listen();
  void onKey(int code, bool pressed);
  void onButton(Button button, bool pressed);

  void dim();    // the buttons no longer react
  void light();  // all that the cup's objective allows
  void fadeOut();
  void faceGoal();  // turns the pictures of jump and kicks to the opponent's goal
  void mirrorDirections(bool reversed);
  void steer();  // on the device, before each step

  GameButtons buttons;
  bool scheduledJump = false;  // pressed while falling: made on landing

 private:
  struct Control {
    Rect area{};  // in the buttons' layer
    std::optional<int> finger{};
    bool keyHeld = false;
  };
  Control& control(Button button) { return controls_[size_t(button) - 1]; }
  Sprite* sprite(Button button) const { return buttons.all()[size_t(button) - 1]; }
  bool active() const;
  bool allowed(Button button) const;
  float middle() const;
  void measureAreas();

  bool onTouchBegan(const Touch& touch);
  void onTouchMoved(const Touch& touch);
  void onTouchEnded(const Touch& touch);
  void controlKey(Button button, bool pressed);
  void press(Button button);

  Match& match_;
  Node* layer_ = nullptr;
  std::array<Control, 5> controls_{};
  std::optional<Button> direction_;  // that is held
};
