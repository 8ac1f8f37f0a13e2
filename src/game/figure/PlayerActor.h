#pragma once

#include <memory>
#include <string>

#include "MatchBody.h"
#include "core/Words.h"

struct FPlayerStyle;
enum class SkillType;

// The drawn player: a big head on a pair of boots, dressed from outfit parts, in matches and in menus.
// Its parts are 150 units high and centred on its origin: `in->add<PlayerActor>()->init(0, false)->setStyle(style)`.
class PlayerActor : public Node {
 public:
  PlayerActor();
  ~PlayerActor() override;
  PlayerActor* init(int index, bool inMatch);  // index 0 faces right and is side 1; index 1 faces left

  // ---- Outfit
  void setStyle(const FPlayerStyle& style);
  FPlayerStyle getStyle() const;  // the id of each part; `kombin` is 0 even for a complete outfit
  void setHead(int id);
  void setYaka(int id);     // jersey
  void setKrampon(int id);  // boots
  void setSapka(int id);    // hat
  void setGozluk(int id);   // glasses, or from 101 on a mask
  void setKuyruk(int id);   // tail; ends with `onChanged`
  void setKombin(int id);   // a complete outfit
  void onChanged();         // makes hat, head, mask and glasses fit each other
  void checkMaskAndHat(bool keepMask);
  void rand();
  void randHead();
  void randYaka();
  void randKrampon();
  void enableDarkColor();
  void disableDarkColor();
  bool headOnly = false;  // set before dressing: no jersey, boots or tail

  // ---- Size and place
  void setScale(float k);
  void setPosition(Vec2 p);  // draws the origin above `p`, by 60 times the last `setScale`
  Vec2 getPosition() const { return place_; }
  float playerScale() const;  // the size skill's factor, 1.5 more while sized up
  void updateScale();

  // ---- Standing about in menus. Place and scale the figure first.
  void animateForUI(bool /*unused*/, bool randomDelay);
  void animateForStore(bool /*unused*/);
  void animateForFriends();
  void animateForSkill(SkillType skill);
  void animateTail();
  void addShadow();

  // ---- In a match
  MatchBody body;
  Node* headNode() const;  // head, mask, glasses and hat: leans into a head-butt
  Sprite* headSprite() const;
  Sprite* bootsSprite() const;  // turned by the leg angle
  void resetWarnings();

  void freeze(float seconds);
  void unfreeze();
  bool isFrozen() const;
  void onKick();  // the end of a leg swing: cracks the ice
  void playerDamage(bool attackerBig, bool legHit);
  void comaIn();
  void comaOut();
  void resetComa();
  bool isComa() const;
  bool headSways() const;  // knocked out, or just awake again: an action moves the head then, so don't turn it
  void sizeUp(float seconds);
  void sizeNormal();
  bool isSizeUp() const;
  void goInvisible(bool ownView, float seconds);
  void goVisible();
  bool isInvisible() const;
  void moveReverse(float seconds);
  void moveNormal();
  bool isMoveReverse() const;
  void setGoalAreaScale(float k) { goalAreaScale_ = k; }
  float getGoalAreaScale() const { return goalAreaScale_; }
  float getGoalAreaY() const;           // the crossbar
  void normal();                        // ends every effect, except those that are a rule of the room
  void offlineNormalizeStep(float dt);  // counts the effects down, for matches that this device plays itself

  // ---- The speech bubble: fill it, then show it
  void setSmiley(int emote);
  void setChatText(const std::string& text);
  void setChatTyping();
  void setBubbleIcon(Ref<Node> icon);
  void showSmiley(bool onLeft, float seconds, bool wobble, bool sound);  // seconds below 0: it stays
  void hideSmiley();
  void closeSmiley();  // at once
  bool hasSmiley() const;
  bool typingBubble = false;  // it holds the typing dots

 protected:
  void update(float dt) override;

 private:
  class SpeechBubble& bubble();

  std::unique_ptr<class PlayerFigure> figure_;
  std::unique_ptr<class FigureEffects> effects_;
  SpeechBubble* bubble_ = nullptr;  // made when it is first needed
  engine::ActionId retry_ = 0;
  Vec2 place_{};
  float lift_ = 0;
  float goalAreaScale_ = 1;
};
