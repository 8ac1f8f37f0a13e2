// What the stand-in server says by itself: enough for a player to sign up, log in and reach the home page.
#include <cctype>

#include "FakeServer.h"
#include "engine/Files.h"
#include "engine/Random.h"
#include "match/Bytes.h"

namespace {

std::string ok(const Body& result) { return Body{{"status", "ok"}, {"result", result}}.text(); }
std::string error(std::string why) { return Body{{"status", "error"}, {"error", std::move(why)}}.text(); }
FakeServer::Answer always(const Body& result) {
  return [text = ok(result)](const Json&) { return text; };
}

Body nothing() { return Body::literal("{}"); }

// The catalogue is the one that the game ships for offline play.
Body catalogue() {
  Json store = Json::parse(engine::readFile("offline.json")).object("store");
  return store.isObject() ? Body::literal(store.dump()) : nothing();
}

std::string lettersOf(int count) {
  std::string word;
  for (int i = 0; i < count; ++i) word += char('a' + engine::roll(26));
  return word;
}

}  // namespace

FakeServer::Player& FakeServer::addPlayer(const std::string& name, std::string password) {
  int id = 1001 + int(players.size());
  return players[name] = {.name = name, .password = std::move(password), .id = id};
}

void FakeServer::answerAccounts() {
  answer(100, [this](const Json& body) {  // the team chat logs in without a password
    std::string name = body.text("username", body.text("userid"));
    if (name.empty()) return error("Who are you?");
    if (!players.contains(name)) addPlayer(name, body.text("password"));
    if (body.has("password") && players[name].password != body.text("password")) return error("Wrong password.");
    asking_->player = name;
    return ok({{"serverCountry", "TR"},
               {"spinRight", 0},
               {"kurbanBundleRemainingTime", 0},
               {"daysSinceLastLogin", 0},
               {"usernameChangePrice", 50},
               {"usernameChangeCurrency", "diamond"}});
  });
  answer(101, [this](const Json& body) {
    std::string name = body.text("username");
    if (name.empty()) return error("A name is needed.");
    while (players.contains(name)) name += std::to_string(1 + engine::roll(9));
    return Body{{"status", "ok"}, {"username", name}, {"password", addPlayer(name, lettersOf(12)).password}}.text();
  });
  answer(103, [](const Json&) { return ""; });
  answer(104, [](const Json&) { return error("No account"); });
}

void FakeServer::answerStartUp() {
  answer(106, always({{"features", Body{{"playerRooms", true}}},
                      {"pauseWaitTime", 10},
                      {"mistakeFrequencyMaxFans", 700},
                      {"mistakeFrequencyMax", 100},
                      {"checkLatencyPacketCount", 20},
                      {"globalPacketLossLatency", 900},
                      {"oneDiamondForGolds", 40},
                      {"goldPackages", Body{{"1", Body{{"gold", 1000}, {"diamond", 25}}},
                                            {"2", Body{{"gold", 2500}, {"diamond", 55}}},
                                            {"3", Body{{"gold", 6000}, {"diamond", 120}}},
                                            {"4", Body{{"gold", 15000}, {"diamond", 270}}}}},
                      {"diamondPackages", Body{{"diamond_packet_1", 50},
                                               {"diamond_packet_2", 120},
                                               {"diamond_packet_3", 260},
                                               {"diamond_packet_4", 700},
                                               {"diamond_packet_5", 1500},
                                               {"diamond_packet_6", 4000}}}}));
  answer(150, [](const Json&) { return ok(catalogue()); });
  answer(6100, always({{"purchases", std::vector<Body>()}, {"watched_video_products", std::vector<Body>()}}));
  answer(7643, always({{"matchresultVideoX2Gold", 3}, {"matchresultVideoX2Point", 3}, {"matchresultVideoRestoreSupporter", 3}}));
  answer(7203, always({{"totalMissionsCount", 0},
                       {"consecutiveMissionsCount", 0},
                       {"remainingTime", 36000},
                       {"missionDiamondReward", 5},
                       {"missionDiamondRewardDaily", 1},
                       {"diamondRewardCollected", false}}));
  answer(5001, always(nothing()));
  answer(8003, always({{"invite_count", 0}}));
  answer(6021, always({{"bagOpenTime", 0}, {"bagCompletion", 3}, {"bagCompletionGoalLimit", 10}}));
  answer(5601, [this](const Json&) { return profile(player()); });
  answer(5602, [this](const Json& body) {  // "headId" there, "headid" here
    for (auto& [part, item] : player().outfit) {
      std::string key = part;
      key[key.size() - 2] = 'I';
      item = body.number(key, item);
    }
    return "";
  });
  Body skill{{"levelUp", false}, {"level", 1}, {"maxLevel", 1}, {"skipDiamond", 0}, {"remainingTime", 0}}, prices, skills, levels;
  for (int level = 0; level < 10; ++level) levels.add(std::to_string(level), Body{{"price", 250 * (level + 1)}});
  for (auto* name : {"move", "jump", "kick", "scale"}) skills.add(name, skill), prices.add(name, levels);
  answer(7510, always({{"watchVideo", false}, {"userCharData", skills}, {"config", prices}}));
}

std::string FakeServer::profile(const Player& p) const {
  Body outfit, skills;
  for (auto& [part, item] : p.outfit) outfit.add(part, item);
  for (auto* name : {"move", "jump", "kick", "scale"}) skills.add(name, Body{{"level", 1}});
  return ok({{"stats", Body{{"points", p.points}, {"rank", 1}, {"win", 0}, {"lose", 0}, {"draw", 0}, {"average", 0}}},
             {"user", Body{{"id", std::to_string(p.id)},
                           {"username", p.name},
                           {"country", "TR"},
                           {"gold", std::to_string(p.gold)},
                           {"diamond", std::to_string(p.diamonds)},
                           {"supporters", std::to_string(p.supporters)},
                           {"lastmatches", ""}}},
             {"preferences", outfit},
             {"skill", skills},
             {"clan", Body{{"hasclan", false}}}});
}

// The search finds the one opponent there is, on this very server.
void FakeServer::answerMatches() {
  addPlayer("rival", lettersOf(12));
  auto both = [this](int mySide) {
    auto entry = [&](const Player& p, int side) { return Body{{"id", std::to_string(p.id)}, {"no", side}, {"me", side == mySide}}; };
    return Body{{"users", std::vector{entry(player(), 1), entry(players["rival"], 2)}}}.text();
  };
  answer(300, [this, both](const Json& body) {
    if (!body.flag("active")) return "";
    if (body.flag("offlineMode"))
      pushTo(asking_, 306, JsonPayload, both(1), 1);
    else
      pushTo(
          asking_, 305, JsonPayload,
          Body{{"iid", "match-" + std::to_string(heard.size())}, {"server", Body{{"ip", address_}, {"port", std::to_string(port)}}}}.text(),
          1);
    return "";
  });
  answer(203, [this](const Json& body) {
    if (!body.has("id")) return ok(nothing());  // a team's chat room
    std::weak_ptr<Client> who = asking_;
    match_.joined({.push = [this, who](int command, std::string json) { pushTo(who, command, JsonPayload, std::move(json)); },
                   .pushBytes = [this, who](int command, std::string bytes) { pushTo(who, command, RawPayload, std::move(bytes)); },
                   .datagram =
                       [this, who](int id, std::string_view payload) {
                         if (auto client = who.lock()) sendDatagramTo(*client, id, payload);
                       }});
    return ok(nothing());
  });
  answer(5505, [both](const Json&) { return both(1); });
  answer(5603, [this](const Json& body) {
    for (auto& [name, p] : players)
      if (p.id == body.number("id")) return profile(p);
    return error("Nobody");
  });
  answer(5003, [this](const Json& body) { return match_.picked(body), ""; });
  answer(5503, [this](const Json&) { return match_.ready(), ""; });
  answer(5002, [this](const Json& body) { return match_.usePower(body), ""; });
  answer(5004, [](const Json&) { return ""; });
  answer(5005, [](const Json&) { return ""; });
  answer(5614, [this](const Json&) {  // a rematch: the rival agrees
    pushTo(asking_, 5620, JsonPayload, Body{{"iid", "match-" + std::to_string(heard.size())}}.text(), 1);
    return "";
  });
  answer(5622, [this](const Json&) { return match_.left(), ok(nothing()); });
  answer(5506, [](const Json& report) {  // of a match against a robot
    return Body{
        {"type", "TimeUp"}, {"won", report.number("won")}, {"p1Score", report.number("score1")}, {"p2Score", report.number("score2")}}
        .text();
  });
}

void FakeServer::answerHome() {
  answerBytes(5613, [this](const Json&) { return ByteWriter().i32(int32_t(clients_.size())).take(); });
  answer(5600, always({{"leaderboard", std::vector<Body>()}}));
  answer(5610, always({{"remainingDays", 12}, {"remainingHours", 3}, {"remainingMinutes", 5}, {"season", 1}}));
  answer(5612, always({{"players", "100"}, {"rank", 50}}));
  answer(5702, [](const Json&) { return Body{{"news", "Welcome"}}.text(); });
  answer(6020, always({{"permanent", nothing()}, {"stadiumJersey_color", 1}}));
  answer(7000, always(nothing()));
  answer(7109, always({{"count", 0}}));
  answer(7700, always({{"given", 3}}));
  std::vector<Body> products;
  for (int id = 1; id <= 12; ++id) products.push_back({{"id", id}, {"diamond", 10 * id}, {"enabled", true}});
  answer(151, always({{"products", products}}));
}
