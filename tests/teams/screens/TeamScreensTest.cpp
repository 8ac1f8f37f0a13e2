#include <gtest/gtest.h>

#include "Monkey.h"
#include "Sight.h"
#include "core/Delegate.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/Keys.h"
#include "social/friends/Api.h"
#include "social/profile/Api.h"
#include "teams/TeamWorld.h"
#include "teams/chat/Commands.h"
#include "teams/screens/Api.h"
#include "teams/screens/PopupCreateTeam.h"
#include "teams/screens/PopupTeamSettings.h"
#include "teams/service/Commands.h"
#include "teams/wall/Api.h"
#include "ui/Counters.h"
#include "ui/Make.h"

namespace {

struct TeamVisit : TeamWorld {
  explicit TeamVisit(const std::string& name = "ada") : TeamWorld(name) { Stored<bool>("sawInfoTeam") = true; }
  void settle() { step(45); }
  void write(std::string_view field, std::string_view text) {
    tap(field);
    type(text);
    type("\n");
    settle();
  }
  void sign() {
    const Node* pad = find("pad");
    press(pad->toScreen({-100, 0}));
    for (int i = 0; i < 30; ++i) {
      drag(pad->toScreen({-100 + 6.f * float(i), 30 * std::sin(float(i))}));
      step();
    }
    release();
    settle();
  }
  void fillInForm(std::string_view name) {
    teams.openTeamPopup();
    tap("Create Team");
    tap("Select Logo");
    tap("logo 9");
    write("Team Name", name);
    write("Team Slogan", "Önde giden, biz");
    sign();
  }
  void submitForm() {
    tap("create");
    tap("Create  50");
  }
  void openOwnMembers() {
    teams.getTeamDetail(app, teams.getTeamData().clanId, [](const TeamWithMembers& team) { openTeamMembers(team); });
  }
  standin::Club& club(std::string_view name) {
    const std::vector<standin::Club*> all = clubs.ranking();
    return **std::ranges::find(all, name, &standin::Club::name);
  }
};

}  // namespace

TEST(TeamFounding, NeedsFansThenDiamonds) {
  TeamVisit t("bob");
  t.teams.openTeamPopup();
  t.tap("Create Team");
  ASSERT_TRUE(t.sees("You must have at least 50 fans"));
  t.tap("Okay");
  UserSettings::getInstance()->setSupporters(50);
  t.tap("Create Team");
  EXPECT_TRUE(t.sees("Creating a team costs 50 diamonds."));
}

TEST(TeamFounding, TakesFourStepsAndASecondTryAfterARefusal) {
  TeamVisit t("cem");
  t.fillInForm(" ab ");
  EXPECT_LT(t.find("pad")->parent()->parent()->child("create")->toScreen({}).y, 0) << "the name is too short";
  t.write("ab", "c.");

  t.server.answer(command::saveTeam, [](const Json&) { return R"({"status":"no"})"; });
  t.submitForm();
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::saveTeam) == 1 && t.find("create"); }));
  t.tap("wipe");
  t.tap("create");
  EXPECT_FALSE(t.findText("Create  50"));
  t.sign();

  t.server.answer(command::saveTeam, {});
  t.submitForm();
  ASSERT_TRUE(t.comes([&] { return t.find("approved"); }));
  ASSERT_TRUE(t.reachesWall());
  EXPECT_FALSE(PopupCreateTeam::getActivePopup());
  const Team& team = t.teams.getTeamData();
  EXPECT_EQ(std::tuple(team.name, team.description, team.icon), std::tuple("ab c", "Önde giden, biz", 9));
  EXPECT_EQ(UserSettings::getInstance()->getDiamond(), 150);
}

TEST(TeamFounding, TheBackKeyAsksBeforeItThrowsTheFormAway) {
  TeamVisit t("cem");
  t.fillInForm("Killers");
  const char* question = "Are you sure you want to close?";
  t.back();
  ASSERT_TRUE(t.sees(question));
  t.back();
  EXPECT_TRUE(t.comes([&] { return !t.findText(question); }));
  EXPECT_TRUE(t.findText("Killers"));
  t.back();
  t.dismiss(question, "Yes");
  EXPECT_FALSE(PopupCreateTeam::getActivePopup());
}

TEST(TeamFounding, AfterTheTabKeyNoHandLiesOverWhatIsTyped) {
  TeamVisit t("cem");
  t.teams.openTeamPopup();
  t.tap("Create Team");
  t.tap("Select Logo");
  t.tap("logo 9");
  t.tap("Team Name");
  t.type("Killers");
  t.key(engine::keycode::tab, true);
  t.key(engine::keycode::tab, false);
  t.settle();
  t.type("We head");
  t.settle();
  t.keepPicture("tab");
  EXPECT_EQ(t.find("hand")->opacity(), 0);
  t.type("\n");
  t.settle();
  EXPECT_EQ(t.find("hand")->opacity(), 255) << "at the signature";
}

TEST(TeamFounding, ARestingHandDrawsNoLinesAcrossTheSignature) {
  TeamVisit t("cem");
  t.teams.openTeamPopup();
  t.tap("Create Team");
  t.settle();
  const Node* pad = t.find("pad");
  const Vec2 between = pad->toScreen({0, -30});
  const Color paper = t.pixel(between);
  t.press(pad->toScreen({-100, -30}), 0);
  t.step();
  t.press(pad->toScreen({100, -30}), 1);
  t.step();
  for (float x : {-99.f, -98.f}) {
    t.drag(pad->toScreen({x, -30}), 0);
    t.step();
    t.drag(pad->toScreen({-x, -30}), 1);
    t.step();
  }
  EXPECT_EQ(t.pixel(between), paper);
  EXPECT_NE(t.pixel(pad->toScreen({-99, -30})), paper);
}

TEST(TeamFounding, AfterSilenceAsksWhetherTheTeamExists) {
  TeamVisit t("cem");
  t.fillInForm("Quiet Ones");
  auto submitInVain = [&](int times) {
    t.submitForm();
    ASSERT_TRUE(t.comes([&] { return t.server.times(command::saveTeam) == times; }));
    t.server.drop();
  };
  t.server.mute(command::saveTeam);
  submitInVain(1);
  ASSERT_TRUE(t.comes([&] { return t.findText("Connection Error"); }, 60));
  t.tap("Okay");

  t.server.mute(command::saveTeam, false);
  t.server.meddler = [](int number, const std::function<standin::Answer()>& honest) {
    const standin::Answer answer = honest();
    return number == command::saveTeam ? standin::Answer{} : answer;
  };
  submitInVain(2);
  ASSERT_TRUE(t.comes([&] { return t.find("approved"); }, 60));
  EXPECT_TRUE(t.comes([] { return UserSettings::getInstance()->getDiamond() == 150; }));
}

TEST(TeamSheet, AppliesCancelsAndTellsOfABan) {
  TeamVisit t("bob");
  standin::Club& club = t.club("Big Heads");
  const int bob = t.server.player("bob").id;
  club.minSupporters = t.server.player("bob").supporters;
  t.teams.showTeamInfo(club.id);
  t.tap("Join");
  t.tap("Okay");
  EXPECT_TRUE(club.applicants.contains(bob));
  t.closeAll();
  t.teams.showTeamInfo(club.id);
  t.tap("Cancel Request");
  t.tap("Okay");
  EXPECT_TRUE(t.comes([&] { return !club.applicants.contains(bob); }));
  club.kicked[bob] = t.server.world.now();
  t.tap("Join");
  EXPECT_TRUE(t.sees("you can't join again before 24 hours"));
}

TEST(TeamSheet, WhoIsAcceptedMeanwhileDoesNotCancelHimselfOutOfTheTeam) {
  TeamVisit t("bob");
  standin::Club& club = t.club("Big Heads");
  standin::Player& bob = t.server.player("bob");
  club.applicants.insert(bob.id);
  t.teams.showTeamInfo(club.id);
  ASSERT_TRUE(t.sees("Cancel Request"));
  t.clubs.admit(club, bob);
  t.server.mute(command::teamDetail);
  t.tap("Cancel Request");
  t.dismiss("Connection Error");
  t.server.mute(command::teamDetail, false);
  t.tap("Cancel Request");
  t.dismiss("Your join request for Big Heads is accepted!");
  t.settle();
  EXPECT_EQ(t.popups(), 1u) << "told once";
  EXPECT_TRUE(club.roles.contains(bob.id));
  t.tap("Go To Team");
  EXPECT_TRUE(t.reachesWall());
}

TEST(TeamSheet, MarksThePlayerWhoseProfileLedThere) {
  TeamVisit t("bob");
  standin::Club& club = t.club("Big Heads");
  const std::vector<standin::Player*> members = t.clubs.members(club);
  t.teams.showTeamInfo(club.id, members[1]->idText());
  ASSERT_TRUE(t.sees(members[1]->name));
  const auto colour = [&](size_t member) { return static_cast<Label*>(t.findText(members[member]->name))->style().color; };
  EXPECT_EQ(colour(1), ink::own);
  EXPECT_NE(colour(0), ink::own);
}

TEST(TeamSheet, AFullTeamTakesNobody) {
  TeamVisit t("bob");
  standin::Club& club = t.club("Big Heads");
  club.minSupporters = 0;
  t.teams.clanMemberCountMax = int(club.roles.size());
  t.teams.showTeamInfo(club.id);
  t.tap("Team is Full");
  t.step(60);
  EXPECT_EQ(t.server.times(command::teamMembership), 0);
}

TEST(TeamSheet, JoinsTheTeamThatInvited) {
  TeamVisit t("bob");
  t.teams.openTeamPopup();
  const auto invitationCounted = [&] {
    const Node* join = t.findText("Join");
    return join && std::ranges::count(sight::texts(join->parent()), "1");
  };
  EXPECT_TRUE(t.comes(invitationCounted)) << "one team has invited him";
  t.tap("Join");
  ASSERT_TRUE(t.sees("invited you"));
  t.back();
  EXPECT_FALSE(invitationCounted()) << "he has seen it";
  t.tap("Join");
  t.tap("invited you");
  ASSERT_TRUE(t.comes([&] { return t.find("rank"); }));
  EXPECT_FALSE(t.findText("Team Suggestions For You"));
  t.tap("Join");
  t.tap("Yes");
  ASSERT_TRUE(t.reachesWall());
  t.settle();
  EXPECT_FALSE(t.findText("Congratulations"));
  closeTeamWall();
  EXPECT_TRUE(t.comes([&] { return t.find("team"); }));
  EXPECT_FALSE(t.find("teamBadge"));
}

TEST(TeamSheet, ARefusalOnTheMatchPageIsTold) {
  TeamVisit t("bob");
  standin::Club& club = t.club("Big Heads");
  club.minSupporters = 0;
  t.teams.showTeamInfo(club.id);
  ASSERT_TRUE(t.sees("Join"));
  delegate()->pageState = pages::Game;
  t.server.refuse(command::teamMembership, "You can't join.");
  t.tap("Join");
  EXPECT_TRUE(t.sees("You can't join."));
}

TEST(TeamEntry, OffersNothingDuringMaintenance) {
  TeamVisit t("bob");
  delegate()->teamDisabled = true;
  t.teams.openTeamPopup();
  ASSERT_TRUE(t.sees("Maintenance!"));
  EXPECT_FALSE(t.findText("Create Team"));
}

TEST(TeamEntry, LeadsWhoHasATeamByNowToItsWall) {
  TeamVisit t("bob");
  t.teams.openTeamPopup();
  ASSERT_TRUE(t.sees("Create Team"));
  t.clubs.admit(t.club("Big Heads"), t.server.player("bob"));
  ASSERT_TRUE(t.refresh());
  t.tap("Create Team");
  EXPECT_TRUE(t.reachesWall());
}

TEST(TeamEntry, IsNotOfferedToAMemberByASilentServer) {
  TeamVisit t;
  t.teams.putAccountAside();
  t.server.mute(command::teamDetail);
  t.teams.openTeamPopup();
  t.dismiss("Connection Error");
  EXPECT_EQ(t.popups(), 0u);
  t.server.mute(command::teamDetail, false);
  ASSERT_TRUE(t.refresh());
  t.server.mute(command::teamDetail);
  t.teams.openTeamPopup();
  EXPECT_TRUE(t.reachesWall()) << "he is known as a member";
}

TEST(TeamEntry, RefusedListsOpenEmptyAndComeAtTheNextTry) {
  TeamVisit t("bob");
  t.server.refuse(command::teamList);
  t.teams.openTeamPopup();
  t.tap("Join");
  ASSERT_TRUE(t.sees("No Results"));
  t.server.answer(command::teamList, {});
  t.tap("All Teams");
  ASSERT_TRUE(t.sees(t.clubs.ranking().front()->name));
  EXPECT_FALSE(t.findText("No Results"));
}

TEST(TeamBadge, CountsUnreadMessagesElseApplicantsUntilTheyAreSeen) {
  TeamVisit t;
  auto badgeShows = [&](const std::string& count) {
    return t.comes([&] {
      const auto* badge = static_cast<Badge*>(t.find("teamBadge"));
      return t.find("team") && (badge ? badge->label->text() : "") == count;
    });
  };
  ASSERT_TRUE(badgeShows("2"));
  t.teams.openTeamPopup();
  t.tap("joinRequests");
  ASSERT_TRUE(t.sees("(2)"));
  t.back();
  ASSERT_TRUE(t.comes([] { return Stored<std::string>("lastSeenMessageStamp").get() != ""; }));
  closeTeamWall();
  ASSERT_TRUE(badgeShows(""));

  t.server.answer(command::countUnread, [](const Json&) { return R"({"status":"ok","count":3})"; });
  t.open("Store");
  t.sleep(301);
  t.open("Modes");
  ASSERT_TRUE(badgeShows("3"));
  t.teams.openTeamPopup();
  ASSERT_TRUE(t.reachesWall());
  t.open("Store");  // the wall goes without being closed
  t.open("Modes");
  EXPECT_TRUE(badgeShows(""));
}

TEST(TeamLeaderboard, SearchesAndComesBack) {
  TeamVisit t;
  showTeamLeaderboard(noTeamId, TeamListButton::none);
  t.write("Search Team", "bi");
  EXPECT_EQ(t.server.times(command::teamList), 1);
  t.tap(t.findText("bi"));
  t.type("g\n");
  ASSERT_TRUE(t.sees("Search Result"));
  t.settle();
  EXPECT_TRUE(t.findText("Big Heads"));
  EXPECT_FALSE(t.findText("Harbour Lions"));
  t.tap("search");
  EXPECT_TRUE(t.sees("Harbour Lions"));
  t.write("Search Team", "nobody");
  EXPECT_TRUE(t.sees("No Results"));
  t.tap(t.findText("nobody"));
  for (int letter = 0; letter < 6; ++letter) {
    t.key(engine::keycode::backspace, true);
    t.key(engine::keycode::backspace, false);
  }
  t.type("\n");
  EXPECT_TRUE(t.sees("Harbour Lions")) << "an emptied search is none";
  t.settle();

  t.server.mute(command::teamList);
  t.write("Search Team", "big");
  ASSERT_TRUE(t.sees("Connection Error"));
  t.tap("Okay");
  t.server.mute(command::teamList, false);
  t.tap("search");  // the button is still a lens
  EXPECT_TRUE(t.sees("Search Result"));
}

TEST(TeamLeaderboard, OpensFarDownWithAWayToTheTop) {
  TeamVisit t;
  const standin::Club& last = *t.clubs.ranking().back();
  t.teams.showTeamInfo(last.id);
  t.tap("rank");
  ASSERT_TRUE(t.sees("Team Leaderboard"));
  EXPECT_TRUE(t.sees(last.name));
  t.tap("Go To Top");
  EXPECT_TRUE(t.sees(t.clubs.ranking().front()->name));
}

TEST(TeamMembers, AFullTeamInvitesNobody) {
  TeamVisit t;
  standin::Club& club = t.club("Big Heads");
  const std::string stranger = t.server.player("stranger").idText();
  for (const bool full : {false, true}) {
    while (full && club.roles.size() < standin::Teams::mostMembers)
      t.clubs.admit(club, t.server.player(sformat("m%i", int(club.roles.size()))));
    ASSERT_TRUE(t.refresh());
    t.openOwnMembers();
    ASSERT_TRUE(t.sees("Leave"));
    EXPECT_EQ(bool(t.findText("Invite")), !full);
    t.closeAll();
    showUserProfile(stranger);
    ASSERT_TRUE(t.sees("Season Rank"));
    EXPECT_EQ(bool(t.findText("Invite")), !full);
    t.closeAll();
  }
}

TEST(TeamMembers, TheCaptainPromotesAndKicksButNotAtTheWeekend) {
  TeamVisit t;
  standin::Club& club = t.club("Big Heads");
  const auto roles = club.roles;
  t.openOwnMembers();
  t.tap("manage");
  t.tap("role");
  t.tap("Yes");
  ASSERT_TRUE(t.comes([&] { return club.roles != roles; }));
  t.tap("kick");
  t.tap("Yes");
  EXPECT_EQ(t.teams.getTeamData().memberApproved, 11);
  EXPECT_TRUE(t.findText("11/24"));
  ASSERT_TRUE(t.comes([&] { return club.roles.size() == 11; }));

  t.server.world.shiftToWeekend();
  ASSERT_TRUE(t.refresh());
  t.tap("kick");
  ASSERT_TRUE(t.sees("You can't kick any players"));
  t.tap("Okay");
  t.tap("Leave");
  EXPECT_TRUE(t.sees("You can't leave your team"));
}

TEST(TeamMembers, AnAssistantManagesNobodyOfHisRankOrAbove) {
  TeamVisit t;
  standin::Club& club = t.club("Big Heads");
  const std::vector<standin::Player*> members = t.clubs.members(club);
  const char* ranks[] = {"captain", "assistant", "member"};
  int i = 0;
  std::map<std::string, std::string> shown;
  for (const standin::Player* member : members)
    if (member->name != "ada" && i < 3) {
      club.roles[member->id] = ranks[i];
      shown[ranks[i++]] = member->name;
    }
  club.roles[t.server.player().id] = "assistant";
  ASSERT_TRUE(t.refresh());
  t.openOwnMembers();
  t.tap("manage");
  t.settle();
  for (const auto& [rank, name] : shown) {
    const Node* row = t.findText(name)->parent();
    EXPECT_EQ(row->child("kick")->visible(), rank == "member") << rank;
  }
}

TEST(TeamMembers, LeavingStartsAnewOnlyWhenItWorked) {
  TeamVisit t;
  t.server.delay(command::fetchWall, 3);
  t.teams.openTeamPopup();
  t.tap("bannerTitle");
  t.server.refuse(command::teamMembership, "Stay a while");
  t.tap("Leave");
  EXPECT_TRUE(t.sees("You can never be Captain again."));
  t.tap("Yes");
  ASSERT_TRUE(t.sees("Stay a while"));
  t.tap("Okay");
  t.back();
  ASSERT_TRUE(t.reachesWall());

  t.server.answer(command::teamMembership, {});
  t.server.delay(command::teamDetail, 2);
  t.tap("bannerTitle");
  t.tap("Leave");
  t.tap("Yes");
  bool kicked = false;
  auto arrivesOn = [&](int page) {
    return t.comes([&] {
      kicked |= bool(t.findText("You were kicked"));
      return delegate()->pageState == page;
    });
  };
  ASSERT_TRUE(arrivesOn(pages::Splash));
  ASSERT_TRUE(arrivesOn(pages::Modes));
  t.pass(3);
  EXPECT_FALSE(t.teams.hasTeam());
  EXPECT_FALSE(kicked || t.findText("You were kicked"));
}

TEST(JoinRequests, AreAcceptedUntilTheTeamIsFull) {
  TeamVisit t;
  standin::Club& club = t.club("Big Heads");
  t.teams.clanMemberCountMax = 13;
  t.teams.getAwaitingRequests(app, [](const std::vector<TeamMember>& applicants) { openJoinRequests(applicants); });
  t.tap("accept");
  t.tap("Yes");
  ASSERT_TRUE(t.sees("(1)"));
  t.tap("accept");
  ASSERT_TRUE(t.sees("Team is Full"));
  t.tap("Okay");
  t.tap("reject");
  t.tap("Yes");
  EXPECT_TRUE(t.comes([&] { return club.applicants.empty() && club.roles.size() == 13; }));
}

TEST(TeamSettings, StayOpenUntilTheyAreSaved) {
  TeamVisit t;
  standin::Club& club = t.club("Big Heads");
  club.minSupporters = 70;
  ASSERT_TRUE(t.refresh());
  t.teams.openTeamPopup();
  t.tap("teamSettings");
  t.settle();
  EXPECT_FALSE(t.findText("Save"));
  t.tap("up");
  t.tap("Disabled");
  t.write("Use your head!", "Use it twice!");
  t.server.refuse(command::saveTeam, "Not today");
  t.tap("Save");
  ASSERT_TRUE(t.sees("Not today"));
  t.tap("Okay");
  t.server.answer(command::saveTeam, {});
  t.tap("Save");
  ASSERT_TRUE(t.comes([] { return !PopupTeamSettings::getActivePopup(); }));
  EXPECT_EQ(std::tuple(club.minSupporters, club.isPublic, club.slogan), std::tuple(250, true, "Use it twice!"));
  ASSERT_TRUE(t.reachesWall());
  EXPECT_FALSE(t.find("joinRequests")) << "a public team has none";
}

TEST(TeamSettings, LetNobodyInWhoWasTooWeak) {
  TeamVisit t;
  standin::Club& club = t.club("Big Heads");
  club.minSupporters = 150'000;
  ASSERT_TRUE(t.refresh());
  t.teams.openTeamPopup();
  t.tap("teamSettings");
  t.settle();
  t.write("Use your head!", "Use it twice!");
  t.tap("Save");
  ASSERT_TRUE(t.comes([] { return !PopupTeamSettings::getActivePopup(); }));
  EXPECT_EQ(club.minSupporters, 100'000) << "the highest that can be chosen";
}

TEST(TeamScreens, SayWhyTheyDoNotOpen) {
  TeamVisit t;
  t.teams.openTeamPopup();
  ASSERT_TRUE(t.reachesWall());
  const std::pair<const char*, int> doors[] = {
      {"bannerTitle", command::teamDetail}, {"joinRequests", command::teamDetail}, {"teamMatches", command::teamMatchesList}};
  for (const auto& [door, request] : doors) {
    t.server.refuse(request, "Ask again later");
    t.tap(door);
    ASSERT_TRUE(t.sees("Ask again later")) << door;
    t.tap("Okay");
    t.server.answer(request, {});
  }
}

TEST(TeamScreens, WithstandTheMonkeyWithoutATeam) {
  TeamVisit t("cem");
  letMonkeyLoose(t, {.server = &t.server, .open = [&] { t.teams.openTeamPopup(); }});
}

TEST(TeamScreens, WithstandTheMonkeyAsCaptain) {
  TeamVisit t;
  const Fn screens[] = {[&] { t.openOwnMembers(); }, openTeamSettings, [] { openJoinRequests({{.userName = "bob", .userId = "7"}}); },
                        [] { openDailyReport({{.userName = "ada", .userId = "7"}}); }};
  size_t turn = 0;
  letMonkeyLoose(t, {.server = &t.server, .open = [&] { screens[turn++ % std::size(screens)](); }});
}
