// What other features report to the missions, by play.
#include "PlayedMatch.h"
#include "core/RobotMatches.h"
#include "game/hud/MenuInGameUseItem.h"
#include "progress/missions/MissionService.h"
#include "social/SocialWorld.h"
#include "social/friends/Api.h"
#include "social/friends/Commands.h"
#include "social/profile/Api.h"

namespace {

struct AskedByEve {  // asks before the login, so that no dialog opens by itself
  AskedByEve() { server.as("eve").ask(command::addFriend, {{"fid", server.player().id}}); }
  FakeServer server;
};

struct MissionReports : testing::Test, AskedByEve {
  void askForFriendship() {
    engine::showPage(engine::make<QuietPage>());
    t.step(5);
    showUserProfile(server.player("bob").idText());
    t.tap("Add As Friend");
    t.tap("Yes");
  }
  void acceptFriendship() {
    t.closeAll();
    FriendManager::openFriendPopup(true);
    t.tap("accept");
  }

  void use(const char* power) {
    t.match().stage.useItemMenu->setSelected({power});
    t.match().stage.useItemMenu->reset();
    t.hit(KeyAction::topPower);
    t.idle(2);
  }
  void scoreAndPlayOn() {
    t.scoreGoal();
    t.idle(125);
    t.parkBall();
  }
  void scoreWith(const char* power) {
    scoreAndPlayOn();  // one without it does not count
    use(power);
    scoreAndPlayOn();
  }
  void scoreWithPowerShot() {
    t.match().ball.launch({.x = t.me().body.x + 40 * t.ahead(), .y = -40});
    use("ballfreeze");
    use("powershot");
    t.hit(KeyAction::lowKick);
    t.idle(2);
    scoreAndPlayOn();
  }
  void bombTheRival() {
    use("explodeBall");
    t.match().ball.frozen = false;
    t.match().ball.launch({.x = t.rival().body.x, .y = -10, .vy = -4});
    t.idle(6);
  }
  void sendTwoSmileys() {
    t.open("Modes");
    robotsToBeat() = 1;
    launchMatch({.roomFeatures = {RoomFeature::noSuperPowers}});
    ASSERT_TRUE(t.comes(Game::isCurrentlyPlayingMatch, 60));
    for (int i = 0; i < 2; ++i) {
      t.tap("emotes");
      t.tap("emote1");
    }
  }

  PlayedMatch t{{.pictures = false}, &server};
};

TEST_F(MissionReports, EachDeedCountsOnce) {
  using enum DailyMissionEventType;
  const struct {
    DailyMissionEventType type;
    const char* power;
    Fn deed;
  } cases[] = {{AddFriends, "", [&] { askForFriendship(); }},
               {AddFriends, "", [&] { acceptFriendship(); }},
               {ScoreWithPower, "Invisibility",
                [&] {
                  t.begin({.rules = {.length = 300, .timeWasting = false}});
                  scoreWith("invisibility");
                }},
               {ScoreWithPower, "Giant Player", [&] { scoreWith("playerup"); }},
               {ScoreWithPower, "Freeze", [&] { scoreWith("freeze"); }},
               {ScoreWithPower, "Large Goal", [&] { scoreWith("goallarge"); }},
               {ScoreWithPower, "Move Reverse", [&] { scoreWith("movereverse"); }},
               {ScoreWithPower, "Power Shot", [&] { scoreWithPowerShot(); }},
               {FaintOpponents, "", [&] { bombTheRival(); }},
               {SendSmileys, "", [&] { sendTwoSmileys(); }}};
  MissionCounter& today = MissionService::get().today;
  for (const auto& [type, power, deed] : cases) {
    SCOPED_TRACE(sformat("mission %i %s", int(type), power));
    DailyMission mission{.type = type, .paramText = power};
    mission.target = mission.goal = 9;
    today.begin({mission});
    ASSERT_NO_FATAL_FAILURE(deed());
    t.step(5);
    EXPECT_EQ(today.missions.at(0).progress, 1);
  }
}

}  // namespace
