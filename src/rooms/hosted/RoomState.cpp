#include "RoomState.h"

#include <algorithm>
#include <array>

#include "core/UserSettings.h"
#include "core/Words.h"

namespace {

constexpr size_t keptLines = 50;
constexpr size_t longestLine = 500;  // bytes; four for each of the field's characters

using People = std::array<std::string, 2>;
People peopleOf(const Json& room) { return {room.text("owner.username"), room.text("guest.username")}; }

// An id may be a number or a text.
bool isSameRoom(const Json& a, const Json& b) {
  return a.has("id") && b.has("id") && a.id("id") == b.id("id") && a.text("id") == b.text("id");
}

}  // namespace

bool RoomState::isUser(const std::string& name) const { return !name.empty() && sameName(name, userName_()); }

void RoomState::clear() {
  room_ = {};
  lines.clear();
}

void RoomState::leave() {
  if (inRoom()) left_ = room_;
  clear();
}

bool RoomState::take(const Json& result) {
  const Json room = result.object("room");
  if (isSameRoom(left_, room)) left_ = {};
  if (!isSameRoom(room_, room)) clear();
  if (room.isObject()) room_ = room;
  return inRoom();
}

void RoomState::changed(const Json& push) {
  if (!push.isObject()) return;
  if (const Json room = push.object("room"); room.isObject()) {
    if (isSameRoom(left_, room)) return;
    const Json before = std::exchange(room_, room);
    announceResult(before, push.object("result"));
    announce(before);
  } else {
    leave();
  }
  kicked = !inRoom() && push.text("reason") == "kicked";
  onChanged.emit();
}

void RoomState::lost() {
  if (!inRoom()) return;
  clear();
  kicked = false;
  onChanged.emit();
}

void RoomState::add(ChatLine line) {
  lines.push_back(line);
  if (lines.size() > keptLines) lines.pop_front();
  onChat.emit(line);
}

void RoomState::said(const std::string& text) { add({.username = userName_(), .text = text, .mine = true}); }

void RoomState::heard(const Json& push) {
  const std::string username = push.text("username");
  if (push.isObject() && inRoom() && !isUser(username)) add({.username = username, .text = cut(push.text("text"), longestLine)});
}

void RoomState::announce(const Json& before) {
  if (!isSameRoom(before, room_)) return;
  auto tellOfThoseOnlyIn = [this](const People& these, const People& others, ChatLine::Kind kind, const char* words) {
    for (const std::string& name : these)
      if (!name.empty() && !isUser(name) && !std::ranges::count(others, name)) notice(kind, name + " " + tr(words));
  };
  const People were = peopleOf(before), are = peopleOf(room_);
  tellOfThoseOnlyIn(were, are, ChatLine::Left, "left the room.");
  tellOfThoseOnlyIn(are, were, ChatLine::Joined, "joined the room.");
  if (!isUser(were[0]) && owner()) notice(ChatLine::Owner, tr("You are the room's owner now."));
}

void RoomState::announceResult(const Json& before, const Json& result) {
  enum { draw, ownerWon, guestWon };
  auto count = [&](const char* key) { return result.isInteger(key) ? result.number(key, -1) : -1; };
  const int won = count("won");
  const int ownerGoals = count("p1Score");
  const int guestGoals = count("p2Score");
  if (std::min({won, ownerGoals, guestGoals}) < 0 || !before.isObject()) return;

  const auto [owner, guest] = peopleOf(before);
  if (result.text("type") == "PlayerDisconnected" && (won == ownerWon || won == guestWon))
    return notice(ChatLine::Result, (won == ownerWon ? guest : owner) + " " + tr("left the match."));
  const std::string winner = won == ownerWon ? owner : guest;
  const std::string head = won == draw ? tr("It's a draw.") : winner + " " + tr("won.");
  notice(ChatLine::Result, sformat("%s %s %s %i-%i %s", head, tr("Match score:"), owner, ownerGoals, guestGoals, guest));
}
