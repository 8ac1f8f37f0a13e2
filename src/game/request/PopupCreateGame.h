// Where the player sets up a private match, asks a friend or the team for it, and waits for the answer.
#pragma once

#include "MatchWish.h"
#include "ui/popups/PopupWait.h"

class OptionRow;

class PopupCreateGame : public PopupBase {
 public:
  void setUp(std::string friendId) { friendId_ = std::move(friendId); }
  void setUp(std::function<void(int bet)> onGameCreated) { gameCreated_ = std::move(onGameCreated); }  // for the team's wall

 private:
  struct Choice {
    std::string text;
    int value;
  };

  bool isTeam() const { return friendId_.empty(); }
  void build() override;
  Rect addGround();
  OptionRow* addOption(const char* title, const std::vector<Choice>& choices, int& setting, Fn changed = {});
  void addRange(const char* title, const char* format, int lowest, int highest, int step, int& setting);
  void addBet();
  void showBet();
  void addBall(Vec2 at);

  void onCreate();
  void taken();
  void wait(Fn closed);
  void rejected();

  std::string friendId_;
  std::function<void(int)> gameCreated_;
  MatchWish wish_;
  float nextRow_ = 0;
  OptionRow* betRow_ = nullptr;
  Sprite* coin_ = nullptr;
  engine::Weak<PopupWait> waitPopup_;
};
