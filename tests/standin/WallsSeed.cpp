// The demonstration's wall, and the residents who keep it alive.
#include "Matches.h"
#include "Person.h"
#include "Residents.h"
#include "Walls.h"

namespace standin {
namespace {

// Everybody cheers in the language of his country.
const char* cheerOf(const Player& resident) {
  constexpr std::pair<const char*, const char*> cheers[] = {{"TR", "Haydi takım!"}, {"DE", "Ich bin dabei."}, {"ES", "¡Vamos!"},
                                                            {"FR", "Allez !"},      {"IT", "Forza!"},         {"BR", "Vamos lá!"}};
  for (const auto& [country, words] : cheers)
    if (resident.country == country) return words;
  return "Anyone up for a match?";
}

// A line for each member, with all counts that the match report and the daily report show.
Body reportOn(const std::vector<Player*>& members) {
  std::vector<Body> rows;
  int wins = int(members.size());
  for (const Player* player : members) {
    const int losses = 1 + int(rows.size()) % 4;
    rows.push_back({{"style", World::outfit(*player)},
                    {"userName", player->name},
                    {"userId", player->idText()},
                    {"winCount", wins},
                    {"loseCount", losses},
                    {"matchCount", wins + losses},
                    {"gainedSupporterCount", 30 * (wins - losses)},
                    {"gainedPointCount", 3 * wins},
                    {"gainedGoldCount", 150 * wins}});
    --wins;
  }
  return {{"users", rows}};
}

}  // namespace

void Walls::seed() {
  using enum MessageKind;
  world.seed<Teams>();
  lively_ = true;
  const Player& captain = world.player(Residents::captain);
  const Club& club = *teams_.of(captain);
  const std::vector<Player*> all = teams_.members(club);
  std::vector<Player*> mates = all;
  std::erase(mates, &captain);
  auto hoursAgo = [this](double hours) { backdated_ = hours * 3600; };

  hoursAgo(120);
  tellOfChange(club, captain, Teams::Change::Founded);
  tellOfChange(club, *mates[0], Teams::Change::Joined);
  tellOfChange(club, world.player(Residents::newcomer), Teams::Change::Left);
  hoursAgo(96);
  post(club, matchesInfo, MatchesInfoStruct::key, {{"infoType", MatchesInfoType::started}});
  say(captain, "Welcome to Big Heads! Play your team matches at the weekend, and fill the bags on the days between.");
  hoursAgo(50);
  post(club, matchesInfo, MatchesInfoStruct::key, {{"infoType", MatchesInfoType::ranked}, {"teamRank", 3}, {"totalCount", 1520}});
  post(club, teamMatchReport, TeamMatchReportBody::key, reportOn(all));
  say(*mates[1], "7", ChatStruct::smiley);
  hoursAgo(30);
  post(club, bagResult, BagResultInfoStruct::key, {{"prizeName", "gold"}, {"prizeValue", 2500}, {"bagType", 1}});
  post(club, newBagResult, BagResultInfoStruct::key, {{"bagTypeNew", BagTypeNew::bronze}});
  Body news;
  for (const char* language : {"en", "tr", "fr", "es", "de", "it", "da", "pt", "ru", "ar"})
    news.add(language, translated("A new season has begun", language) + ".\\n" + translated("Good luck to all teams!", language));
  post(club, globalAnnouncement, GlobalAnnouncementStruct::key, {{"text", news}});
  hoursAgo(9);
  post(club, endOfDay, EndOfDayStruct::key, reportOn(all));
  post(club, purchase, PurchaseInfoStruct::key, {{"packetName", "diamond_packet_3"}, {"diamondEarned", 25}}, mates[2]);
  say(*mates[3], "شكراً على الهدية يا صديقي");
  hoursAgo(.5);
  tellOfMatch({.plan = {.players = {mates[0]->id, mates[4]->id}}, .scores = {5, 3}, .winner = 0});
  say(*mates[4], "Good game! Next time I win.");
  hoursAgo(.1);
  say(captain, "Who plays tonight?");
  hoursAgo(0);
}

Player* Walls::residentOnline(const Club& club) {
  std::vector<Player*> online = world.residents();
  std::erase_if(online, [&](Player* one) { return one->team.id != club.id || world.presence(*one) != Presence::Online; });
  return online.empty() ? nullptr : world.pick(online);
}

void Walls::residentAnswers(int clubId) {
  world.after(3 + world.roll(4), [this, clubId] {
    const Club* club = teams_.find(clubId);
    const Player* resident = club ? residentOnline(*club) : nullptr;
    if (!resident) return;
    if (world.roll(3) == 0)
      say(*resident, std::to_string(1 + world.roll(20)), ChatStruct::smiley);
    else
      say(*resident, cheerOf(*resident));
  });
}

// Called when a player joins the room, so that he finds a fresh invitation. One lasts only five minutes.
void Walls::residentInvites(const Club& club) {
  constexpr int requestMatch = 5800, bet = 1000;
  Player* resident = residentOnline(club);
  if (!resident || world.now() < nextInvitation_[club.id]) return;
  const auto self = std::make_shared<Person>(world);
  self->player = resident->id;
  resident->give({.gold = bet});
  if (!self->ask(requestMatch, {{"fid", 0}, {"goldValue", bet}, {"time", 60}}).ok) return;
  nextInvitation_[club.id] = world.now() + 240;
  if (invitations_[club.id] > 0) store(club.id, {{"r", invitations_[club.id]}});
  invitations_[club.id] = post(club, MessageKind::matchRequest, MatchInviteStruct::key, {{"goldValue", bet}}, resident);
}

}  // namespace standin
