#include <gtest/gtest.h>

#include "core/Words.h"
#include "engine/Testing.h"
#include "rooms/hosted/RoomLaunch.h"
#include "rooms/hosted/RoomState.h"

namespace {

struct HeldRoom : testing::Test {
  engine::TestApp app{{.pictures = false}};
  RoomState state{[] { return "Ada"; }};

  static std::string room(const std::string& owner, const std::string& guest, int id = 1) {
    return sformat(R"("room": {"id": %i, "owner": {"username": "%s"}, "guest": {"username": "%s"}})", id, owner, guest);
  }
  static Json object(const std::string& members) { return Json::parse("{" + members + "}"); }
  std::string chat() const {
    std::string all;
    for (const ChatLine& line : state.lines) all += line.text + "|";
    return all;
  }
};

TEST_F(HeldRoom, TellsOfWhatAPushHasChanged) {
  auto result = [](const char* members) { return room("bob", "ada") + sformat(R"(, "result": {%s})", members); };
  const std::pair<std::string, std::string> cases[] = {
      {room("bob", "ada"), ""},
      {room("ada", ""), "bob left the room.|You are the room's owner now.|"},
      {room("cleo", "ada"), "bob left the room.|cleo joined the room.|"},
      {room("cleo", "ada", 2), ""},
      {result(R"("won": 1, "p1Score": 3, "p2Score": 1)"), "bob won. Match score: bob 3-1 ada|"},
      {result(R"("won": 0, "p1Score": 2, "p2Score": 2, "type": "PlayerDisconnected")"), "It's a draw. Match score: bob 2-2 ada|"},
      {result(R"("won": 2, "p1Score": 0, "p2Score": 3, "type": "PlayerDisconnected")"), "bob left the match.|"},
      {result(R"("won": 1, "p1Score": -1, "p2Score": 0)"), ""},
      {result(R"("won": "1", "p1Score": 1, "p2Score": 0)"), ""},
  };
  for (const auto& [push, told] : cases) {
    state.clear();
    state.take(object(room("bob", "ada")));
    state.changed(object(push));
    EXPECT_EQ(chat(), told) << push;
  }
}

TEST_F(HeldRoom, TheChatBelongsToOneRoomAndKeepsItsNewestLines) {
  state.heard(object(R"("username": "bob", "text": "too early")"));
  state.take(object(room("ada", "bob")));
  EXPECT_TRUE(state.owner());
  state.heard(object(R"("username": "ADA", "text": "my echo")"));
  EXPECT_EQ(chat(), "");

  for (int i = 0; i <= 50; ++i) state.said(to_string(i));
  state.changed(Json::parse("[]"));
  state.take(object(room("ada", "")));
  EXPECT_EQ(state.lines.size(), 50u);
  EXPECT_EQ(state.lines.front().text, "1");
  state.take(object(room("ada", "", 2)));
  EXPECT_EQ(chat(), "");

  state.changed(object(R"("room": null, "reason": "kicked")"));
  EXPECT_TRUE(state.kicked && !state.inRoom());
  state.changed(object(room("ada", "") + R"(, "reason": "kicked")"));
  EXPECT_FALSE(state.kicked);
}

TEST_F(HeldRoom, APushThatWasOnItsWayBringsNoRoomBack) {
  const Json update = object(room("ada", "bob")), farewell = object(R"("reason": "kicked")"), other = object(room("ada", "", 2));
  for (bool kicked : {false, true}) {
    state.take(update);
    if (kicked)
      state.changed(farewell);
    else
      state.leave();
    state.changed(update);
    EXPECT_FALSE(state.inRoom());
    EXPECT_EQ(state.kicked, kicked);
    state.changed(other);  // its own reply was lost
    EXPECT_TRUE(state.inRoom());
    state.changed(update);
    EXPECT_EQ(state.room().id("id"), 2);
    state.take(update);
    state.changed(object(room("bob", "ada")));
    EXPECT_FALSE(state.owner());
  }
}

TEST(RoomLaunch, TheRulesChooseLeagueFeaturesAndPowers) {
  using enum RoomFeature;
  const struct {
    const char *rules, *league;
    std::set<RoomFeature> features;
    int slots;
    bool freeze, clone;
  } cases[] = {
      {R"({"mode": "bomb", "powerSlots": 2, "powers": [7, "freeze"]})", "20", {bombBall}, 2, true, false},
      {R"({"mode": "fireball", "powerSlots": 0})", "7", {fireball, noSuperPowers}, 0, true, true},
      {R"({"mode": "randomPower", "powerSlots": "1", "powers": []})", "10", {randomItem, noSuperPowers}, 3, false, false},
      {R"({"mode": 6, "powerSlots": 2000000, "powers": "all"})", "0", {}, 5, true, true},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.rules);
    const Json rules = Json::parse(c.rules);
    const MatchSetup setup = roomMatchSetup(Json::parse(sformat(R"({"iid": "m", "rules": %s})", c.rules)));
    EXPECT_EQ(setup.params.at("params_leagueID"), c.league);
    EXPECT_EQ(setup.roomFeatures, c.features);
    EXPECT_EQ(powerSlotsOf(rules), c.slots);
    EXPECT_EQ(powerAllowedBy(rules, "freeze"), c.freeze);
    EXPECT_EQ(powerAllowedBy(rules, "clone"), c.clone);
  }
}

}  // namespace
