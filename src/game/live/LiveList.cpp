#include "LiveList.h"

#include "core/Ask.h"
#include "core/UserSettings.h"
#include "rooms/hosted/Api.h"

namespace {

constexpr float liveRefreshSeconds = 3;
constexpr size_t longestLiveName = 100;  // bytes

const char* modeTitle(const std::string& mode) {
  if (mode == "fireball") return "Fire Ball";
  if (mode == "bomb") return "Bomb";
  if (mode == "randomPower") return "Random Item";
  if (mode == "noPowers") return "No Powers";
  return "Normal";
}

std::string nameIn(const Json& entry, std::string_view path) { return cut(entry.text(path), longestLiveName); }

LiveRoom readRoom(const Json& entry) {
  return {.id = entry.id("id"),
          .locked = entry.flag("locked"),
          .name = nameIn(entry, "name"),
          .owner = nameIn(entry, "owner.username"),
          .mode = entry.text("mode"),
          .timed = entry.flag("timed"),
          .time = entry.number("time", 90),
          .goalLimit = entry.number("goalLimit"),
          .largeStadium = entry.number("stadium") == 2,
          .players = entry.isInteger("players") ? std::optional(entry.number("players")) : std::nullopt};
}

LiveMatch readMatch(const Json& entry) {
  return {.id = entry.id("id"),
          .goals = {entry.number("s1"), entry.number("s2")},
          .names = {nameIn(entry, "p1.username"), nameIn(entry, "p2.username")},
          .golden = entry.flag("golden"),
          .second = entry.number("second"),
          .watching = entry.number("watching"),
          .watchable = entry.flag("watch"),
          .room = nameIn(entry, "room")};
}

// The player's own room is left out, because a list made just before he left it would invite him to join.
bool isOwn(const LiveRoom& room) { return sameName(room.owner, UserSettings::getInstance()->getUsername()); }

}  // namespace

std::string LiveRoom::details() const {
  std::string line = owner + "  -  " + tr(modeTitle(mode));
  if (timed) line += " - " + tr("%s sec", to_string(time));
  if (goalLimit > 0) line += " - " + tr("First to %i goals", goalLimit);
  if (largeStadium) line += " - " + tr("Large");
  return line;
}

LiveList LiveList::read(const Json& result) {
  LiveList list;
  for (const Json& entry : result.array("rooms"))
    if (const LiveRoom room = readRoom(entry); !isOwn(room)) list.rooms.push_back(room);
  for (const Json& entry : result.array("matches")) list.matches.push_back(readMatch(entry));
  return list;
}

void LiveList::watch(Alive::Token owner, std::function<void(const LiveList&)> show) {
  const auto take = [show](const Reply& reply) {
    if (reply.result.isObject()) show(read(reply.result));
  };
  poll(std::move(owner), liveRefreshSeconds, command::liveList, Body::literal("{}"), take, {.anyStatus = true, .limit = 10});
}
