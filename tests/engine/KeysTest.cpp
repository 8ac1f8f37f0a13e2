#include "engine/Keys.h"

#include <gtest/gtest.h>

TEST(Keys, AreKnownByTheirPrintOrElseByTheirPlace) {
  constexpr int keypad7 = 0x4000005f, returnKey = 13, f11 = 0x40000044, cyrillicF = 0x444, ampersand = '&', umlaut = 0xf6;
  struct {
    int key, place;
    bool numLock;
    int code;
  } cases[] = {
      {'a', 4, false, 124},        {'d', 7, false, 127},     {'w', 26, false, 146},
      {'1', 30, false, 77},        {'0', 39, false, 76},     {' ', 44, false, 59},
      {returnKey, 40, false, 164}, {f11, 68, false, 57},     {27, 41, false, 6},
      {'a', 20, false, 124},       // AZERTY: where others have Q
      {cyrillicF, 4, false, 124},  // a Russian layout has no A there
      {ampersand, 30, false, 77},  // AZERTY: digits need the shift key
      {umlaut, 51, false, 87},     // German, where others have a semicolon
      {keypad7, 95, true, 83},     {keypad7, 95, false, 21}, {0, 0, false, 0},
  };
  for (auto& c : cases) EXPECT_EQ(engine::keyCode(c.key, c.place, c.numLock), c.code) << c.key << " at " << c.place;
}
