#pragma once

// A mask is worn as glasses: mask n has the glasses id `firstMask` + n.
inline constexpr int noGlasses = 100;
inline constexpr int firstMask = 101;

// What a player wears: one item id for each part.
struct FPlayerStyle {
  int head = 0;
  int spare = 0;
  int yaka = 0;     // the shirt
  int krampon = 0;  // the boots
  int sapka = 0;    // the hat; here and in the next two, 0 and -1 mean none
  int gozluk = 0;   // the glasses, or a mask
  int kuyruk = 0;   // the tail
  int kombin = -1;  // above 0 a complete outfit, which replaces all other parts
  friend bool operator==(const FPlayerStyle&, const FPlayerStyle&) = default;
};
