#include <gtest/gtest.h>

#include <random>

#include "match/Bytes.h"
#include "net/Frame.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size);

namespace {

enum Kind { Stream, Datagram, Browser, Text };

void handOver(uint8_t kind, std::string_view bytes) {
  std::string all = char(kind) + std::string(bytes);
  LLVMFuzzerTestOneInput(reinterpret_cast<const uint8_t*>(all.data()), all.size());
}

}  // namespace

// Valid frames and datagrams with some wrong bytes.
TEST(OutsideFuzz, FramesAndDatagramsWithWrongBytes) {
  std::string stream;
  writeFrame(stream, 1, RawPayload, "1234");
  writeFrame(stream, 5601, JsonPayload, R"({"status":"ok","result":{"a":{"b":[1,2.5,"x"]}}})");
  writeFrame(stream, 7, SecretPayload, *encrypted(R"({"a":1})", "0123456789abcdef"));
  const std::pair<Kind, std::string> sound[] = {
      {Stream, stream},
      {Datagram, ByteWriter().i32(0).i32(5).i32(5321).u8(1).i32(3).bytes("abc").take()},
      {Browser, "servers\n{\"servers\":[\"9.9.9.9:80\",\"5.6.7.8:1\"]}|info\n{\"t\":1,\"name\":\"A\",\"players\":3}|info\n{\"t\":2}"},
      {Text, R"({"a":{"b":"12"},"c":[true,null,1e5,"\u00e9"],"d":-9223372036854775808})"}};
  std::mt19937 chance(1);
  for (int i = 0; i < 4000; ++i) {
    auto [kind, bytes] = sound[i % 4];
    for (int n = int(chance() % 4); n > 0; --n) bytes[chance() % bytes.size()] = char(chance() % 3 ? chance() : 0xFF);
    if (chance() % 8 == 0) bytes.resize(chance() % bytes.size());
    handOver(uint8_t(kind | (chance() % 64) << 2), bytes);
  }
}

TEST(OutsideFuzz, NumbersFromTheEdges) {
  for (int32_t edge : {INT32_MIN, -1, 0, 1, INT32_MAX - 8, INT32_MAX}) {
    handOver(Stream, ByteWriter().i32(edge).u8(4).i32(edge).bytes("abc").text());
    for (int32_t other : {edge, 0}) handOver(Datagram, ByteWriter().i32(0).i32(edge).i32(other).u8(1).i32(edge).text());
    std::string number = std::to_string(edge);
    handOver(Browser, "info\n{\"t\":" + number + ",\"players\":" + number + "9}|servers\n{\"servers\":[\"1.1.1.1:" + number + "\"]}");
    handOver(Text, "{\"a\":{\"b\":" + number + "e300}}");
  }
}
