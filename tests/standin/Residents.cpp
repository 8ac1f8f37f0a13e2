#include "Residents.h"

#include <algorithm>
#include <cstdlib>

#include "engine/Files.h"
#include "match/Rules.h"

namespace standin {
namespace {

const Enrolled<Residents> residentsEnrolled("residents");

constexpr struct {
  const char *name, *country;
} townsfolk[] = {{"Emre07", "TR"},    {"kaptanZeynep", "TR"}, {"Baris", "TR"},       {"golcuDeniz", "TR"}, {"Mert1905", "TR"},
                 {"elif", "TR"},      {"ucanKartal", "TR"},   {"Yagmur", "TR"},      {"firtinaCan", "TR"}, {"Selin34", "TR"},
                 {"Oguzhan", "TR"},   {"minikDev", "TR"},     {"Kopfball", "DE"},    {"Lena99", "DE"},     {"TorJonas", "DE"},
                 {"Greta", "DE"},     {"Dickkopf", "DE"},     {"OllieVolley", "GB"}, {"Poppy", "GB"},      {"BigHeadHarry", "GB"},
                 {"nutmeg", "GB"},    {"Camille", "FR"},      {"LeMur", "FR"},       {"Theo10", "FR"},     {"Cabezazo", "ES"},
                 {"Lucia", "ES"},     {"elPulpo", "ES"},      {"Giulia", "IT"},      {"Testone", "IT"},    {"Matteo9", "IT"},
                 {"Cabecinha", "BR"}, {"Thiago", "BR"},       {"Bia", "BR"},         {"Golaco", "PT"},     {"Ines", "PT"},
                 {"Chispa", "AR"},    {"Mateo", "AR"},        {"Ximena", "MX"},      {"Freja", "DK"},      {"Hovedstod", "DK"},
                 {"Mads", "DK"},      {"Sanne", "NL"},        {"Kopbal", "NL"},      {"Kasia", "PL"},      {"Wojtek", "PL"},
                 {"Misha", "RU"},     {"Katya", "RU"},        {"Layla", "EG"},       {"Omar11", "EG"},     {"Faisal", "SA"},
                 {"Noor", "SA"},      {"Yassine", "MA"},      {"Aysel", "AZ"},       {"Haruto", "JP"},     {"Minji", "KR"},
                 {"Chidi", "NG"},     {"headsUpHank", "US"},  {"Madison", "US"},     {"Jo", "CA"},         {"TheLongestName16", "AU"}};

}  // namespace

void Residents::seed() {
  settled_ = true;
  const Json catalogue = Json::parse(engine::readFile("offline.json")).object("store");
  constexpr Presence presences[] = {Presence::Online, Presence::Away, Presence::Online, Presence::Busy, Presence::Away};
  int count = 0;
  for (const auto& [name, country] : townsfolk) {
    Player& player = world.player(name);
    player.resident = true;
    player.country = country;
    player.presence = presences[count % 5];
    dress(player, catalogue);
    train(player, 1 + count++ * 37 % 100);
  }

  Player& first = world.player(captain);
  train(first, 45);
  first.startWith({48000, 650});
  for (const char* power : match::itemNames) first.powers[power] = 5;

  Player& second = world.player(newcomer);
  second.country = "GB";
  second.supporters = 20;
  second.outfit["headid"] = 2;
  second.startWith({800, 4});  // enough for the cheapest room that both accounts may enter
}

void Residents::dress(Player& player, const Json& catalogue) {
  constexpr struct {
    const char *part, *shelf;
    int oneIn;
  } parts[] = {{"headid", "head", 1},     {"yakaid", "forma", 1},    {"kramponid", "krampon", 1}, {"sapkaid", "sapka", 3},
               {"gozlukid", "gozluk", 4}, {"kuyrukid", "kuyruk", 6}, {"kombinid", "kombin", 12}};
  for (const auto& [part, shelf, oneIn] : parts) {
    const auto items = catalogue.object(shelf).keys();
    if (!items.empty() && world.roll(oneIn) == 0) player.outfit[part] = std::atoi(world.pick(items).c_str());
  }
}

// Gives the player results, skills and money that fit a strength from 1 to 100.
void Residents::train(Player& player, int strength) {
  player.wins = strength * 2 + world.roll(9);
  player.draws = strength / 4 + world.roll(5);
  player.losses = 10 + strength / 2 + world.roll(20);
  player.points = 3 * player.wins + player.draws;
  player.average = 2 * (player.wins - player.losses) + world.roll(7);
  player.supporters = 15 + strength * strength / 3 + world.roll(30);
  for (int i = 0; i < 5; ++i) player.lastMatches += world.roll(130) < 20 + strength ? '2' : "001"[world.roll(3)];
  for (auto& [skill, level] : player.skills) level = std::clamp(strength / 12 + world.roll(3), 1, 10);
  player.startWith({2000 + strength * 900, 20 + strength * 5});
  constexpr double years = 10 * 365 * 86400.;
  for (const char* item : {"stadiumDrum", "stadiumTourch", "stadiumFlag", "stadiumBanner", "stadiumNameTag", "stadiumJersey"})
    if (player.resident && world.roll(120) < strength) player.timed[item] = world.now() + years;
  player.jerseyColor = 1 + world.roll(10);
}

Player& Residents::opponentFor(const Player& player) {
  std::vector<Player*> free = world.residents();
  std::erase_if(free,
                [&](Player* one) { return world.presence(*one) == Presence::Busy || (player.team.id && one->team.id == player.team.id); });
  if (free.empty()) {
    Player& rival = world.player(world.find("rival") ? "rival" + std::to_string(world.players.size()) : "rival");
    rival.resident = true;
    rival.presence = Presence::Online;
    return rival;
  }
  std::ranges::stable_sort(free, {}, [&](Player* one) { return std::abs(one->supporters - player.supporters); });
  free.resize(std::min<size_t>(free.size(), 6));
  Player*& latest = latest_[player.id];
  if (free.size() > 1) std::erase(free, latest);
  return *(latest = world.pick(free));
}

}  // namespace standin
