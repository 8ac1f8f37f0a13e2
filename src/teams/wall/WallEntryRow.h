// The foot of the wall, from which texts, smileys and invitations go to the chat. Their cards appear when the chat sends them back.
#pragma once

#include "ui/Make.h"

class GenericTextField;
class WallNode;

class WallEntryRow : public Node {
 public:
  explicit WallEntryRow(WallNode& list);
  void showLoading(bool loading);  // hides the row meanwhile; a text that was being sent stays in its field
  void startInvitation();

 private:
  void addField();
  void addButtons();
  void slide(bool away);
  void fitToText();
  void showSendReady(bool ready);
  void sendTapped();
  void sendText();
  void clearSent(const std::string& sent);
  void openField();
  void sendSmiley(int number);
  void sendInvitation(int bet);

  WallNode& list_;
  const bool leftToRight_;
  Rect area_{};  // of the text area with one line
  Sprite* textArea_ = nullptr;
  Label* messageLabel_ = nullptr;
  Label* caretLabel_ = nullptr;
  GenericTextField* messageField_ = nullptr;
  ButtonImage* sendButton_ = nullptr;
  ButtonImage* smileyButton_ = nullptr;
  ButtonImage* actionButton_ = nullptr;
  bool sendingMessage_ = false;
  Alive sending_ = Alive::under(alive);
};
