/*
 * Runs the team manager against a test server whose clubs and players can be changed behind the
 * program's back. A test typically alters the server's world or its answers, lets the program ask
 * again through refresh, and then compares what the manager holds, shows or sends. Much of it
 * concerns timing: answers that are late, lost or older than the player's last action must not
 * undo that action or raise a popup. The last two tests need no server and feed JSON straight to
 * the record readers.
 */
#include <gtest/gtest.h>

#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/Signals.h"
#include "core/UserSettings.h"
#include "store/boosters/Api.h"
#include "teams/TeamWorld.h"
#include "teams/service/Commands.h"

TEST(TeamManager, KnowsTheOwnTeamAndAsksAgainOnlyAfterFiveMinutes) {
  TeamWorld t;
  EXPECT_EQ(t.teams.getTeamData().name, "Big Heads");
  EXPECT_EQ(t.teams.getTeamData().matchLeftCount, 20);
  EXPECT_EQ(t.teams.getMyRole(), CaptainType::captain);

  // The count is taken before both fetches, so the final before + 1 also proves that the first
  // fetch, made while the data was fresh, asked nothing and still called back at once.
  const int before = t.server.times(command::teamDetail);
  bool done = false;
  t.teams.fetchTeamData(false, [&] { done = true; });
  EXPECT_TRUE(done);
  // One second past the 300 for which an unforced fetch is content with the data it has.
  t.sleep(301);
  t.teams.fetchTeamData(false);
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::teamDetail) == before + 1; }));

  // A refused question says nothing about membership, so the known team must survive it. Only
  // putting the account aside forgets the team.
  t.server.refuse(command::teamDetail);
  ASSERT_TRUE(t.refresh());
  EXPECT_TRUE(t.teams.hasTeam());
  putAccountAside();
  EXPECT_FALSE(t.teams.hasTeam());
}

TEST(TeamManager, TellsOfAnAcceptedRequestAndOfAKick) {
  TeamWorld t("bob");
  const standin::Player& bob = t.server.player("bob");
  const int id = t.server.player("ada").team.id;
  // The admission happens on the server alone, so bob's program can learn of it only by the next
  // refresh, from the difference to what it knew.
  t.clubs.admit(*t.clubs.find(id), t.server.player("bob"));
  ASSERT_TRUE(t.refresh());
  ASSERT_TRUE(t.sees("Your join request for Big Heads is accepted!"));
  t.tap("Go To Team");
  ASSERT_TRUE(t.comes([&] { return t.find("wall"); }));
  t.open("Store");
  t.open("Modes");

  // Ada removes bob through a request of her own, which again leaves bob's program to discover the
  // change by itself.
  t.server.as("ada").ask(command::teamMembership, {{"userid2", bob.idText()}, {"clanid", id}, {"action", "remove"}});
  ASSERT_TRUE(t.refresh());
  ASSERT_TRUE(t.sees("You were kicked from the team."));
  EXPECT_TRUE(t.findText("Big Heads"));
}

TEST(TeamManager, WhoLeavesOrFoundsATeamIsToldNothingThoughTheProgramEndsBeforeTheAnswer) {
  TeamWorld t;
  const standin::Player& ada = t.server.player();
  // The honest answer is worked out first, so the server really changes the team, and only then is
  // it replaced by an empty one. Without that order the request would have had no effect to
  // discover later.
  t.server.meddler = [](int number, const std::function<standin::Answer()>& honest) {
    const standin::Answer answer = honest();
    return number == command::teamMembership || number == command::saveTeam ? standin::Answer{} : answer;
  };
  // Plays a restart: the manager forgets its state and loads the team afresh. The 60 steps give a
  // wrongly raised popup time to appear before the popups are counted.
  auto startsAnewInPeace = [&] {
    t.teams.putAccountAside();
    ASSERT_TRUE(t.refresh());
    t.step(60);
    EXPECT_EQ(t.popups(), 0u);
  };
  // Leaving comes first because founding a team needs a player without one. Each wait looks at the
  // server's clubs, as the program gets no useful answer to wait for.
  t.teams.quitTeam(app, {});
  ASSERT_TRUE(t.comes([&] { return !t.clubs.of(ada); }));
  startsAnewInPeace();
  t.teams.createTeam(app, "Killers", "", 1, true, {});
  ASSERT_TRUE(t.comes([&] { return t.clubs.of(ada); }));
  startsAnewInPeace();
}

TEST(TeamManager, WhoLeavesOrFoundsATeamIsToldNothingByTheAnswerToAnOlderQuestion) {
  TeamWorld t;
  // The two seconds keep the team question open while the player acts, so its answer arrives after
  // the step and may still describe the state before it.
  t.server.delay(command::teamDetail, 2);
  // The flag is what hasTeam must say afterwards. The second step builds on the first, which
  // leaves the player without a team.
  const std::pair<Fn, bool> steps[] = {{[&] { t.teams.quitTeam(app, {}); }, false},
                                       {[&] { t.teams.createTeam(app, "Killers", "", 1, true, {}); }, true}};
  for (const auto& [step, hasTeam] : steps) {
    const int before = t.server.times(command::teamDetail);
    t.teams.fetchTeamData(true);
    ASSERT_TRUE(t.comes([&] { return t.server.times(command::teamDetail) > before; }));
    step();
    // Ten seconds outlast the delay of two, so the old answer has surely come in before the
    // checks.
    t.pass(10);
    EXPECT_EQ(t.popups(), 0u);
    EXPECT_EQ(t.teams.hasTeam(), hasTeam);
  }
}

TEST(TeamManager, TwoDetailsAtOnceKeepTheirTeamsAndWhatTheyDoNotName) {
  TeamWorld t;
  // Gives the own team a chest with a single reward, which must still be there after the later
  // team details.
  t.clubs.ownTeamAsked.connect(app, [](auto&, auto&, standin::World::Members& result) {
    result.insert_or_assign("warschest", Body::literal(R"({"rewards":[{"reward":"gold","value":70}]})"));
  });
  ASSERT_TRUE(t.refresh());
  const Team before = t.teams.getTeamData();
  const int own = before.clanId;
  // Connected only after the refresh, so "before" holds the full values and the later details lack
  // these four. A missing field must leave the known value alone instead of resetting it.
  t.clubs.clubDescribed.connect(app, [](auto&, auto&, standin::World::Members& club) {
    for (const char* key : {"chat_ip", "chat_port", "warsRemainingTime", "matchLeftCount"}) club.erase(key);
  });
  std::map<int, TeamWithMembers> got;
  // Both questions are open together, and each callback files its team under the id it asked for,
  // so mixed up answers show as a wrong clanId.
  for (int id : {own, own + 1}) t.teams.getTeamDetail(app, id, [&got, id](const TeamWithMembers& team) { got[id] = team; });
  ASSERT_TRUE(t.comes([&] { return got.size() == 2; }));
  for (const auto& [id, found] : got) {
    EXPECT_EQ(found.team.clanId, id);
    // Somebody is online in the own team only, so members handed to the wrong team would be
    // noticed as well.
    EXPECT_EQ(std::ranges::any_of(found.members, &TeamMember::isOnline), id == own);
  }
  const Team& now = t.teams.getTeamData();
  EXPECT_EQ(now.clanId, own);
  EXPECT_EQ(now.chestRewards.size(), 1u);
  EXPECT_EQ(std::tuple(now.chatIp, now.chatPort, now.matchLeftCount), std::tuple(before.chatIp, before.chatPort, 20));
  EXPECT_FALSE(t.teams.teamMatchesRun());
}

TEST(TeamManager, AFullTeamHasRoomAgainOnceAMemberIsKicked) {
  TeamWorld t;
  // Lowers the limit to 12, which the team's members already reach.
  t.clubs.clubDescribed.connect(app, [](auto&, auto&, standin::World::Members& club) { club.insert_or_assign("member_max", 12); });
  ASSERT_TRUE(t.refresh());
  EXPECT_TRUE(t.teams.getTeamData().isFull());
  t.teams.kickMember("7");
  // Checked right after the call with no wait between, so the manager has to lower its own count
  // when it sends the kick and not when the answer comes.
  EXPECT_FALSE(t.teams.getTeamData().isFull());
}

TEST(TeamManager, WhatSetOutBeforeAnAnswerBringsNobodyBack) {
  TeamWorld t;
  standin::Club& club = *t.clubs.of(t.server.player());
  // The half second keeps the approvals and kicks open while the lists are fetched. People already
  // dealt with must not reappear in them.
  t.server.delay(command::teamMembership, .5f);
  // Loops over a copy, because admitting an applicant changes the club's own set.
  for (const int applicant : std::set(club.applicants)) t.teams.approveJoinRequest(std::to_string(applicant));
  std::optional<size_t> applicants, members;
  t.teams.getAwaitingRequests(app, [&](const auto& waiting) { applicants = waiting.size(); });
  ASSERT_TRUE(t.comes([&] { return applicants.has_value(); }));
  EXPECT_EQ(applicants, 0u);

  for (const standin::Player* member : t.clubs.members(club))
    if (club.roles[member->id] == "member") t.teams.kickMember(member->idText());
  t.teams.getTeamDetail(app, club.id, [&](const TeamWithMembers& team) { members = team.members.size(); });
  ASSERT_TRUE(t.comes([&] { return members.has_value(); }));
  // Only plain members were kicked, so those with a higher role remain, and the manager's own
  // count has to agree with the fetched list.
  EXPECT_EQ(members, 3u) << "the captain and his assistants";
  EXPECT_EQ(t.teams.getTeamData().memberApproved, 3);
}

TEST(TeamManager, CountsInvitationsUntilTheyAreSeen) {
  TeamWorld t("bob");
  // Sleeps past the five minutes so that the count may be renewed, then reads it straight after
  // the call. A result of -1 means that the callback did not run at once.
  auto badge = [&] {
    int count = -1;
    t.sleep(301);
    t.teams.getBadgeCount([&](int n) { count = n; });
    return count;
  };
  EXPECT_EQ(badge(), 1);
  std::vector<Team> offered;
  t.teams.getTeamOffer(app, [&](const PageOf<Team>& page) { offered = page.rows; });
  ASSERT_TRUE(t.comes([&] { return !offered.empty(); }));
  EXPECT_EQ(offered[0].listKind, TeamListKind::invitation);
  EXPECT_NE(offered[0].invitorName, "");
  // The inviting team must stand in the list once, not a second time as an ordinary offer.
  EXPECT_EQ(std::ranges::count(offered, offered[0].clanId, &Team::clanId), 1);
  EXPECT_EQ(badge(), 0);

  auto& invited = t.clubs.find(offered[0].clanId)->invited;
  // Takes the invitation out whole, so that exactly the same entry can be put back below.
  const auto invitation = invited.extract(t.server.player("bob").id);
  ASSERT_TRUE(t.refresh());
  EXPECT_EQ(badge(), 0);
  // The same invitation counts again because it was gone during a refresh in between. What has
  // been seen is therefore remembered only as long as the invitation lasts.
  invited.insert({invitation.key(), invitation.mapped()});
  ASSERT_TRUE(t.refresh());
  EXPECT_EQ(badge(), 1) << "a new one";
}

TEST(TeamManager, AFormerTeamsApplicantsLeaveTheBadge) {
  TeamWorld t;
  int badge = -1;
  auto count = [&] { t.teams.getBadgeCount([&](int n) { badge = n; }); };
  t.sleep(301);
  count();
  ASSERT_TRUE(t.comes([&] { return badge == 2; }));
  // The server keeps membership in two places, the club's roles and the player's team, and both
  // have to be cleared for a player without a team.
  t.clubs.of(t.server.player())->roles.erase(t.server.player().id);
  t.server.player().team = {};
  ASSERT_TRUE(t.refresh());
  count();
  // No wait here: the two applicants must drop out with the team itself and not at the next count.
  EXPECT_EQ(badge, 0);
}

TEST(TeamManager, ACollectedChestBringsTheNewBalance) {
  TeamWorld t;
  // The answer only says ok while the server's gold rises to 777, so the program must ask for the
  // balance by itself to show it.
  t.server.answer(command::teamReward, [&](const Json&) {
    t.server.player().startWith({.gold = 777});
    return R"({"status":"ok"})";
  });
  t.teams.collectBagReward(app, BagTypeNew::chest, {});
  EXPECT_TRUE(t.comes([] { return UserSettings::getInstance()->getGold() == 777; }));
  EXPECT_EQ(t.server.latest(command::teamReward).dump(), R"({"reqtype":"chestreward"})");
}

TEST(TeamManager, ABoosterFromTheChestOrABagWorksAtOnce) {
  TeamWorld t;
  int seconds = 0;
  t.clubs.ownTeamAsked.connect(app, [](auto&, auto&, standin::World::Members& result) {
    // Gold is marked as collected and the booster is not, so only the second reward is still to be
    // had.
    auto reward = [](const char* name, bool collected) {
      return Body{{"bagtype", BagTypeNew::bronze}, {"reward", name}, {"collected", collected}, {"isCollected", collected}};
    };
    const Body rewards{{"rewards", std::vector{reward("gold", true), reward("x2_gold", false)}}};
    for (const char* source : {"warschest", "multibag"}) result.insert_or_assign(source, rewards);
  });
  t.server.answer(command::teamReward, [](const Json&) { return R"({"status":"ok"})"; });
  t.server.answer(command::specialItemTimes, [&](const Json&) { return sformat(R"({"status":"ok","result":{"x2_gold":%i}})", seconds); });
  ASSERT_TRUE(t.refresh());
  for (const BagTypeNew source : {BagTypeNew::chest, BagTypeNew::bronze}) {
    // The server grants 1000 seconds in the first round and 2000 in the second. The second check
    // wants more than 1500, which the first round's remainder cannot satisfy, so each source must
    // fetch the times anew.
    seconds += 1000;
    t.teams.collectBagReward(app, source, {});
    EXPECT_TRUE(t.comes([&] { return SpecialProductManager::getInstance()->getX2TimeLeft(Booster::doubleGold) > seconds - 500; }))
        << int(source);
  }
}

TEST(TeamManager, WritesEachRequestInItsOwnForm) {
  TeamWorld t;
  const std::string me = t.server.player().idText(), team = std::to_string(t.teams.getTeamData().clanId);
  // The bodies are compared as text, so key order and the type of each number matter: upgrading
  // sends the clan id as a string, quitting sends it as a number. Clan 0 and page 1 are left out
  // of the leaderboard request.
  const struct {
    int number;
    Fn send;
    std::string body;
  } cases[] = {
      {command::teamMembership, [&] { t.teams.upgradeMember("7"); }, R"({"userid2":"7","clanid":")" + team + R"(","action":"upgrade"})"},
      {command::teamMembership, [&] { t.teams.quitTeam(app, {}); },
       R"({"clanid":)" + team + R"(,"action":"remove","userid2":")" + me + "\"}"},
      {command::saveTeam, [&] { t.teams.updateTeam(app, 5, "\"", 3, 100, false, {}); },
       R"({"clanid":5,"name":"","description":"\"","icon":3,"min_supporter":100,"type":"private"})"},
      {command::teamList, [&] { t.teams.getTeamRankPage(app, 3, {}); }, R"({"paged":"3"})"},
      {command::teamReward, [&] { t.teams.collectBagReward(app, BagTypeNew::silver, {}); }, R"({"bag":2,"reqtype":"getmultireward"})"},
      {command::teamMatchAction, [&] { t.teams.callTeamToMatches(app, {}); },
       R"({"action":"calltoteam","text":"ada needs you! Big Heads is calling you for the team matches."})"},
      {command::teamMatchesList, [&] { t.teams.fetchTeamMatchesLeaderBoard(app, 0, 3, {}); },
       R"({"perpage":10,"listtype":"all","paged":3})"},
      {command::teamMatchesList, [&] { t.teams.fetchTeamMatchesLeaderBoard(app, 812, 1, {}); },
       R"({"perpage":10,"listtype":"all","clanid":812})"}};
  for (const auto& c : cases) {
    // Refusing each request leaves the team as it was, so the quit in the second case does not
    // spoil the cases after it.
    t.server.refuse(c.number);
    const int before = t.server.times(c.number);
    c.send();
    ASSERT_TRUE(t.comes([&] { return t.server.times(c.number) > before; })) << c.body;
    EXPECT_EQ(t.server.latest(c.number).dump(), c.body);
  }
}

TEST(TeamRecords, ReadBagsByTheirRules) {
  const BagData single =
      TeamManager::createSingleBagFromJson(Json::parse(R"({"bagstep":12,"bagmax":10,"bagtype":3,"reward":{"error":1}})"));
  // Step 12 is cut to the maximum of 10, type 3 is read as 2, and a reward that holds an error
  // does not count as pending.
  EXPECT_EQ(std::tuple(single.bagStep, single.bagType, single.rewardPending), std::tuple(10, 2, false));
  // The same record differs by type: with step 9 and maximum 8, type 3 raises the maximum to 9 and
  // is complete, while type 2 keeps 8 and is not.
  for (const auto& [type, most, completed] : {std::tuple(3, 9, true), std::tuple(2, 8, false)}) {
    const BagDataNew bags = TeamManager::createBagDataFromJson(
        Json::parse(sformat(R"({"bagtype":%i,"bagstep":9,"bagmax":8,"usermax":4,"rewards":[{"isCollected":true},{}]})", type)));
    EXPECT_EQ(std::tuple(bags.bagMax, bags.allBagsCompleted, bags.userMax), std::tuple(most, completed, 0));
    EXPECT_FALSE(bags.rewards.at(0).notCollected);
    // A reward without the flag counts as not yet collected.
    EXPECT_TRUE(bags.rewards.at(1).notCollected);
  }
}

TEST(TeamRecords, AMemberSurvivesTheWallAndNonsenseReadsAsNothing) {
  Play t;
  const TeamMember sent{
      .userName = "ada", .style = {.head = 4, .kombin = 2}, .userId = "12", .role = CaptainType::assistant, .supporters = 9};
  TeamMember read;
  read.fromJson(Json::parse(sent.ToJson().text()));
  EXPECT_EQ(read.ToJson().text(), sent.ToJson().text());
  // Read over the earlier member: a numeric id becomes text, an unknown role becomes none, an
  // unusable style gives -1, and the missing supporter count keeps its 9.
  read.fromJson(Json::parse(R"({"userName":5,"style":[],"userId":12345,"captainType":77})"));
  EXPECT_EQ(std::tuple(read.userId, read.role, read.style.kombin, read.supporters), std::tuple("12345", CaptainType::none, -1, 9));
}
