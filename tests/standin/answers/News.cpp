#include "News.h"

#include <algorithm>

#include "Progress.h"
#include "core/Commands.h"
#include "social/news/Commands.h"

namespace standin {
namespace {
const Enrolled<News> newsEnrolled("news");
}

News::News(World& world) : Subject(world) {
  on(command::announcements, with("voteId"), [this](const Call& call) {
    return votes_[call.body.number("id")].emplace(call.player.id, call.body.number("voteId")).second ? ok() : refusal("You have voted.");
  });
  on(command::announcements, [this](const Call& call) {
    std::vector<Body> list;
    for (int id = latestId(); id > 0; --id) list.push_back(describe(id, call));
    return ok({{"announcements", list}});
  });
  on(command::bonusStatus, [this](const Call& call) {
    Body status;
    for (const char* bonus : {"comeBack1", "comeBack2", "comeBack3"}) status.add(bonus, granted_[call.player.id].contains(bonus));
    for (const auto& [key, action] : {std::pair{"twtFollow", "twtfollow"}, {"fblike", "fblike"}, {"ytFollow", "ytfollow"}})
      status.add(key, granted_[call.player.id].contains(action));
    for (const char* key : {"fbLoginGold", "twtFollowGold", "fbLikeGold", "ytFollowGold"}) status.add(key, 5000);
    return ok(status);
  });
  const auto isBonus = [](const Call& call) {
    const std::string action = call.body.text("action_v2");
    return action == "linkForGold" || action.starts_with("comeBack") || action.ends_with("follow") || action == "fblike";
  };
  on(command::linkForGold, isBonus, [this](const Call& call) { return grant(call.player, call.body.text("action_v2")); });
}

Answer News::grant(Player& player, const std::string& bonus) {
  if (!granted_[player.id].insert(bonus).second) return refusal("You have had that already.");
  auto extend = [&](const char* item, int days) { player.timed[item] = std::max(world.now(), player.timed[item]) + days * 86400; };
  if (bonus == "linkForGold") player.give({.gold = 250});
  if (bonus.ends_with("follow") || bonus == "fblike") player.give({.gold = 5000});
  if (bonus == "comeBack1") extend("x2_gold", 1);
  if (bonus == "comeBack3") world.subject<Prizes>().give(player, "SpecialWheel", 1);
  if (bonus == "comeBack2")
    for (const char* item : {"stadiumDrum", "stadiumTourch", "stadiumFlag", "stadiumBanner", "stadiumNameTag", "stadiumJersey"})
      extend(item, 7);
  return ok();
}

Body News::describe(int id, const Call& call) {
  const Announcement& news = announcements[size_t(id - 1)];
  const int age = latestId() - id;
  Body body{{"id", std::to_string(id)},
            {"title", call.tr(news.title)},
            {"text", call.tr(news.text)},
            {"icon", news.icon},
            {"button", call.tr(news.button)},
            {"param1", news.action},
            {"param3", news.link},
            {"time", age == 0 ? call.tr("Today") : call.tr("%i days ago", age + 1)}};
  if (news.answers.empty()) return body;

  std::vector<std::string> answers;
  for (const std::string& answer : news.answers) answers.push_back(call.tr(answer));
  const auto& votes = votes_[id];
  std::vector<int> results;
  for (int i = 0; i < int(news.answers.size()); ++i)
    results.push_back(int(std::ranges::count_if(votes, [i](const auto& vote) { return vote.second == i; })));
  Body poll{{"answers", answers}, {"results", results}};
  if (votes.contains(call.player.id)) poll.add("yourChoice", votes.at(call.player.id));
  if (news.winner >= 0) body.add("pollResult", news.winner);
  return body.add("type", "poll").add("pollQuestion", call.tr(news.question)).add("pollAnswers", poll);
}

// The announcements are not kept, so this runs at every start.
void News::seed() {
  announcements = {
      {.title = "The votes are in",
       .text = "Thank you all for taking part!",
       .question = "Which power is the meanest?",
       .answers = {"Freeze", "Move Reverse", "Invisibility"},
       .winner = 0},
      {.title = "Gold for a visit",
       .text = "Have a look at our page for half a minute, and 250 gold are yours.",
       .icon = "game/forGoldParticle.png",
       .button = "Visit",
       .action = "LINK_FOR_GOLD",
       .link = "https://brisko.example/"},
      {.title = "Better with friends", .text = "Find your friends by name and challenge them.", .button = "Friends", .action = "FRIENDS"},
      {.title = "Your vote", .question = "Where should the next stadium stand?", .answers = {"On a beach", "On the moon", "In the snow"}},
      {.title = "A new season has begun",
       .text = "Everybody starts at zero points. Win season matches, climb the leaderboard and lift the cup!",
       .icon = "popup/champions/titleCup.png",
       .button = "Play",
       .action = "SEASON_ROOMS"},
  };
  for (const Player* resident : world.residents())
    for (int poll : {1, 4}) votes_[poll].emplace(resident->id, resident->id * poll % 7 % 5 % 3);
}

}  // namespace standin
