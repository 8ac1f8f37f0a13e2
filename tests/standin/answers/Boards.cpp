// The rankings of the season and of the fans, the champions, and everybody's last matches.
#include <algorithm>

#include "Seasons.h"
#include "core/Words.h"
#include "social/boards/Commands.h"
#include "standin/Matches.h"

namespace standin {
namespace {

struct Boards : Subject {
  struct Played {
    std::array<int, 2> players{}, scores{};
    void keep(Archive& archive) {
      archive("left", players[0]);
      archive("right", players[1]);
      archive("leftScore", scores[0]);
      archive("rightScore", scores[1]);
    }
  };
  using Score = std::function<int(const Player&)>;
  std::vector<Played> played;  // the latest last

  explicit Boards(World& world) : Subject(world) {
    on(command::seasonBoard, [this](const Call& call) { return seasonPage(call); });
    on(command::fanBoard, [this](const Call& call) {
      return page(call, "leaderboard", rankedBy(&Player::supporters), [this](const Player* player) { return fanLine(*player); });
    });
    on(command::playerRank, [this](const Call& call) { return rankOf(call, pointsIn(call)); });
    on(command::fanRank, [this](const Call& call) { return rankOf(call, &Player::supporters); });
    on(command::champions, [this](const Call& call) {
      return page(call, "champions", titles(), [](const auto& title) { return entry(*title.first).add("count", title.second); });
    });
    on(command::lastMatches, [this](const Call& call) { return lastMatches(call); });
    world.subject<Matches>().ended.connect(alive, [this](const MatchResult& result) {
      const auto [first, second] = result.plan.players;
      if (result.played && this->world.find(first) && this->world.find(second)) played.push_back({{first, second}, result.scores});
    });
  }

  static Body entry(const Player& player) {
    return {{"user", Body{{"id", player.idText()}, {"username", player.name}, {"country", player.country}}},
            {"type", World::outfit(player)}};
  }

  Body fanLine(const Player& player) const {
    const int matches = player.wins + player.draws + player.losses;
    const int days = 7 * (world.season - player.firstSeason);
    return entry(player)
        .add("supporters", player.supporters)
        .add("matches", matches)
        .add("winrate", matches ? 100. * player.wins / matches : 0)
        // How long the demonstration's players have been there is made up.
        .add("membersince", player.firstSeason > 1 ? to_string(days) + " days" : to_string(2 + player.id % 10) + " months");
  }

  static Answer page(const Call& call, const char* name, const auto& all, auto line) {
    const int count = int(all.size());
    const int size = std::clamp(call.body.number("perpage", 5), 1, 1000);
    const int number = std::clamp(call.body.number("page"), 1, count + 2);  // capped against overflow, but may lie past the last page
    std::vector<Body> lines;
    for (int i = (number - 1) * size; i < std::min(count, number * size); ++i) lines.push_back(line(all[size_t(i)]));
    return ok({{name, lines}, {"pager", Body{{"page", number}, {"pages", (count + size - 1) / size}, {"count", count}}}});
  }

  std::vector<const Player*> rankedBy(const Score& score) const {
    std::vector<const Player*> ranking;
    for (const auto& [id, player] : world.players) ranking.push_back(&player);
    std::ranges::stable_sort(ranking, std::greater{}, [&](const Player* player) { return score(*player); });
    return ranking;
  }

  // The players with the most fans share the seasons that have ended.
  std::vector<std::pair<const Player*, int>> titles() const {
    std::vector<std::pair<const Player*, int>> all;
    int left = world.season - 1;
    for (const Player* player : rankedBy(&Player::supporters)) {
      if (left <= 0) break;
      left -= all.emplace_back(player, (left + 5) / 6).second;
    }
    return all;
  }

  static bool asksForLastSeason(const Call& call) { return call.body.text("season") == "last"; }

  Score pointsIn(const Call& call) const {
    if (!asksForLastSeason(call)) return &Player::points;
    return [this](const Player& player) { return world.subject<Seasons>().lastPoints(player); };
  }

  Answer seasonPage(const Call& call) const {
    const Score points = pointsIn(call);
    return page(call, "leaderboard", rankedBy(points), [&](const Player* player) {
      return entry(*player)
          .add("points", points(*player))
          .add("win", player->wins)
          .add("lose", player->losses)
          .add("draw", player->draws)
          .add("x2point", world.secondsLeft(*player, "x2_point") > 0);
    });
  }

  Answer rankOf(const Call& call, const Score& score) const {
    const auto ranking = rankedBy(score);
    const auto found = std::ranges::find_if(ranking, [&](const Player* player) {
      if (call.body.has("username")) return toLower(player->name) == toLower(call.body.text("username"));
      return player->id == call.body.number("id", call.player.id);
    });
    if (found == ranking.end()) return refusal("There is no such player.");
    const bool hadNoPlace = asksForLastSeason(call) && (*found)->firstSeason >= world.season;
    return ok({{"players", std::to_string(ranking.size())}, {"rank", hadNoPlace ? 0 : found - ranking.begin() + 1}});
  }

  Answer lastMatches(const Call& call) const {
    std::vector<Body> lines;
    for (const Played& match : played) {
      if (!std::ranges::count(match.players, call.body.number("userid"))) continue;
      auto side = [&](size_t seat) { return entry(*world.find(match.players[seat])).add("score", match.scores[seat]); };
      lines.push_back({{"no", lines.size() + 1}, {"player1", side(0)}, {"player2", side(1)}});
    }
    std::ranges::reverse(lines);
    return page(call, "matches", lines, std::identity{});
  }

  void seed() override {
    const std::vector<Player*> residents = world.residents();
    for (const auto& [id, player] : world.players) {
      if (player.firstSeason > 1) continue;  // has signed up, in a world that an older version has saved
      for (int i = 0; i < std::min(player.wins, 24); ++i)
        if (const Player* other = world.pick(residents); other != &player)
          played.push_back({{id, other->id}, {world.roll(7), world.roll(6)}});
    }
  }

  void keep(Archive& archive) override { archive("played", played); }
};

const Enrolled<Boards> boardsEnrolled("boards");

}  // namespace
}  // namespace standin
