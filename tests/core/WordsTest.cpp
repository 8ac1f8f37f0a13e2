#include "core/Words.h"

#include <gtest/gtest.h>

#include "core/Scramble.h"

TEST(Words, PlaceholdersTakeTheArgumentAsItIs) {
  EXPECT_EQ(sformat("%s %d%% %.2f %05d", "a", 7, 1.239, 42), "a 7% 1.24 00042");
  EXPECT_EQ(sformat("%-4s|%+3d", "ab", 7), "ab  | +7");
  EXPECT_EQ(sformat("%d and %s", std::string("text"), 3), "text and 3");  // swapped in a translation
  EXPECT_EQ(sformat("%s %s", "one"), "one ");
  EXPECT_EQ(sformat("%n%p% s 100%"), "%n%p% s 100%");
  EXPECT_EQ(sformat("%.3f", 5), "5");
  EXPECT_EQ(sformat("%s", std::string(5000, 'x')).size(), 5000u);
  EXPECT_EQ(sformat("%x %lld %llu", 255, -1ll, 18446744073709551615ull), "ff -1 18446744073709551615");
}

TEST(Words, EnglishCountsOneOfAThingWithoutItsEnding) {
  const char* text = "Bag will open after you win %i more matches!";
  EXPECT_EQ(sformat(text, 1), "Bag will open after you win 1 more match!");
  EXPECT_EQ(sformat(text, 11), "Bag will open after you win 11 more matches!");
  EXPECT_EQ(sformat("%i rooms waiting, %i matches being played", 1, 1), "1 room waiting, 1 match being played");
}

TEST(Words, NumbersAndDurations) {
  EXPECT_EQ(intFormat(1234567), "1.234.567");
  EXPECT_EQ(intFormat(-1234), "-1.234");
  EXPECT_EQ(intFormat(INT32_MIN), "-2.147.483.648");
  EXPECT_EQ(doubleToString(1234.0), "1234");
  EXPECT_EQ(secondsToString(0, 3725, true), "01:02:05");
  const int long_ = 93784;
  EXPECT_EQ(secondsToString(1, long_), "1 day 2 hr");
  EXPECT_EQ(secondsToString(0, long_), "1d 2h");
  EXPECT_EQ(secondsToString(2, long_), "26 hr 3 min 4 sec");
  EXPECT_EQ(secondsToString(3, long_), "1 day");
  EXPECT_EQ(secondsToString(3, 45), "Now");
  EXPECT_EQ(secondsToString(2, 86400), "1 day 0 hr");
}

TEST(Words, CutInWholeCharacters) {
  EXPECT_EQ(cut("aşk", 2), "a");
  EXPECT_EQ(cut("aşk", 3), "aş");
  EXPECT_EQ(characters("aş😀").size(), 3u);
  EXPECT_EQ(trimmed(" \t a b\n"), "a b");
  EXPECT_EQ(convertUnicode("İğneli Çöş 😀!"), "igneli cos !");
  EXPECT_EQ(filteredStringReplace("a BAD word, bad", "bad", "***"), "a *** word, ***");
  EXPECT_EQ(stringReplace("aaa", "a", "aa"), "aaaaaa");
}

TEST(Scramble, StaysTheSameForStoredNames) {
  EXPECT_EQ(encryptString(""), "");
  EXPECT_EQ(encryptString("gold").size(), 8u);
  EXPECT_EQ(encryptString("gold"), "lodl!#gg");
  EXPECT_EQ(encryptStringHash("gold"), "1.13085e+19");
}
