#include <gtest/gtest.h>

#include "core/Stored.h"
#include "engine/Testing.h"
#include "rooms/hosted/RoomRules.h"

namespace {

struct RoomDocument : testing::Test {
  engine::TestApp app{{.pictures = false}};
  static Json rewritten(const std::string& text) { return Json::parse(RoomRules(Json::parse(text), false).settingsJson().text()); }
};

TEST_F(RoomDocument, WithoutAnythingStoredTheServerGetsTheDefaults) {
  const std::string skills = R"({"scale":1.0,"kick":1.0,"move":1.0,"jump":1.0})";
  EXPECT_EQ(storedRoomSettings().settingsJson().text(),
            R"({"name":"","password":"","spectate":"everyone","rules":{"timed":true,"time":90,"goalLimit":0,"matches":1,)"
            R"("goldenGoal":false,"mode":"normal","stadium":1,"goalArea":1.0,"ball":1,"gravity":1.0,"ballSpeed":1.0,"bounce":1.0,)"
            R"("ballSize":1.0,"powers":["freeze","goallarge","goalsmall","movereverse","playerup","invisibility","clone","ballfreeze",)"
            R"("plustime","powershot","explodeBall"],"powerSlots":3,"powerSeconds":10.0,"bombMin":3,"bombMax":9,"timeWasting":true,)"
            R"("hits":true,"skillsMode":"own","skills":[)" +
                skills + "," + skills + R"(]},"bot":{"difficulty":7,"rule":0,"behaviour":0,"goal":0}})");
}

TEST_F(RoomDocument, WildValuesEndOnAChoice) {
  const struct {
    const char *document, *path, *becomes;
  } cases[] = {
      {R"({"time": 105})", "rules.time", "90"},
      {R"({"rules": {"time": 1e300}})", "rules.time", "600"},
      {R"({"rules": {"timed": false, "time": 30}})", "rules.time", "90"},
      {R"({"rules": {"time": "30"}})", "rules.time", "90"},
      {R"({"rules": {"goalArea": 1.25}})", "rules.goalArea", "1.2"},
      {R"({"rules": {"gravity": -7}})", "rules.gravity", "0.5"},
      {R"({"rules": {"mode": "chess"}})", "rules.mode", R"("normal")"},
      {R"({"rules": {"bombMin": 20, "bombMax": 2}})", "rules.bombMax", "20"},
      {R"({"rules": {"powers": ["clone", 3, "freeze"]}})", "rules.powers", R"(["clone","freeze"])"},
      {R"({"rules": {"skills": [{"scale": 900, "kick": 0}]}})", "rules.skills",
       R"([{"scale":2.0,"kick":0.5,"move":1.0,"jump":1.0},{"scale":1.0,"kick":1.0,"move":1.0,"jump":1.0}])"},
      {R"({"bot": {"rule": 99, "difficulty": -1}})", "bot", R"({"difficulty":1,"rule":10,"behaviour":0,"goal":0})"},
      {"[1, 2", "rules.matches", "1"},
  };
  for (const auto& c : cases) EXPECT_EQ(rewritten(c.document).object(c.path).dump(), c.becomes) << c.document;
}

TEST_F(RoomDocument, ThePasswordRestsOnlyInTheSecretStoreAndOutlastsAnEdit) {
  Stored<std::string> stored("playerRoomSettings");
  stored = R"({"name": "Old", "password": "sesame"})";
  RoomRules settings = storedRoomSettings();
  EXPECT_EQ(settings.roomPassword, "sesame");
  EXPECT_EQ(stored.get().find("sesame"), std::string::npos);

  settings.roomPassword = "";
  storeRoomSettings(settings, false);
  EXPECT_EQ(storedRoomSettings().roomPassword, "sesame");
  storeRoomSettings(settings, true);
  EXPECT_EQ(storedRoomSettings().roomPassword, "");
}

}  // namespace
