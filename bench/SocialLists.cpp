// What the friends list and a ranking cost a frame while they scroll, short and long, and what they cost to fill.
#include "Stage.h"
#include "social/boards/RankingBoard.h"
#include "social/friends/FriendListNode.h"
#include "ui/ClipShape.h"

namespace {

void scrollToAndFro(benchmark::State& run, Stage& stage, CustomScrollNode* list) {
  int frames = 0;
  for (auto _ : run) {
    list->content->pos({0, list->minY + 12.f * float(std::abs(frames++ % 240 - 120))});
    stage.frame(run);
  }
}

std::vector<Friend> manyFriends(int count) {
  std::vector<Friend> friends;
  for (int i = 0; i < count; ++i) friends.push_back({.id = to_string(i), .username = "Player" + to_string(i), .online = i % 3 == 0});
  return friends;
}

FriendListNode* addFriendList() { return page()->add<FriendListNode>({.at = {640, 360}}, Vec2{1240, 600}); }

void ScrollFriends(benchmark::State& run) {
  Stage stage;
  FriendListNode* list = addFriendList();
  list->initFriendNodes(manyFriends(int(run.range(0))), FriendHeading::allFriends);
  scrollToAndFro(run, stage, list);
}
BENCHMARK(ScrollFriends)->ArgName("friends")->Arg(50)->Arg(500)->Unit(benchmark::kMicrosecond);

void FillFriends(benchmark::State& run) {
  Stage stage;
  FriendListNode* list = addFriendList();
  const auto friends = manyFriends(int(run.range(0)));
  for (auto _ : run) {
    list->initFriendNodes(friends, FriendHeading::allFriends);
    stage.frame(run);
  }
}
BENCHMARK(FillFriends)->ArgName("friends")->Arg(50)->Arg(500)->Unit(benchmark::kMillisecond);

void ScrollRanking(benchmark::State& run) {
  Stage stage;
  auto* board = page()->add<RankingBoard>({.at = {640, 360}});
  board->init(clipShape(1000, 570));
  PageOf<RankedPlayer> all;
  for (int rank = 1; rank <= run.range(0); ++rank)
    all.rows.push_back({.player = {to_string(rank), "Player" + to_string(rank)}, .cells = {"1.500", "40", "12", "3"}, .rank = rank});
  board->open(std::move(all));
  scrollToAndFro(run, stage, board);
}
BENCHMARK(ScrollRanking)->ArgName("players")->Arg(50)->Arg(5000)->Unit(benchmark::kMicrosecond);

}  // namespace
