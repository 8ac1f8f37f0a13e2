// The room that the player is in: its two places and its buttons on the left, its chat on the right.
#pragma once

#include <optional>

#include "RoomState.h"
#include "ui/popups/PopupBase.h"

class CustomScrollNode;
class MyTextField;

class PopupPlayerRoom : public OnlyPopup<PopupPlayerRoom> {
 public:
  void setUp() { popup->closableByBackKey = false; }

 private:
  enum class Seat { owner, guest };

  void build() override;
  void addFrame();
  void addChatArea();

  void show();
  void showTitle(const Json& room);
  void showSeat(const Json& room, Seat seat);
  void showSeries(const Json& room);
  void showButtons(const Json& room);
  Vec2 betweenSeats() const;
  float bottomLine() const { return -panelSize.y / 2 + .085_h; }

  void addChat(const ChatLine& line);
  void soundFor(const ChatLine& line);
  void send();
  void start();
  void leave();

  RoomState& state = RoomState::held();
  Node* panel = nullptr;  // the left side, made anew at every change
  std::string drawnRoom_;
  Vec2 panelSize{};
  CustomScrollNode* chatList = nullptr;
  MyTextField* messageField = nullptr;
  float chatHeight = 0;
  std::optional<bool> lastReady;
  double lastChatSoundTime = -1;
};
