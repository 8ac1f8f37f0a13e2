#pragma once

#include "Api.h"
#include "ui/popups/PopupBase.h"

// One skill's dialog: it explains the skill and offers to start its upgrade, or counts a running one down and offers to
// skip the wait. It sends nothing itself.
class PopupSkipWaiting : public PopupBase {
 public:
  enum class Variant { Start, Waiting };
  void setUp(SkillType skill, Variant variant, Fn chosen);  // `chosen` runs when the dialog's button is tapped

 protected:
  void build() override;

 private:
  void addCountdown(Rect panel);
  void addAction(Rect panel);

  SkillType skill_{};
  bool waiting_ = false;
  Fn chosen_;
};
