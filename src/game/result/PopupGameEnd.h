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
  void open(const EndRecord& result);  // a reference: the match may still change it, and says so by the two updates
  const EndRecord& record() const { return *record_; }
  void onReMatch(Fn callback) { rematchCallback = std::move(callback); }
  void onNextMatch(Fn callback) { nextMatchCallback = std::move(callback); }
  void onLeave(std::function<void(Fn way)> callback) { leaveCallback = std::move(callback); }
  void updateRanks();    // they have arrived after the opening
  void updateButtons();  // `rematchVisible` or `nextMatchVisible` has changed after the opening
  void hideEmotes();
  void shareCurrentMatch(bool isClanMatch);
  void fetchMatchHistory(const std::string& userId, const std::string& opponentId, std::function<void(int own, int opponent)> done);

  // For emotes; null unless it is open.
  PlayerActor* ownFigure() const;
  PlayerActor* opponentFigure() const;

  engine::Weak<Node> inGameMenu;  // both keep out of a screenshot
  engine::Weak<Node> emotePanel;  // and this one out of what opens above, until the result is in front again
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
