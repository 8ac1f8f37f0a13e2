#pragma once

#include "ui/popups/PopupBase.h"

// One of the two notices about the player's data. In English, as they were agreed upon.
class PopupUserConsent : public PopupBase {
 public:
  enum Notice { Terms = 1, Consent = 2 };
  PopupUserConsent* setUp(Notice notice);

 protected:
  void build() override;

 private:
  void addBody(Vec2 panel);
  void addLinks(Vec2 panel, float y);
  void addAnswer(float x, const char* picture, std::string words, Fn tap);
  Notice notice_ = Terms;
};
