// The room that the player is in, as the server last described it, and its chat, with a notice of each change.
#pragma once

#include <deque>
#include <functional>
#include <string>

#include "core/Json.h"
#include "engine/Life.h"

struct ChatLine {
  enum Kind { Chat, Joined, Left, Owner, Result };
  std::string username{};  // empty in a notice
  std::string text{};
  bool mine = false;
  Kind kind = Chat;
};

class RoomState {
 public:
  explicit RoomState(std::function<std::string()> userName) : userName_(std::move(userName)) {}
  static RoomState& held();  // of the room that the user is in

  const Json& room() const { return room_; }
  bool inRoom() const { return room_.isObject(); }
  bool owner() const { return isUser(room_.text("owner.username")); }
  bool hasLeft() const { return left_.isObject() && !inRoom(); }

  bool take(const Json& result);   // takes the room from an ok reply, without `onChanged`; false if there is none
  void changed(const Json& push);  // takes a push about the room
  void lost();                     // the server has forgotten the user
  void clear();                    // without `onChanged`
  void leave();                    // likewise, and ignores later pushes about that room

  void said(const std::string& text);  // by the user
  void heard(const Json& push);

  std::deque<ChatLine> lines;  // oldest first
  bool kicked = false;
  engine::Signal<> onChanged;
  engine::Signal<const ChatLine&> onChat;

 private:
  bool isUser(const std::string& name) const;
  void add(ChatLine line);
  void notice(ChatLine::Kind kind, std::string text) { add({.text = std::move(text), .kind = kind}); }
  void announce(const Json& before);
  void announceResult(const Json& before, const Json& result);

  std::function<std::string()> userName_;
  Json room_;
  Json left_;  // the room that was left last: a push about it may be on its way
};
