// The top of a team's full-screen popups: a row of buttons in the right corner, and a banner with crest and title that unrolls to it.
#pragma once

#include "ui/Make.h"

class LightedSprite;

class TeamBanner : public Node {
 public:
  // Adds the buttons from right to left. Begin with the close button, and add all of them before `unroll`.
  ButtonImage* addCornerButton(Art picture, Fn tap);
  void unroll(std::string title, Fn tapOnTitle);
  // A picture with a text beside it, both to be tapped. `share` is its height as a part of the banner's, and `x` counts from `titleLabel`.
  ButtonImageWithText* addCounter(float x, Art picture, float share, std::string text, Fn tap);
  void popIn(Node* part);  // as crest and title do
  void showCrest();        // also updates it after the team has chosen another one

  float headerWidth = 0;
  float headerHeight = 0;
  Node* headerContent = nullptr;  // holds crest and title; y = 0 is the banner's middle
  Label* titleLabel = nullptr;    // anchored at its lower left corner

 private:
  int headerButtonCount_ = 0;
  LightedSprite* crest_ = nullptr;
};
