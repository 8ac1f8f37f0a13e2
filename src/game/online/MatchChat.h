#pragma once

#include <string>
#include <vector>

#include "core/Words.h"

class Body;
class Json;
class MyTextField;
class PlayerActor;
struct Match;

// Typed lines and emotes, sent and received, and the bubbles that show them. Sides are 1 and 2.
class MatchChat {
 public:
  static constexpr int emoteCount = 10;

  explicit MatchChat(Match& match) : match_(match) {}

  void step(float dt);  // every frame, also after the result

  bool takesLines() const;  // once both players are known, until the result
  void openChat();
  void cancelChat();
  void kickOff();  // sends what has been typed so far, because from now on the keys move the figure
  // Whether an Enter or Escape was still meant for the line that `kickOff` has sent: true for the first one within three seconds.
  bool keyCameLate();
  bool mayStillType() const { return lateKeyTime_ > 0; }  // for the same three seconds, or until that Enter or Escape
  void chatReceived(const Json& message);

  void sendSmiley(int emote);  // the user has picked one
  void showSmiley(int emote, bool mine);
  void offlineAISmiley(int emote, bool hesitates);  // `hesitates`: some seconds later, as a person would answer

  bool chatOpen = false;

 private:
  struct Speaker {
    PlayerActor* figure;
    bool bubbleOnLeft;
  };
  void buildLine();
  void sendChat();
  void closeChat();
  void sendMatchChat(const Body& body);
  std::vector<Speaker> chatActors(int side) const;
  void showChat(int side, const std::string& text);
  void showTyping(int side, bool typing);
  void letRobotEmote(float dt);

  Match& match_;
  Node* chatPanel = nullptr;
  MyTextField* chatField = nullptr;
  float robotEmoteClock_ = 1, endSmileyTimer = 0;
  float lateKeyTime_ = 0;  // seconds for which `keyCameLate` may still be true
};
