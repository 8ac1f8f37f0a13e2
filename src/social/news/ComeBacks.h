// The three bonuses for a player who comes back after days away, each granted once. A bonus that is due stays stored until the player
// has been told of it, so neither a lost answer nor a restart can lose it.
#pragma once

class ComeBacks {
 public:
  static ComeBacks& get();
  void cameBackAfter(double days);  // at each login
  void homePageBuilt();             // tells of what was granted, and asks for what is due
  void putAccountAside() { settled_ = false; }

 private:
  void askForThoseDue();
  void fetchStatus();
  void comeBackEarned(int type);

  bool settled_ = false;  // all that was due has been asked for
};
