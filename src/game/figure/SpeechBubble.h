#pragma once

#include <string>

#include "core/Words.h"

struct MatchBody;

inline constexpr int firstWordEmote = 8;  // the emotes before it are pictures
std::string emotePicture(int emote);

// The bubble above a figure's head, in the figure's units: it holds an emote, a line of chat or three dots, trails behind
// its running owner and keeps away from the edges of the screen. It is visible only while it is open.
class SpeechBubble : public Node {
 public:
  explicit SpeechBubble(const MatchBody& body);
  void setIcon(Ref<Node> icon);
  void setEmote(int emote);
  void setText(const std::string& text);
  void setDots();

  void open(bool onLeft, float seconds, bool wobble, bool withSound);
  void shrink();
  void close();
  void follow(Vec2 moved, bool jumped);  // call it when the figure has moved, with the distance

 private:
  void update(float dt) override;
  float figureScale() const;
  float pushFromEdge() const;

  const MatchBody& body_;
  Node* pop_ = nullptr;  // grows and shrinks, while the bubble itself trails
  Sprite* container_ = nullptr;
  Node* icon_ = nullptr;
  bool onLeft_ = true;
  float framesToFollow_ = 0;
  double lastSound_ = -1;
};
