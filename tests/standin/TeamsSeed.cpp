#include "Residents.h"
#include "Teams.h"

namespace standin {
namespace {

constexpr const char* clubTowns[] = {"Harbour", "Anatolia", "Nordic", "Desert", "Samba", "Alpine", "Royal", "Midnight"};
constexpr const char* clubKinds[] = {"Lions", "Eagles", "Wolves", "Sharks", "Rovers", "United", "Comets"};
constexpr const char* clubSlogans[] = {"Heads first!",        "Never back down",   "Kafa kafaya!",      "Play every day", "Immer oben",
                                       "Juntos hasta el fin", "Friends and goals", "Allez les têtes !", "معاً للفوز"};
constexpr const char* extraNames[] = {"Ace", "Bolt", "Kanat", "Rico", "Nova", "Kaya", "Pepe", "Juno", "Taro", "Zizi", "Milo"};

}  // namespace

void Teams::seed() {
  const std::vector<Player*> residents = world.residents();
  auto next = residents.begin();

  Player& captain = world.player(Residents::captain);
  Club& own = found(captain, "Big Heads");
  own.slogan = "Use your head!";
  own.icon = captain.team.icon = 2;
  own.isPublic = false;  // but it asks for no fans, so that the second account can apply
  for (int i = 0; i < 11; ++i) admit(own, **next++, i < 2 ? "assistant" : "member");
  for (int i = 0; i < 2; ++i) own.applicants.insert((*next++)->id);

  // Residents fill the first few; the others have members who never play.
  size_t extras = 0;
  auto extra = [&]() -> Player& {
    Player& player = world.player(extraNames[extras % std::size(extraNames)] + std::to_string(100 + extras));
    ++extras;
    player.outfit = world.pick(residents)->outfit;
    player.country = world.pick(residents)->country;
    player.supporters = 10 + world.roll(90);
    return player;
  };
  constexpr size_t towns = std::size(clubTowns), kinds = std::size(clubKinds);  // without a common factor: every name once
  for (size_t made = 0; made < towns * kinds; ++made) {
    const bool lively = made < 4;
    auto member = [&]() -> Player& { return lively ? **next++ : extra(); };
    Player& first = member();
    Club& club = found(first, std::string(clubTowns[made % towns]) + " " + clubKinds[made % kinds]);
    club.slogan = world.pick(clubSlogans);
    club.icon = first.team.icon = 3 + int(made % 55);
    club.isPublic = made % 3 != 1;
    club.minSupporters = made % 5 == 3 ? 500 : 0;
    for (int more = lively ? 8 : 2 + world.roll(4); more > 0; --more) admit(club, member(), more == 3 ? "assistant" : "member");
    if (made == 2) club.invited[world.player(Residents::newcomer).id] = first.id;
  }
}

}  // namespace standin
