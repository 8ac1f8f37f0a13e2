#include "net/Frame.h"

#include <gtest/gtest.h>

#include "match/Bytes.h"

namespace {

const std::string frameKey = "0123456789abcdef";

struct Taken {
  int id = 0;
  short type = 0;
  std::string payload;
  bool operator==(const Taken&) const = default;
};
std::vector<Taken> allOf(StreamReader& reader) {
  std::vector<Taken> frames;
  std::vector<char> payload;
  for (Taken t; reader.next(t.id, t.type, payload);) frames.push_back({t.id, t.type, {payload.begin(), payload.end()}});
  return frames;
}

}  // namespace

TEST(Frame, ComesWholeHoweverTheStreamIsCut) {
  const std::vector<Taken> sent{{6, 3, ""}, {5601, 3, R"({"status":"ok"})"}, {5501, 200, std::string(5000, 'x')}, {-1, 1, "y"}};
  std::string stream;
  for (const Taken& t : sent) writeFrame(stream, t.id, t.type, t.payload);
  for (size_t piece : {size_t(1), size_t(3), size_t(8), size_t(4096), stream.size()}) {
    StreamReader reader;
    std::vector<Taken> received;
    for (size_t at = 0; at < stream.size(); at += piece) {
      reader.append(std::string_view(stream).substr(at, piece));
      for (Taken& t : allOf(reader)) received.push_back(std::move(t));
    }
    EXPECT_EQ(received, sent) << piece;
  }
}

TEST(Frame, WithAnImpossibleLengthEndsTheStream) {
  for (int length : {-1, INT32_MIN, StreamReader::longest + 1, INT32_MAX}) {
    StreamReader reader;
    reader.append(ByteWriter().i32(1).u8(3).text());
    EXPECT_TRUE(allOf(reader).empty());
    EXPECT_FALSE(reader.broken());
    reader.append(ByteWriter().i32(length).text());
    EXPECT_TRUE(allOf(reader).empty());
    EXPECT_TRUE(reader.broken()) << length;
  }
}

TEST(Frame, SecretsDifferEachTimeAndOpenWithTheKeyAlone) {
  const std::string text = R"({"password":"geheim"})";
  auto one = encrypted(text, frameKey), other = encrypted(text, frameKey);
  ASSERT_TRUE(one && other);
  EXPECT_NE(*one, *other);
  EXPECT_EQ(one->size(), 16 + 32u);
  EXPECT_EQ(decrypted(*one, frameKey), text);
  EXPECT_EQ(decrypted(*other, frameKey), text);
  EXPECT_EQ(decrypted(*encrypted("", frameKey), frameKey), "");
  EXPECT_NE(decrypted(*one, "fedcba9876543210"), text);
  EXPECT_EQ(decrypted("fedcba9876543210\x9d\x56\x88\xb6\xf6\x83\x36\xe7\x6b\xd6\x2a\xaf\x30\x9e\xcf\xbb", frameKey), R"({"a":1})");

  EXPECT_FALSE(encrypted(text, ""));  // without a key nothing is sent
  EXPECT_FALSE(encrypted(text, "short"));
  for (size_t length : {0, 15, 16, 17, 47}) EXPECT_FALSE(decrypted(std::string_view(*one).substr(0, length), frameKey)) << length;
}
