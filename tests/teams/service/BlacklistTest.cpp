/*
 * Checks how a blacklist is read from text and used to find or mask words; finding respects letter
 * case, while masking ignores it.
 */
#include <gtest/gtest.h>

#include "teams/chat/Api.h"

TEST(Blacklist, FindsWordsInTheirOwnLetterCase) {
  // Only a word closed by a line break counts, so "unfinished" is dropped, and the blank line adds
  // no word.
  const BlacklistManager list("\nfoo\n\nbar\nunfinished");
  for (const char* text : {"xfooy", "bar"}) EXPECT_TRUE(list.containsCurseWorld(text)) << text;
  for (const char* text : {"FOO", "", "unfinished"}) EXPECT_FALSE(list.containsCurseWorld(text)) << text;
}

TEST(Blacklist, MasksFromTheLastWordToTheFirst) {
  const struct {
    const char *file, *text, *masked;
  } cases[] = {{"\nfoo\n", "a FoO b foofoo", "a *** b ******"},
               {"\nab\nabc\n", "abc", "***"},
               {"\nabc\nab\n", "abc", "**c"},
               {"\nabcdefghijklmnopqrst\n", "abcdefghijklmnopqrst!", "**************!"},
               {"", "foo", "foo"}};
  for (const auto& c : cases) EXPECT_EQ(BlacklistManager(c.file).filterMessage(c.text), c.masked);
}
