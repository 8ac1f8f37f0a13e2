#include "match/Bytes.h"

#include <gtest/gtest.h>

TEST(Bytes, ComeBackAsTheyWereWritten) {
  ByteWriter out;
  out.u8(200).i16(-2).u32(0x01020304).i64(-5).f32(1.5f).f64(-0.1).bytes("end");
  EXPECT_EQ(out.text().substr(3, 4), "\x04\x03\x02\x01");
  ByteReader in(out.text());
  EXPECT_EQ(in.u8(), 200);
  EXPECT_EQ(in.i16(), -2);
  EXPECT_EQ(in.u32(), 0x01020304u);
  EXPECT_EQ(in.i64(), -5);
  EXPECT_EQ(in.f32(), 1.5f);
  EXPECT_EQ(in.f64(), -0.1);
  EXPECT_EQ(in.bytes(3), "end");
  EXPECT_TRUE(in.ok());
}

TEST(Bytes, FailForGoodPastTheEnd) {
  ByteReader in(std::string_view("\x01\x02\x03", 3));
  EXPECT_EQ(in.u32(), 0u);
  EXPECT_EQ(in.u8(), 0);  // not what was left over
  EXPECT_FALSE(in.ok());
}
