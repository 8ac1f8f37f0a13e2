// What the screens of the rooms cost to build.
#include "Stage.h"
#include "app/GameApp.h"
#include "core/Page.h"
#include "rooms/hosted/PopupPlayerRoom.h"
#include "rooms/hosted/PopupRoomSettings.h"
#include "rooms/seasons/SeasonRoom.h"

namespace {

struct RoomsStage {
  struct Lobby : Page {
    void build() override {}
  };
  RoomsStage() {
    showPage(make<Lobby>());
    program.step(2);
  }
  GameApp game;
  TestApp program{game, {.pictures = false}};
};

void OpenRoomSettings(benchmark::State& run) {
  RoomsStage stage;
  for (auto _ : run) {
    openPopup<PopupRoomSettings>(RoomSettingsMode::robotMatch)->close();
    stage.program.step();
  }
}
BENCHMARK(OpenRoomSettings)->Unit(benchmark::kMicrosecond);

void OpenRoomWithFullChat(benchmark::State& run) {
  RoomsStage stage;
  RoomState::held().take(Json::parse(R"({"room": {"id": 1, "owner": {"username": "ada"}, "guest": {"username": "bob"}}})"));
  for (int i = 0; i < 50; ++i) RoomState::held().said(sformat("Line %i of a talk that goes on for a while", i));
  for (auto _ : run) {
    openPopup<PopupPlayerRoom>()->close();
    stage.program.step();
  }
}
BENCHMARK(OpenRoomWithFullChat)->Unit(benchmark::kMicrosecond);

void BuildEightSeasonCards(benchmark::State& run) {
  RoomsStage stage;
  const Json league = Json::parse(R"({"leagueId": 5, "name_en": "Legend", "entryPrice": "2500", "price": 5000, "win": 3, "length": "90"})");
  for (auto _ : run) {
    for (int i = 0; i < 8; ++i) make<SeasonRoom>(league, false);
    stage.program.step();
  }
}
BENCHMARK(BuildEightSeasonCards)->Unit(benchmark::kMicrosecond);

}  // namespace
