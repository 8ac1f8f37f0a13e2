#pragma once

struct Match;

void playOneOf(const char* pattern, int count);  // "goal%i.wav", counted from 1

// The swing of a leg and the butt of a head, and the sounds of what they hit: alike on the device and online.
class FigureMoves {
 public:
  explicit FigureMoves(Match& match) : match_(match) {}
  void stepAnimationsForPlayer(int side, float frames, int wholeFrames);
  void headTheBall(int side);  // for a header in the air: nods if the ball is in front of the head
  void rest(int side);
  bool canHitEachOther() const;
  void playKickSound();
  void playBallSound(const char* kind);  // "bounce" or "post"

  float hitSoundFrames = 0;

 private:
  void stepLeg(int side, float frames);
  void stepHead(int side, float frames, int wholeFrames);
  void hit(int attacker, bool legHit);
  void checkHitSound();
  void damageOtherPlayer(int attacker, bool legHit);

  Match& match_;
  double lastKickSoundTime_ = -1;
};
