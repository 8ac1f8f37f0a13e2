// Keeps the wall's list filled from the team's chat, and loads it anew whenever the line is lost.
#pragma once

#include "WallNode.h"
#include "engine/Clock.h"
#include "teams/chat/ChatHandler.h"

class WallChat {
 public:
  WallChat(WallNode& list, std::function<void(bool loading)> showLoading);
  void connectChatAndFetch();
  void step();
  bool hasShown() const { return shownAt_ > 0; }
  void tryAddBagRewardItem();

 private:
  enum class State { waiting, loading, fetched, shown };
  void fetched(std::vector<MessageWithTime> messages);
  void show(const std::vector<MessageWithTime>& messages);
  void receive(const std::string& text);
  void lost();
  void checkMembership();

  WallNode& list_;
  const int teamId_;
  std::function<void(bool)> showLoading_;
  Alive attempt_;  // one connection's callbacks and timers
  State state_ = State::waiting;
  Alive::Token connection_;
  std::vector<Fn> changes_;  // to the list, in the order in which they came
  engine::Backoff pauses_;
  double shownAt_ = 0;
  double lastMessageSoundTime_ = -1;
  double matchesRow_ = 0;      // `messageId` of the note that team matches are on; 0: there is none
  engine::Deadline rowsCome_;  // when all rows that were added last have appeared
};
