#pragma once

// How one fan moves: he always sways a little, and after a goal he jumps until his excitement has faded.
class FanMotion {
 public:
  FanMotion() { changeMood(); }
  void cheer();
  void step(float frames);  // of 1/60 s

  float height = 0;  // above his place
  float turn = 0;    // degrees

 private:
  static constexpr float calm = .35f, jumpy = 3, wild = 6;

  void changeMood();
  void jump(float frames);
  void takeOff() { speed_ = .35f * excitement_; }

  float excitement_ = calm;
  float swayDirection_ = 1;
  float swaySpeed_ = 0;
  float speed_ = 0;       // upwards
  float hesitation_ = 0;  // frames until he may jump
  bool jumping_ = false;
};
