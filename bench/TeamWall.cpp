// A frame of the team's wall on the move, and its first drawing: 1,000 messages may cost no more than 50.
#include "Stage.h"
#include "app/GameApp.h"
#include "core/Page.h"
#include "teams/wall/WallNode.h"
#include "ui/ClipShape.h"

namespace {

struct WallPage : Page {
  void build() override {}
};

struct WallStage {
  WallStage() {
    showPage(make<WallPage>());
    program.step(2);
    list = Page::current()->content()->add<WallNode>()->init(clipShape(.98_w, .86_h));
  }
  void fill(int count) {
    std::vector<WallNode::Item> items;
    for (int i = 0; i < count; ++i) {
      const MessageDetail detail{.playerInfo = {.userName = "player", .style = {.head = 1 + i % 20}},
                                 .sendTimestamp = double(i),
                                 .alignment = MessageAlignment::left,
                                 .messageType = MessageKind::chat};
      items.push_back(std::make_unique<ChatItemClass>(detail, ChatStruct{sformat("This is message number %i on the wall", i)}));
    }
    list->addItems(std::move(items));
  }
  GameApp game;
  TestApp program{game, {.pictures = false}};
  WallNode* list = nullptr;
};

void ScrollWall(benchmark::State& run) {
  WallStage stage;
  stage.fill(int(run.range(0)));
  stage.program.step(120);
  int frame = 0;
  for (auto _ : run) {
    stage.list->velocity = frame++ / 200 % 2 ? 400 : -400;  // to and fro
    stage.program.step();
    NoChip chip;
    Loop::get().draw(chip);
    run.counters["quads"] = chip.quads;
  }
}
BENCHMARK(ScrollWall)->ArgName("messages")->Arg(50)->Arg(1000)->Unit(benchmark::kMicrosecond);

void FillWall(benchmark::State& run) {
  WallStage stage;
  for (auto _ : run) {
    stage.fill(int(run.range(0)));
    stage.program.step();
  }
}
BENCHMARK(FillWall)->ArgName("messages")->Arg(50)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
