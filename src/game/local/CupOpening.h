#pragma once

#include "core/Words.h"

class DialogSimpleAlert;
struct Match;

DialogSimpleAlert* showCupAlert(std::string title, std::string message, Fn closed);  // in the cups' blue

// A cup match or a custom one up to the pick: sides, skills, outfits, the stadium, and the notice of what is at stake.
class CupOpening {
 public:
  explicit CupOpening(Match& match) : match_(match) {}
  void prepare();

 private:
  void setSkills();
  void dressPlayers();
  void decorateStadium();
  void showIntro();
  void showNotice();
  void goOnToPick();

  Match& match_;
  bool nativeAdAtStart_ = false;
};
