// Rooms that players open, their series and chat, and the list of what can be joined or watched.
#include <algorithm>
#include <list>

#include "engine/Clock.h"
#include "rooms/hosted/Commands.h"
#include "standin/Matches.h"
#include "standin/Residents.h"

namespace standin {
namespace {

struct HostedRooms : Subject {
  static constexpr double longestAbsence = 30, residentsWait = 20;  // seconds
  static constexpr size_t matchesOnShow = 3;

  struct Room {
    int id;
    Player* owner;
    Player* guest = nullptr;
    std::string name{}, password{}, spectate{};
    Json rules{};
    bool ready = false;
    std::string playing{};  // the iid of the current match
    std::array<int, 2> series{};
  };
  Matches& matches = world.subject<Matches>();
  std::list<Room> rooms;
  std::map<int, double> lastSeen;  // by player
  int lastId = 0;
  bool demonstration = false;

  explicit HostedRooms(World& world) : Subject(world) {
    on(command::liveList, [this](const Call& call) { return liveList(call.player); });
    on(command::watchMatch, [this](const Call& call) { return watch(call); });
    on(command::createRoom, [this](const Call& call) { return create(call); });
    on(command::joinRoom, [this](const Call& call) { return join(call); });
    on(command::editRoom, [this](const Call& call) { return edit(call); });
    on(command::startRoomMatch, [this](const Call& call) { return start(call.player); });
    on(command::currentRoom, [this](const Call& call) { return roomOf(call.player) ? told(*roomOf(call.player)) : ok(); });
    hear(command::leaveRoom, [this](const Call& call) { leave(call.player, "left"); });
    hear(command::readyInRoom, [this](const Call& call) { setReady(call.player, call.body.flag("ready")); });
    hear(command::sayInRoom, [this](const Call& call) { say(call.player, call.body.text("text")); });
    hear(command::kickGuest, [this](const Call& call) {
      Room* room = ownedBy(call.player);
      if (room && room->guest && room->playing.empty()) leave(*room->guest, "kicked");
    });
    world.loggedIn.connect(alive, [this](Player& player, World::Members&) {
      if (!matches.of(player)) vacate(player);
    });
  }

  void seed() override {
    demonstration = true;
    const std::vector<Player*> residents = world.residents();
    auto open = [&](size_t fromLast, const char* settings) {
      Player* owner = residents[residents.size() - fromLast];
      owner->presence = Presence::Busy;  // or he would be drawn into other matches, and his guest would wait for ever
      configure(rooms.emplace_back(Room{++lastId, owner}), Json::parse(settings));
    };
    open(1, R"({"name": "Best of three", "rules": {"timed": true, "time": 60, "matches": 2}})");
    open(2, R"({"name": "The password is 1234", "password": "1234", "rules": {"timed": true, "time": 90, "mode": "bomb"}})");
    open(3, R"({"name": "On the moon", "rules": {"timed": false, "goalLimit": 3, "stadium": 2, "gravity": 0.5, "ballSize": 1.5}})");
  }

  void step() override {
    for (const Room& room : rooms)
      for (Player* member : {room.owner, room.guest}) {
        if (!member || member->resident) continue;
        if (world.presence(*member) != Presence::Away) lastSeen[member->id] = engine::seconds();
        if (engine::seconds() > lastSeen[member->id] + longestAbsence) return leave(*member, "left");
      }
  }

  // ---- Finding and telling

  template <class Test>
  Room* roomWhere(Test test) {
    const auto found = std::ranges::find_if(rooms, test);
    return found == rooms.end() ? nullptr : &*found;
  }
  Room* numbered(int id) {
    return roomWhere([&](const Room& room) { return room.id == id; });
  }
  Room* roomOf(const Player& player) {
    return roomWhere([&](const Room& room) { return room.owner == &player || room.guest == &player; });
  }
  Room* ownedBy(const Player& player) {
    return roomWhere([&](const Room& room) { return room.owner == &player; });
  }
  Room* playedIn(const Match& match) {
    return roomWhere([&](const Room& room) { return room.playing == match.iid; });
  }

  static Body person(const Player& player) {
    return {{"id", player.idText()}, {"username", player.name}, {"country", player.country}, {"preferences", World::outfit(player)}};
  }
  static Body described(const Room& room) {
    Body all{{"id", room.id},
             {"name", room.name},
             {"locked", !room.password.empty()},
             {"spectate", room.spectate},
             {"owner", person(*room.owner)},
             {"ready", room.ready},
             {"playing", !room.playing.empty()},
             {"rules", Body::literal(room.rules.dump())},
             {"series", room.series}};
    if (room.guest) all.add("guest", person(*room.guest));
    return all;
  }
  static Answer told(const Room& room) { return ok({{"room", described(room)}}); }

  void tellBoth(const Room& room, int push, const Body& message) {
    for (const Player* member : {room.owner, room.guest})
      if (member) world.push(*member, push, plain(message));
  }
  void announce(const Room& room, Body message = {}) { tellBoth(room, command::roomChanged, message.add("room", described(room))); }

  // ---- Coming and going

  static void configure(Room& room, const Json& settings) {
    room.name = settings.text("name").empty() ? room.owner->name : settings.text("name");
    if (!settings.text("password").empty()) room.password = settings.text("password");
    room.spectate = settings.text("spectate", "everyone");
    room.rules = settings.isObject("rules") ? settings.object("rules") : Json::parse("{}");
    beginAnew(room);
  }
  static void beginAnew(Room& room) {
    room.ready = false;
    room.series = {};
  }

  Answer create(const Call& call) {
    vacate(call.player);
    Room& room = rooms.emplace_back(Room{++lastId, &call.player});
    configure(room, call.body);
    if (demonstration) world.after(residentsWait, [this, id = room.id] { sendResident(id); });
    return told(room);
  }

  Answer join(const Call& call) {
    Room* room = numbered(call.body.number("id"));
    if (!room) return refusal("The room is gone.");
    if (room == roomOf(call.player)) return told(*room);
    if (room->guest) return refusal("The room is full.");
    if (!room->password.empty() && room->password != call.body.text("password")) return refusal("Wrong password.");
    vacate(call.player);
    seat(*room, call.player);
    return told(*room);
  }

  void seat(Room& room, Player& guest) {
    room.guest = &guest;
    beginAnew(room);
    announce(room);
    residentsAct(room);
    for (Player* member : {room.owner, room.guest})
      if (member->resident) world.after(1, [this, member] { say(*member, "Hello! Good luck."); });
  }

  Answer edit(const Call& call) {
    Room* room = ownedBy(call.player);
    if (!room) return refusal("You are not the room owner");
    if (!room->playing.empty()) return refusal("The match is being played.");
    configure(*room, call.body);
    announce(*room);
    residentsAct(*room);
    return told(*room);
  }

  void leave(const Player& player, const char* reason) {
    Match* match = matches.of(player);
    if (match && playedIn(*match) && match->stage() == Match::Stage::Gathering) match->callOff();  // he will not come
    if (roomOf(player)) world.push(player, command::roomChanged, plain({{"reason", reason}}));
    vacate(player);
  }

  void vacate(const Player& player) {
    Room* room = roomOf(player);
    if (!room) return;
    if (room->owner == &player && (!room->guest || room->guest->resident))
      return void(rooms.remove_if([room](const Room& other) { return &other == room; }));
    if (room->owner == &player) room->owner = room->guest;
    room->guest = nullptr;
    room->playing.clear();
    beginAnew(*room);
    announce(*room);
  }

  void say(const Player& player, const std::string& text) {
    if (const Room* room = roomOf(player)) tellBoth(*room, command::saidInRoom, {{"username", player.name}, {"text", text}});
  }

  // ---- Matches

  void setReady(const Player& player, bool ready) {
    Room* room = roomOf(player);
    if (!room || room->guest != &player || !room->playing.empty()) return;
    room->ready = ready;
    announce(*room);
    residentsAct(*room);
  }

  static MatchPlan planOf(const Room& room) {
    const Json& set = room.rules;
    const std::string mode = set.text("mode");
    MatchPlan plan{.players = {room.owner->id, room.guest->id},
                   .rules = match::rulesFromJson(set),  // takes the settings that are rules under the same name
                   .ownSkills = set.text("skillsMode") != "custom",
                   .winsNeeded = set.number("matches", 1),
                   .ball = set.number("ball", 1),
                   .winsInRoom = room.series};
    match::Rules& rules = plan.rules;
    rules.length = rules.timed ? set.number("time", 90) : 0;
    rules.continuousPowershot = mode == "fireball";
    rules.bomb = mode == "bomb";
    rules.extraWidth = set.number("stadium") == 2 ? Matches::largeStadiumWidth : 0;
    rules.ballGravity = float(set.real("gravity", 1));
    rules.ballBounce = float(set.real("bounce", 1));
    if (set.has("powers") || mode == "noPowers") rules.powers = 0;
    if (mode != "noPowers")
      for (const Json& name : set.array("powers")) rules.powers |= uint16_t(1 << int(match::itemFromName(name.text("").c_str())));
    return plan;
  }

  Answer start(const Player& player) {
    Room* room = ownedBy(player);
    if (!room) return refusal("You are not the room owner");
    if (!room->playing.empty()) return refusal("The match is being played.");
    if (!room->guest || !room->ready || matches.of(*room->guest)) return refusal("Your opponent is not ready.");
    if (matches.of(player)) return refusal("You are in another match.");
    if (std::ranges::max(room->series) >= room->rules.number("matches", 1)) room->series = {};

    MatchPlan plan = planOf(*room);
    plan.ended = [this, id = room->id](const MatchResult& result) { matchEnded(id, result); };
    const Match& match = matches.make(std::move(plan));
    room->playing = match.iid;
    announce(*room);
    tellBoth(*room, command::roomMatchStarts, matches.whereIs(match).add("rules", Body::literal(room->rules.dump())));
    return ok();
  }

  void matchEnded(int roomId, const MatchResult& result) {
    Room* room = numbered(roomId);
    if (!room || !room->guest || result.plan.players != std::array{room->owner->id, room->guest->id}) return;
    room->playing.clear();
    room->ready = false;
    if (result.winner) ++room->series[size_t(*result.winner)];
    announce(*room, result.played ? Body{{"result", resultMessage(result, result.reason)}} : Body{});
    residentsAct(*room);
  }

  // ---- Residents

  void sendResident(int roomId) {
    Room* room = numbered(roomId);
    if (!room || room->guest || !room->password.empty()) return;
    if (Player& resident = world.subject<Residents>().opponentFor(*room->owner); !roomOf(resident)) seat(*room, resident);
  }

  void residentsAct(const Room& room) {
    if (room.owner->resident && room.ready) world.after(1.5, [this, owner = room.owner] { start(*owner); });
    if (room.guest && room.guest->resident && !room.ready) world.after(2.5, [this, guest = room.guest] { setReady(*guest, true); });
  }

  // Starts matches of residents to watch. Only called when somebody looks at the list, because a match costs processor time.
  void fillProgramme() {
    if (!demonstration || matches.running().size() >= matchesOnShow) return;
    std::vector<Player*> idle = world.residents();
    std::erase_if(idle, [this](const Player* one) { return one->presence == Presence::Online || roomOf(*one) || matches.of(*one); });
    if (idle.size() < 2) return;
    const size_t first = size_t(world.roll(int(idle.size()) - 1));
    matches.make({.players = {idle[first]->id, idle[first + 1]->id}, .rules = Matches::rulesOf(0, 120)});
  }

  // ---- The live list

  static int numberOf(const Match& match) { return std::stoi(match.iid.substr(match.iid.find('-') + 1)); }

  bool mayWatch(const Player& player, const Match& match) {
    const Room* room = playedIn(match);
    if (!room || room->spectate == "everyone") return true;
    return room->spectate == "friends" && (player.friends.contains(match.player(0).id) || player.friends.contains(match.player(1).id));
  }

  Answer liveList(const Player& asker) {
    fillProgramme();
    std::vector<Body> waiting, running;
    for (const Room& room : rooms)
      if (room.playing.empty())
        waiting.push_back({{"id", room.id},
                           {"locked", !room.password.empty()},
                           {"name", room.name},
                           {"owner", person(*room.owner)},
                           {"mode", room.rules.text("mode", "normal")},
                           {"timed", room.rules.flag("timed", true)},
                           {"time", room.rules.number("time", 90)},
                           {"goalLimit", room.rules.number("goalLimit")},
                           {"stadium", room.rules.number("stadium", 1)},
                           {"players", room.guest ? 2 : 1}});
    for (Match* match : matches.running()) {
      running.push_back({{"id", numberOf(*match)},
                         {"s1", match->score(0)},
                         {"s2", match->score(1)},
                         {"p1", person(match->player(0))},
                         {"p2", person(match->player(1))},
                         {"golden", match->inGoldenGoal()},
                         {"second", match->secondsPlayed()},
                         {"watching", match->watching()},
                         {"watch", mayWatch(asker, *match)},
                         {"room", playedIn(*match) ? playedIn(*match)->name : ""}});
    }
    return ok({{"rooms", waiting}, {"matches", running}});
  }

  Answer watch(const Call& call) {
    for (const Match* match : matches.running())
      if (numberOf(*match) == call.body.number("match"))
        return mayWatch(call.player, *match) ? ok(matches.whereIs(*match)) : refusal("This match can't be watched.");
    return refusal("The match is over.");
  }
};

const Enrolled<HostedRooms> hostedRoomsEnrolled("hostedRooms");

}  // namespace
}  // namespace standin
