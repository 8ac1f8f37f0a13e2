#include "Teams.h"

#include <algorithm>
#include <cmath>

#include "core/Words.h"
#include "teams/service/Commands.h"

namespace standin {
namespace {

const Enrolled<Teams> teamsEnrolled("teams");

constexpr double oneDay = 86400;

std::string roleIn(const Club& club, const Player& player) { return club.roles.contains(player.id) ? club.roles.at(player.id) : ""; }

}  // namespace

void Club::keep(Archive& archive) {
  archive("id", id);
  archive("name", name);
  archive("slogan", slogan);
  archive("icon", icon);
  archive("minSupporters", minSupporters);
  archive("isPublic", isPublic);
  archive("roles", roles);
  archive("applicants", applicants);
  archive("invited", invited);
  archive("kicked", kicked);
}

Teams::Teams(World& world) : Subject(world) {
  on(command::teamDetail, with("reqtype"), [this](const Call& call) { return ownTeam(call.player); });
  on(command::teamDetail, with("status"), [this](const Call& call) { return applicants(call.player); });
  on(command::teamDetail, [this](const Call& call) { return detail(call); });
  on(command::teamMembership, [this](const Call& call) { return membership(call); });
  on(command::saveTeam, [this](const Call& call) { return call.body.has("clanid") ? edit(call) : create(call); });
  on(command::teamList, [this](const Call& call) {
    if (call.body.has("term")) return search(call);
    return call.body.text("listtype") == "suggestion" ? offer(call.player) : page(call);
  });
  byDefault(command::presence, [this](const Call& call) {
    Body states = emptyObject();
    for (const Json& id : call.body.array("uids"))
      if (const Player* player = this->world.find(id.number("")))
        states.add(player->idText(), Body{{"status", this->world.presence(*player)}});
    return plain(states);
  });
  world.configuration.insert_or_assign("maxDelayForServerRequest", 200);
}

Club* Teams::find(int id) { return clubs.contains(id) ? &clubs.at(id) : nullptr; }

Club& Teams::found(Player& captain, std::string name) {
  const int id = clubs.empty() ? 501 : clubs.rbegin()->first + 1;
  Club& club = clubs[id] = {.id = id, .name = std::move(name)};
  admit(club, captain, "captain");
  return club;
}

void Teams::admit(Club& club, Player& player, std::string role) {
  for (auto& [id, other] : clubs) {
    other.applicants.erase(player.id);
    other.invited.erase(player.id);
  }
  club.roles[player.id] = std::move(role);
  player.team = {club.id, club.name, club.icon};
}

void Teams::dismiss(Club& club, Player& player, Change why) {
  const bool wasCaptain = roleIn(club, player) == "captain";
  club.roles.erase(player.id);
  player.team = {};
  if (why == Change::Kicked) club.kicked[player.id] = world.now();
  changed.emit(club, player, why);
  if (club.roles.empty()) return void(clubs.erase(int(club.id)));
  if (!wasCaptain) return;
  Player& next = *members(club).front();
  club.roles[next.id] = "captain";
  changed.emit(club, next, Change::MadeCaptain);
}

std::vector<Player*> Teams::members(const Club& club) {
  std::vector<Player*> all;
  for (const auto& [id, role] : club.roles) all.push_back(world.find(id));
  std::ranges::stable_sort(all, std::greater(), &Player::supporters);
  return all;
}

int Teams::fans(const Club& club) {
  int sum = 0;
  for (const auto& [id, role] : club.roles) sum += world.find(id)->supporters;
  return sum;
}

std::vector<Club*> Teams::ranking() {
  std::multimap<int, Club*, std::greater<>> byFans;
  for (auto& [id, club] : clubs) byFans.emplace(fans(club), &club);
  std::vector<Club*> all;
  for (const auto& [sum, club] : byFans) all.push_back(club);
  return all;
}

int Teams::secondsToWeekend() const {
  const double sinceSaturday = std::fmod(world.now() - 2 * oneDay, 7 * oneDay);  // the epoch began on a Thursday
  return world.weekend() ? 0 : int(std::ceil(7 * oneDay - sinceSaturday));
}

Body Teams::describe(Club& club, Player& viewer) {
  const auto ranked = ranking();
  World::Members all{{"clanid", club.id},
                     {"name", club.name},
                     {"description", club.slogan},
                     {"icon", club.icon},
                     {"total_supporter", fans(club)},
                     {"rank", std::ranges::find(ranked, &club) - ranked.begin() + 1},
                     {"min_supporter", club.minSupporters},
                     {"member_approved", club.roles.size()},
                     {"member_awaiting", club.applicants.size()},
                     {"member_max", mostMembers},
                     {"type", club.isPublic ? "public" : "private"}};
  if (club.invited.contains(viewer.id)) all.emplace("invitor_user", world.find(club.invited.at(viewer.id))->name);
  if (club.roles.contains(viewer.id)) {
    all.emplace("warsRemainingTime", secondsToWeekend());
    all.emplace("matchLeftCount", -1);
    all.emplace("chat_ip", world.lobbyAddress);
    all.emplace("chat_port", std::to_string(World::port));
  }
  clubDescribed.emit(club, viewer, all);
  return World::objectOf(all);
}

Body Teams::describeMember(Club& club, Player& member) {
  World::Members all{{"username", member.name},
                     {"userid", member.id},
                     {"supporters", member.supporters},
                     {"role", roleIn(club, member)},
                     {"type", World::outfit(member)}};
  memberDescribed.emit(club, member, all);
  return World::objectOf(all);
}

Answer Teams::ownTeam(Player& player) {
  Club* club = of(player);
  if (!club) return ok({{"invite_count", std::ranges::count_if(clubs, [&](auto& one) { return one.second.invited.contains(player.id); })}});
  std::vector<int> ids;
  for (const Player* member : members(*club)) ids.push_back(member->id);
  World::Members result{{"clan", describe(*club, player)}, {"user", Body{{"role", roleIn(*club, player)}}}, {"users", ids}};
  ownTeamAsked.emit(*club, player, result);
  return ok(World::objectOf(result));
}

Answer Teams::detail(const Call& call) {
  Club* club = find(call.body.number("clanid"));
  if (!club) return refusal("No such team.");
  std::vector<Body> approved;
  for (Player* member : members(*club)) approved.push_back(describeMember(*club, *member));
  const char* status = club->roles.contains(call.player.id) ? "approved" : club->applicants.contains(call.player.id) ? "awaiting" : "none";
  return ok({{"clan", describe(*club, call.player)},
             {"approved_users", approved},
             {"user", Body{{"status", status}, {"role", roleIn(*club, call.player)}}}});
}

Answer Teams::applicants(Player& player) {
  Club* club = of(player);
  if (!club) return refusal("You have no team.");
  std::vector<Body> all;
  for (int id : club->applicants) all.push_back(describeMember(*club, *world.find(id)));
  return ok({{"awaiting_users", all}});
}

Answer Teams::membership(const Call& call) {
  Club* club = find(call.body.number("clanid"));
  Player* other = world.find(call.body.number("userid2"));
  if (!club || !other) return refusal("No such team or player.");
  const std::string action = call.body.text("action"), ownRole = roleIn(*club, call.player), otherRole = roleIn(*club, *other);
  const bool captain = ownRole == "captain", leads = captain || ownRole == "assistant", self = other == &call.player;

  if (action == "apply") return apply(*club, call.player);
  if (action == "invite" && !ownRole.empty() && !other->team.id) {
    club->invited[other->id] = call.player.id;
  } else if (action == "approved" && leads && club->applicants.contains(other->id) && club->roles.size() < mostMembers) {
    admit(*club, *other);
    changed.emit(*club, *other, Change::Joined);
  } else if (action == "remove" && (self || leads) && club->applicants.contains(other->id)) {
    club->applicants.erase(other->id);
  } else if (action == "remove" && !otherRole.empty() && (self || captain || (leads && otherRole == "member"))) {
    dismiss(*club, *other, self ? Change::Left : Change::Kicked);
  } else if ((action == "upgrade" || action == "downgrade") && captain && !self && !otherRole.empty()) {
    club->roles[other->id] = action == "upgrade" ? "assistant" : "member";
    changed.emit(*club, *other, action == "upgrade" ? Change::Promoted : Change::Demoted);
  } else {
    return refusal("You may not do that.");
  }
  return ok();
}

Answer Teams::apply(Club& club, Player& player) {
  if (club.kicked.contains(player.id) && world.now() < club.kicked[player.id] + oneDay) return refusal("banned");
  if (player.team.id || club.roles.size() >= mostMembers || player.supporters < club.minSupporters) return refusal("You can't join.");
  if (club.isPublic) {
    admit(club, player);
    changed.emit(club, player, Change::Joined);
    return ok();
  }
  club.applicants.insert(player.id);
  if (std::ranges::any_of(members(club), [&](Player* one) { return one->resident && roleIn(club, *one) == "captain"; }))
    world.after(20, [this, id = club.id, &player] {
      Club* still = find(id);
      if (!still || !still->applicants.contains(player.id)) return;
      admit(*still, player);
      changed.emit(*still, player, Change::Joined);
    });
  return ok();
}

Answer Teams::create(const Call& call) {
  const std::string name = call.body.text("name");
  if (std::ranges::any_of(clubs, [&](auto& one) { return toLower(one.second.name) == toLower(name); }))
    return refusal("That name is taken.");
  if (call.player.team.id || !call.player.pay({.diamonds = price})) return refusal("You can't found a team.");
  Club& club = found(call.player, name);
  club.slogan = call.body.text("description");
  club.icon = call.player.team.icon = call.body.number("icon");
  club.isPublic = call.body.text("type") == "public";
  changed.emit(club, call.player, Change::Founded);
  return ok();
}

Answer Teams::edit(const Call& call) {
  Club* club = of(call.player);
  if (!club || roleIn(*club, call.player) != "captain") return refusal("Only the captain may do that.");
  club->slogan = call.body.text("description");
  club->icon = call.body.number("icon");
  club->minSupporters = call.body.number("min_supporter");
  club->isPublic = call.body.text("type") == "public";
  for (Player* member : members(*club)) member->team.icon = club->icon;
  return ok();
}

Answer Teams::page(const Call& call) {
  const auto ranked = ranking();
  const int count = int(ranked.size()), place = int(std::ranges::find(ranked, find(call.body.number("clanid"))) - ranked.begin());
  // Capped against overflow, but may lie past the last page.
  const int number = std::clamp(call.body.number("paged", place < count ? place / perPage + 1 : 1), 1, count + 2);
  std::vector<Body> list;
  for (int i = (number - 1) * perPage; i < std::min(count, number * perPage); ++i)
    list.push_back(describe(*ranked[size_t(i)], call.player));
  return ok({{"list", list}, {"pager", Body{{"page", number}, {"pages", (count + perPage - 1) / perPage}}}});
}

Answer Teams::offer(Player& player) {
  std::vector<Body> invited, suggested;
  for (Club* club : ranking()) {
    if (club->invited.contains(player.id)) invited.push_back(describe(*club, player));
    if (suggested.size() < 10 && club->minSupporters <= player.supporters && club->roles.size() < mostMembers)
      suggested.push_back(describe(*club, player));
  }
  return ok({{"list", Body{{"invited", invited}, {"suggestion", suggested}}}});
}

Answer Teams::search(const Call& call) {
  std::vector<Body> list;
  for (Club* club : ranking())
    if (toLower(club->name).find(toLower(call.body.text("term"))) != std::string::npos) list.push_back(describe(*club, call.player));
  return ok({{"list", list}});
}

}  // namespace standin
