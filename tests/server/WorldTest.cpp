#include <gtest/gtest.h>

#include "rooms/hosted/Commands.h"
#include "social/boards/Commands.h"
#include "social/friends/Commands.h"
#include "standin/FakeServer.h"
#include "standin/Garble.h"
#include "standin/Residents.h"
#include "standin/Subject.h"
#include "standin/answers/Shop.h"

namespace standin {
namespace {

enum { promise = 99001, whisper = 99002, nobodys = 99003 };

struct Promises : Subject {
  struct Promise {
    double due = 0;
    Money worth{};
    Body words{};
    std::set<int> witnesses{};
    void keep(Archive& archive) {
      archive("due", due);
      archive("worth", worth);
      archive("words", words);
      archive("witnesses", witnesses);
    }
  };
  std::map<std::string, std::vector<Promise>> given;
  int seeds = 0;

  explicit Promises(World& world) : Subject(world) {
    on(promise, [](const Call&) { return ok({{"as", "whole"}}); });
    byDefault(promise, [](const Call&) { return ok({{"as", "default"}}); });
    on(promise, with("code"), [](const Call&) { return ok({{"as", "code"}}); });
    on(promise, over(Line::Chat), [](const Call&) { return ok({{"as", "chat"}}); });
    hear(whisper, [&world](const Call&) { world.after(60, [&world] { world.push(world.player("bob"), whisper, plain({{"n", 1}})); }); });
  }
  void seed() override { ++seeds; }
  void keep(Archive& archive) override { archive("given", given); }
};
const Enrolled<Promises> promisesEnrolled("promises");

TEST(World, LetsTheBodyOrTheLineChooseAMeaning) {
  FakeServer server;
  EXPECT_EQ(server.as("ada").ask(promise).result.text("as"), "whole");
  EXPECT_EQ(server.as("ada").ask(promise, {{"code", "x"}}).result.text("as"), "code");
  EXPECT_EQ(server.as("ada", Line::Chat).ask(promise).result.text("as"), "chat");
}

TEST(World, HasOneSubjectForEachCommand) { EXPECT_EQ(World().doubled(), std::vector<int>()); }

TEST(World, RefusesAndRemembersWhatNobodyHasRegistered) {
  FakeServer server;
  EXPECT_EQ(server.as("ada").ask(nobodys).error, "Unknown command.");
  EXPECT_EQ(World::takeUnanswered(), std::vector<int>{nobodys});
}

TEST(World, RefusesInTheLanguageOfWhoAsks) {
  FakeServer server;
  server.addPlayer("bob", "secret");
  Person& ada = server.as("ada");
  for (const auto& [language, why] :
       {std::pair{"en", "That name is taken."}, {"de", "Dieser Name ist schon vergeben."}, {"xx", "That name is taken."}}) {
    ada.language = language;
    EXPECT_EQ(ada.ask(6025, {{"username", "bob"}}).error, why);
  }
}

TEST(World, ASignUpNeedsAFreeName) {
  FakeServer server;
  server.addPlayer("Bob", "secret");
  Person& ada = server.as("ada");
  EXPECT_EQ(ada.ask(101, {{"username", "bob"}}).error, "That name is taken.");
  EXPECT_EQ(ada.ask(101, {{"username", "grace"}}).whole.text("username"), "grace");
}

TEST(World, APlayerComesFromWhereHisDeviceSaysOrFromNowhere) {
  FakeServer server;
  Person& ada = server.as("ada");
  for (const std::string country : {"", "DE"}) {
    const std::string name = "grace" + country;
    ada.ask(101, {{"username", name}, {"country", country}});
    EXPECT_EQ(server.as(name).ask(5601).result.text("user.country"), country);
  }
}

TEST(World, ANewNameLeavesAPlayersOwnPassword) {
  FakeServer server;
  server.addPlayer("ada", "secret").startWith({.diamonds = 100});
  Person& ada = server.as("ada");
  EXPECT_NE(ada.ask(6025, {{"username", "grace"}}).result.text("password"), "secret");
  ada.ask(5604, {{"password", "goal7"}});
  EXPECT_EQ(ada.ask(6025, {{"username", "ida"}}).result.text("password"), "goal7");
}

TEST(World, ASeasonLastsFromOneFridayEveningToTheNext) {
  FakeServer server;
  auto minutesLeft = [&] { return server.as("ada").ask(5610).result.number("remainingMinutes"); };
  server.world.shift(60 * (minutesLeft() + 1));
  EXPECT_NEAR(minutesLeft(), 7 * 24 * 60, 2);
  server.world.shift(4 * 3600 - 120);
  EXPECT_FALSE(server.world.weekend());
  server.world.shift(180);
  EXPECT_TRUE(server.world.weekend());
}

TEST(World, ASeasonsEndPaysItsBestAndBeginsTheNextFromZero) {
  FakeServer server;
  server.world.seed();
  Player& ada = server.player("ada");
  ada.points = 5000;
  const Money before = ada.money();
  const auto state = [&] { return server.as("ada").ask(5610).result; };
  const int season = state().number("season");
  const auto passes = [&] { server.world.shift(60 * (state().number("remainingMinutes") + 1)); };
  passes();
  EXPECT_EQ(state().number("season"), season + 1);
  EXPECT_EQ(ada.points, 0);
  EXPECT_EQ(ada.money(), (Money{before.gold, before.diamonds + 500}));
  EXPECT_EQ(server.as("ada").ask(5612, {{"season", "last"}}).result.number("rank"), 1);

  World restarted;
  restarted.restore(server.world.saved());
  restarted.seed();
  EXPECT_EQ(restarted.season, season + 1);
}

TEST(World, EachSeasonThatEndedHasOneChampion) {
  FakeServer server;
  server.world.seed();
  int titles = 0;
  for (const Json& champion : server.as("ada").ask(command::champions, {{"perpage", 1000}}).result.array("champions"))
    titles += champion.number("count");
  EXPECT_EQ(titles, server.world.season - 1);
}

TEST(World, NobodyHearsOfASeasonThatEndedBeforeHeSignedUp) {
  FakeServer server;
  server.world.seed();
  server.as("ada").ask(101, {{"username", "grace"}});
  const auto state = [&] { return server.as("grace").ask(5610).result; };
  EXPECT_EQ(state().number("season"), 1) << "from the second on the game tells of the one before";
  server.world.shift(60 * (state().number("remainingMinutes") + 1));
  EXPECT_EQ(state().number("season"), 2);
}

TEST(World, NobodyMeetsTheSameResidentTwiceInARow) {
  FakeServer server;
  server.world.seed();
  auto& residents = server.world.subject<Residents>();
  const Player* latest = nullptr;
  for (int i = 0; i < 50; ++i) {
    const Player* next = &residents.opponentFor(server.player("ada"));
    EXPECT_NE(next, latest);
    latest = next;
  }
}

TEST(World, DrawsNobodyAwayFromTheRoomThatHeHasOpened) {
  FakeServer server;
  server.world.seed();
  Player& ada = server.player("ada");
  for (const Json& room : server.as("bob").ask(command::liveList).result.array("rooms")) {
    const Player& owner = *server.world.find(room.text("owner.username"));
    ada.supporters = owner.supporters;
    for (int i = 0; i < 50; ++i) EXPECT_NE(&server.world.subject<Residents>().opponentFor(ada), &owner);
  }
}

TEST(World, PushesToOnePlayerWhenItsClockIsShifted) {
  FakeServer server;
  Person &ada = server.as("ada"), &bob = server.as("bob");
  EXPECT_TRUE(ada.ask(whisper).silent);
  server.world.shift(59);
  EXPECT_EQ(bob.times(whisper), 0);
  server.world.shift(1);
  EXPECT_EQ(bob.times(whisper), 1);
  EXPECT_EQ(ada.times(whisper), 0);

  EXPECT_FALSE(server.world.weekend());  // tests begin on a Tuesday
  const double tuesday = server.world.now();
  server.world.shiftToWeekend();
  EXPECT_TRUE(server.world.weekend());
  EXPECT_EQ(server.world.now() - tuesday, 4 * 86400);
}

TEST(World, TakesAPriceWholeOrNotAtAll) {
  Player player;
  player.startWith({100, 5});
  for (Money price : {Money{101, 0}, Money{10, 6}, Money{-1, 0}}) EXPECT_FALSE(player.pay(price));
  EXPECT_EQ(player.money(), (Money{100, 5}));
  EXPECT_TRUE(player.pay({100, 1}));
  EXPECT_EQ(player.money(), (Money{0, 4}));
}

TEST(World, ComesBackAsItWasSavedAndIsNotSeededTwice) {
  FakeServer first;
  first.world.seed();
  EXPECT_GE(first.world.residents().size(), 60u);
  first.player("ada").give({.gold = 7});
  const int asked = first.world.residents()[1]->id;
  first.as("ada").ask(command::addFriend, {{"fid", asked}});
  first.world.subject<Promises>().given["a.b"] = {{1.5e9 + .25, {3, 4}, {{"said", "\"yes\""}}, {1, 2}}};

  World second;
  second.restore(first.world.saved());
  EXPECT_EQ(Json::parse(second.saved()).dump(), Json::parse(first.world.saved()).dump());  // parsed first, so that both write numbers alike
  second.seed();
  EXPECT_EQ(second.subject<Promises>().seeds, 0);
  EXPECT_EQ(second.subject<Promises>().given["a.b"].at(0).witnesses, (std::set{1, 2}));
  EXPECT_EQ(second.player("ada").money(), first.player("ada").money());
  const auto ada = std::make_shared<Person>(second);
  ada->ask(100, {{"username", "ada"}});
  EXPECT_TRUE(second.player("ada").friends.contains(asked)) << "though the server ended before the answer";
  const Body her{{"userid", ada->player}};
  EXPECT_EQ(ada->ask(command::lastMatches, her).bytes, first.as("ada").ask(command::lastMatches, her).bytes);

  World third;
  third.restore("{\"players\": [7");
  third.seed();
  EXPECT_EQ(third.subject<Promises>().seeds, 1);
}

// An older version saved no matches, so those of the demonstration are made up once more.
TEST(World, AddsLastMatchesToAnOlderOneButNotForPeople) {
  FakeServer server;
  server.world.seed();
  server.as("ada").ask(101, {{"username", "grace"}});
  server.player("grace").wins = 3;
  for (const char* name : {"ada", "grace"}) server.player(name).password = "secret";
  World older;
  older.restore(rewritten(Json::parse(server.world.saved()), [](const Member& member) -> std::optional<std::string> {
    if (member.key == "boards") return "";
    return std::nullopt;
  }));
  older.seed();
  for (const char* name : {"ada", "grace"}) {
    const auto player = std::make_shared<Person>(older);
    player->ask(100, {{"username", name}, {"password", "secret"}});
    const Reply reply = player->ask(command::lastMatches, {{"userid", player->player}});
    ASSERT_TRUE(reply.ok) << name;
    EXPECT_EQ(reply.whole.array("result.matches").empty(), name == std::string("grace")) << name;
  }
}

// Without the bargains there would be no discount, video or bundle from the second day on.
TEST(World, HasTheSameBargainsAfterARestart) {
  World first;
  first.seed();
  World second;
  second.restore(first.saved());
  second.seed();
  const Shop &before = first.subject<Shop>(), &after = second.subject<Shop>();
  EXPECT_FALSE(after.discounts.empty());
  EXPECT_EQ(after.discounts, before.discounts);
  EXPECT_EQ(after.videosNeeded, before.videosNeeded);
  EXPECT_EQ(after.prices, before.prices);
}

}  // namespace
}  // namespace standin
