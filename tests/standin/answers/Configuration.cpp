// The settings that the game gets from the server. Subjects add their keys to `World::configuration`.
#include "standin/Subject.h"

namespace standin {
namespace {

constexpr int fetchConfiguration = 106;

struct Configuration : Subject {
  explicit Configuration(World& world) : Subject(world) {
    auto pack = [](int gold, int diamonds) { return Body{{"gold", gold}, {"diamond", diamonds}}; };
    // `insert` leaves what another subject has set already.
    world.configuration.insert({
        {"features", Body{{"playerRooms", true}}},
        {"pauseWaitTime", 10},
        {"mistakeFrequencyMaxFans", 700},
        {"mistakeFrequencyMax", 100},
        {"checkLatencyPacketCount", 20},
        {"globalPacketLossLatency", 900},
        {"randomMatchmaking", false},  // true would take away the fan boards and the wider search
        {"disableNativeANDROID", false},
        {"oneDiamondForGolds", 40},
        {"goldPackages", Body{{"1", pack(1000, 25)}, {"2", pack(2500, 55)}, {"3", pack(6000, 120)}, {"4", pack(15000, 270)}}},
        {"diamondPackages", Body{{"diamond_packet_1", 50},
                                 {"diamond_packet_2", 120},
                                 {"diamond_packet_3", 260},
                                 {"diamond_packet_4", 700},
                                 {"diamond_packet_5", 1500},
                                 {"diamond_packet_6", 4000}}},
    });
    beforeLogin(fetchConfiguration);
    on(fetchConfiguration, [&world](const Call&) { return ok(World::objectOf(world.configuration)); });
  }
};

const Enrolled<Configuration> enrolled("configuration");

}  // namespace
}  // namespace standin
