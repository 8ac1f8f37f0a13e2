#include "core/Json.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

TEST(Json, GivesTheOtherValueWhereTheTypeDiffers) {
  Json json = Json::parse(
      R"({"n": 7.9, "t": "12", "big": 9007199254740993, "huge": 1e300, "bad": "7x", "yes": 1, "server": {"ip": "::1"}, "list": [1, 2]})");
  EXPECT_EQ(json.number("n"), 7);
  EXPECT_EQ(json.number("t"), 12);
  EXPECT_EQ(json.number("big"), INT32_MAX);  // clamped, not wrapped
  EXPECT_EQ(json.id("big"), 9007199254740993);
  EXPECT_EQ(json.id("huge"), INT64_MAX);
  EXPECT_EQ(json.number("bad"), 7);  // as the server's own "12 gold"
  EXPECT_EQ(json.number("server.ip", -1), -1);
  EXPECT_FALSE(json.flag("yes"));
  EXPECT_EQ(json.text("n", "none"), "none");
  EXPECT_EQ(json.text("server.ip"), "::1");
  EXPECT_EQ(json.text("server.ip.more", "none"), "none");
  EXPECT_EQ(json.array("list").at(1).number(""), 2);
  EXPECT_TRUE(json.array("server").empty());
}

TEST(Json, SaysWhatAValueIs) {
  struct Case {
    const char* value;
    bool object, array, text, flag, integer;
  };
  for (const Case& c : {Case{"{}", true, false, false, false, false}, Case{"[]", false, true, false, false, false},
                        Case{"\"7\"", false, false, true, false, false}, Case{"false", false, false, false, true, false},
                        Case{"7", false, false, false, false, true}, Case{"7.0", false, false, false, false, false},
                        Case{"null", false, false, false, false, false}}) {
    const Json inside = Json::parse(std::string(R"({"a":{"b":)") + c.value + "}}"), alone = inside.object("a.b");
    EXPECT_TRUE(inside.has("a.b") && alone.exists()) << c.value;
    for (const auto& [json, path] : {std::pair(inside, "a.b"), std::pair(alone, "")}) {
      const bool found[] = {json.isObject(path), json.isArray(path), json.isText(path), json.isBool(path), json.isInteger(path)};
      const bool expected[] = {c.object, c.array, c.text, c.flag, c.integer};
      EXPECT_TRUE(std::ranges::equal(found, expected)) << c.value;
    }
  }
  const Json nothing = Json::parse("{}").object("a");
  EXPECT_FALSE(nothing.exists() || nothing.isObject() || nothing.isText());
}

TEST(Json, OutlivesItsParent) {
  Json inner;
  { inner = Json::parse(R"({"a": {"b": "still here"}})").object("a"); }
  EXPECT_EQ(inner.text("b"), "still here");
}

TEST(Json, TakesBrokenAndHostileText) {
  for (const char* text : {"", "{", "{\"a\":1", "{}x", "{'a':1}", "nonsense", "{\"a\":NaN}", "2147483647e300"})
    EXPECT_FALSE(Json::parse(text).exists()) << text;
  for (const char* text : {"{}", "[1,2.5,\"\\u00e9\"]", " \"text\" ", "null"}) EXPECT_TRUE(Json::parse(text).exists()) << text;
  auto nested = [](size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  EXPECT_EQ(Json::parse(nested(100)).dump(), nested(100));
  EXPECT_FALSE(Json::parse(nested(2'000'000)).exists());
}

TEST(Json, BodyWritesEachTypeAsGiven) {
  Body body{
      {"id", "7"},     {"n", 7}, {"half", .5}, {"one", 1.0}, {"on", true}, {"list", std::vector<int>{1, 2}}, {"in", Body{{"a\"b", "c\n"}}},
      {"none", Body()}};
  EXPECT_EQ(body.text(), R"({"id":"7","n":7,"half":0.5,"one":1.0,"on":true,"list":[1,2],"in":{"a\"b":"c\n"},"none":{}})");
  EXPECT_EQ(Body().text(), "");
  EXPECT_EQ(Body::literal("{}").add("a", 1).text(), R"({"a":1})");
  EXPECT_EQ((Body{{"nan", std::nan("")}}).text(), R"({"nan":0.0})");
}
