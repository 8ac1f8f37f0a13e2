#pragma once

#include "core/Words.h"
#include "ui/popups/PopupBase.h"

// Leads to the platform's own leaderboard and achievements.
class PopupGameServices : public PopupBase {
 private:
  void build() override;
  void addEntry(float y, const char* picture, std::string words, Fn tap);
};
