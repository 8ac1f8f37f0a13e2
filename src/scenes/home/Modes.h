// Which modes the home page offers, in which order, and what a tap on one does.
#pragma once

#include <vector>

enum class Mode { play, team, missions, social, offline, upgrade, specialBundle };

struct ModeEntry {
  enum State {
    usable,
    onlineOnly,  // greyed, and says why
    switchedOff  // greyed, and a tap does nothing
  };

  Mode mode;
  State state = usable;
};

std::vector<ModeEntry> listModes();  // the usable ones first
void openMode(Mode mode);
