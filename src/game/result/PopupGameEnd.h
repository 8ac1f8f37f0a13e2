#pragma once

#include <functional>
#include <string>

#include "EndRecord.h"
#include "ui/popups/PopupBase.h"

class EndActions;
class EndView;
class PlayerActor;

// The result of a match: both players, the score, the rewards, and the ways on.
// The match page makes one with `(new PopupGameEnd)->setUp()`, and opens it after each match.
class PopupGameEnd : public PopupBase {
 public:
  PopupGameEnd* setUp();
  void open(const EndRecord& result);  // keeps a reference; after changing `result` call `updateRanks` or `updateButtons`
  const EndRecord& record() const { return *record_; }
  void onReMatch(Fn callback) { rematchCallback = std::move(callback); }
  void onNextMatch(Fn callback) { nextMatchCallback = std::move(callback); }
  void onLeave(std::function<void(Fn way)> callback) { leaveCallback = std::move(callback); }
  void updateRanks();    // call it when they arrive after the opening
  void updateButtons();  // call it when `rematchVisible` or `nextMatchVisible` changes after the opening
  void hideEmotes();
  void shareCurrentMatch(bool isClanMatch);
  void fetchMatchHistory(const std::string& userId, const std::string& opponentId, std::function<void(int own, int opponent)> done);

  // For emotes; null unless it is open.
  PlayerActor* ownFigure() const;
  PlayerActor* opponentFigure() const;

  engine::Weak<Node> inGameMenu;  // hidden in screenshots
  engine::Weak<Node> emotePanel;  // hidden in screenshots, and while something that was opened here covers the result
  Fn rematchCallback;
  Fn nextMatchCallback;
  std::function<void(Fn way)> leaveCallback = [](const Fn& way) { way(); };

 protected:
  void build() override;
  void step(float dt) override;

 private:
  EndView* view() const { return popup->isOpen() ? view_ : nullptr; }

  const EndRecord* record_ = nullptr;
  EndView* view_ = nullptr;
  EndActions* actions_ = nullptr;
};
