// How often each of two players has beaten the other.
#include "game/result/Commands.h"
#include "standin/Matches.h"

namespace standin {
namespace {

struct HeadToHead : Subject {
  std::map<std::string, std::map<std::string, int>> wins;  // by the ids of winner and loser

  explicit HeadToHead(World& world) : Subject(world) {
    world.subject<Matches>().ended.connect(alive, [this](const MatchResult& result) {
      if (!result.winner) return;
      auto id = [&](int seat) { return std::to_string(result.plan.players[size_t(seat)]); };
      ++wins[id(*result.winner)][id(1 - *result.winner)];
    });
    on(command::matchHistory, [this](const Call& call) {
      const std::string one = call.body.text("userid");
      const std::string other = call.body.text("opponentId");
      return ok({{"matches", Body{{one, wins[one][other]}, {other, wins[other][one]}}}});
    });
  }

  void keep(Archive& archive) override { archive("wins", wins); }
};

const Enrolled<HeadToHead> headToHeadEnrolled("headToHead");

}  // namespace
}  // namespace standin
