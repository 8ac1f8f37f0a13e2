#include "Walls.h"

#include <algorithm>
#include <cmath>

#include "Matches.h"
#include "answers/Payments.h"
#include "teams/chat/Commands.h"

namespace standin {
namespace {

const Enrolled<Walls> wallsEnrolled("walls");

constexpr int joinRoom = 203;
constexpr size_t mostPosts = 1000;

}  // namespace

void Walls::Post::keep(Archive& archive) {
  archive("time", time);
  archive("message", message);
}

void Walls::keep(Archive& archive) {
  archive("walls", walls_);
  archive("invitations", invitations_);
  archive("lively", lively_);
}

Walls::Walls(World& world) : Subject(world), teams_(world.subject<Teams>()) {
  auto inRoom = [this](int command, std::function<Answer(const Call&, int clubId)> handler) {
    on(command, [this, handler](const Call& call) {
      const int clubId = call.player.team.id;
      const bool seated = call.line() == Line::Chat && clubId && rooms_[call.player.id] == clubId;
      return seated ? handler(call, clubId) : refusal("Join the room first.");
    });
  };
  on(joinRoom, over(Line::Chat), [this](const Call& call) { return join(call); });
  inRoom(command::fetchWall, [this](const Call&, int clubId) { return fetch(clubId); });
  inRoom(command::writeOnWall, [this](const Call& call, int clubId) {
    if (!call.body.isObject()) return refusal("That is no message.");
    store(clubId, Body::literal(call.body.dump()));
    if (lively_ && call.body.has(ChatStruct::key)) residentAnswers(clubId);
    return ok();
  });
  inRoom(command::countUnread, [this](const Call& call, int clubId) {
    auto isNew = [seen = call.body.real("time")](const Post& post) { return post.time > seen; };
    return plain({{"status", "ok"}, {"count", std::ranges::count_if(walls_[clubId], isNew)}});
  });
  inRoom(command::lastMessageTime, [this](const Call&, int clubId) {
    return plain({{"status", "ok"}, {"lastMessageTime", walls_[clubId].empty() ? 0 : walls_[clubId].back().time}});
  });
  on(command::writeOnWallByLobby, [this](const Call& call) {
    const Json message = Json::parse(call.body.text("message"));
    if (!call.player.team.id || !message.isObject()) return refusal("That is no message.");
    store(call.player.team.id, Body::literal(message.dump()));
    return ok();
  });

  teams_.changed.connect(alive, [this](Club& club, Player& player, Teams::Change change) { tellOfChange(club, player, change); });
  world.subject<Payments>().paid.connect(alive,
                                         [this](Player& buyer, const std::string& product, Body&) { shareDiamonds(buyer, product); });
}

Answer Walls::join(const Call& call) {
  const Club* club = teams_.of(call.player);
  if (!club || call.body.text("iid") != call.player.idText() + "_" + std::to_string(club->id)) return refusal("That is not your room.");
  if (lively_) residentInvites(*club);
  rooms_[call.player.id] = club->id;
  return ok();
}

Answer Walls::fetch(int clubId) {
  std::vector<Body> entries;
  for (const Post& post : walls_[clubId]) entries.push_back({{"message", post.message}, {"time", std::to_string(int64_t(post.time))}});
  std::ranges::reverse(entries);
  return plain({{"status", "ok"}, {"currentTime", std::floor(world.now() * 1000)}, {"result", entries}});
}

double Walls::nextTime(int clubId) {
  const std::vector<Post>& wall = walls_[clubId];
  return std::max(std::floor((world.now() - backdated_) * 1000), wall.empty() ? 0 : wall.back().time + 1);
}

void Walls::store(int clubId, const Body& message) {
  std::vector<Post>& wall = walls_[clubId];
  wall.push_back({nextTime(clubId), message});
  if (wall.size() > mostPosts) wall.erase(wall.begin());
  for (const auto& [playerId, room] : rooms_)
    if (room == clubId) world.push(*world.find(playerId), command::wallChanged, plain(message), Line::Chat);
}

Body Walls::member(const Player& player) {
  const Club* club = teams_.of(player);
  const std::string role = club ? club->roles.at(player.id) : "";
  return {{"userName", player.name},
          {"style", World::outfit(player)},
          {"userId", player.idText()},
          {"captainType", role == "captain"     ? CaptainType::captain
                          : role == "assistant" ? CaptainType::assistant
                                                : CaptainType::member},
          {"supporterCount", player.supporters}};
}

double Walls::post(const Club& club, MessageKind kind, const std::string& bodyKey, const Body& body, const Player* from) {
  const double id = nextTime(club.id);
  Body header{{"messageType", kind},
              {"alignment", kind == MessageKind::chat ? MessageAlignment::left : MessageAlignment::centre},
              {"messageId", id}};
  if (from) header.add("playerInfo", member(*from));
  store(club.id, {{"messageDetail", header}, {bodyKey, body}});
  return id;
}

double Walls::say(const Player& member, const std::string& text, int type) {
  return post(*teams_.of(member), MessageKind::chat, ChatStruct::key, {{"value", text}, {"type", type}}, &member);
}

void Walls::tellOfChange(const Club& club, const Player& player, Teams::Change change) {
  using enum Teams::Change;
  if (change == Founded) {
    walls_.erase(club.id);  // left by a team that has ended, whose number this one may have got
    for (auto type : {AnnouncementType::diamondGift, AnnouncementType::teamCreated})
      post(club, MessageKind::announcement, AnnouncementStruct::key, {{"type", type}});
    return;
  }
  static const std::map<Teams::Change, InfoMessageType> notices{{Joined, InfoMessageType::Joined},
                                                                {Left, InfoMessageType::Left},
                                                                {Kicked, InfoMessageType::Kicked},
                                                                {Promoted, InfoMessageType::AssistantAssigned},
                                                                {Demoted, InfoMessageType::AssistantRemoved},
                                                                {MadeCaptain, InfoMessageType::CaptainAssigned}};
  post(club, MessageKind::info, InfoMessageStruct::key,
       {{"userName", player.name}, {"userId", player.idText()}, {"type", notices.at(change)}});
  if (change == Left || change == Kicked) rooms_.erase(player.id);  // after the notice, which he still gets
}

// Posts the result if the winner is a resident, or after a draw the player on the left. For a person his own game does it.
void Walls::tellOfMatch(const MatchResult& result) {
  const auto seat = size_t(result.winner.value_or(0));
  const Player &teller = *world.find(result.plan.players[seat]), &other = *world.find(result.plan.players[1 - seat]);
  const Club* club = teams_.of(teller);
  if (!club || !teller.resident || !result.played) return;
  post(*club, MessageKind::matchResult, MatchResultInfoStruct::key,
       {{"opponentInfo", member(other)},
        {"myScore", result.scores[seat]},
        {"opponentScore", result.scores[1 - seat]},
        {"isClanMatch", true}},
       &teller);
}

void Walls::shareDiamonds(const Player& buyer, const std::string& product) {
  constexpr int giftPercent = 5;
  const std::string packet = product.substr(0, product.find("_promotion"));
  const int bought = Json::parse(World::objectOf(world.configuration).text()).object("diamondPackages").number(packet);
  const Club* club = teams_.of(buyer);
  if (!club || bought <= 0) return;
  const int gift = std::max(1, bought * giftPercent / 100);
  for (Player* mate : teams_.members(*club))
    if (mate != &buyer) mate->give({.diamonds = gift});
  post(*club, MessageKind::purchase, PurchaseInfoStruct::key, {{"packetName", packet}, {"diamondEarned", gift}}, &buyer);
}

}  // namespace standin
