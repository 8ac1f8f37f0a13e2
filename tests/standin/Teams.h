// The teams: who is in them, who asks to be, and who is invited. Wall, bags and weekend add theirs through the signals.
#pragma once

#include "Subject.h"

namespace standin {

struct Club {
  int id = 0;
  std::string name{};
  std::string slogan{};
  int icon = 2;
  int minSupporters = 0;
  bool isPublic = true;
  std::map<int, std::string> roles{};  // of the members, by player: "captain", "assistant", "member"
  std::set<int> applicants{};
  std::map<int, int> invited{};    // who has invited each player
  std::map<int, double> kicked{};  // when each player was kicked
  void keep(Archive& archive);
};

class Teams : public Subject {
 public:
  enum class Change { Founded, Joined, Left, Kicked, Promoted, Demoted, MadeCaptain };
  static constexpr int price = 50, mostMembers = 24, perPage = 25;

  explicit Teams(World& world);
  void seed() override;  // "ada" is captain of twelve, with two applicants; "bob" is invited
  void keep(Archive& archive) override { archive("clubs", clubs); }

  Club& found(Player& captain, std::string name);
  void admit(Club& club, Player& player, std::string role = "member");
  Club* find(int id);
  Club* of(const Player& player) { return find(player.team.id); }
  std::vector<Player*> members(const Club& club);  // most fans first
  std::vector<Club*> ranking();
  int fans(const Club& club);
  int secondsToWeekend() const;  // 0 at the weekend

  std::map<int, Club> clubs;
  engine::Signal<Club&, Player&, Change> changed;
  engine::Signal<Club&, Player&, World::Members&> ownTeamAsked;     // to add "bag", "multibag" and "warschest" to the result of 8003
  engine::Signal<Club&, Player&, World::Members&> clubDescribed;    // for that player, to add "matchLeftCount"
  engine::Signal<Club&, Player&, World::Members&> memberDescribed;  // to add "multibagstep"

 private:
  Answer ownTeam(Player& player);
  Answer detail(const Call& call);
  Answer applicants(Player& player);
  Answer membership(const Call& call);
  Answer apply(Club& club, Player& player);
  Answer create(const Call& call);
  Answer edit(const Call& call);
  Answer page(const Call& call);
  Answer offer(Player& player);
  Answer search(const Call& call);
  void dismiss(Club& club, Player& player, Change why);
  Body describe(Club& club, Player& viewer);
  Body describeMember(Club& club, Player& member);
};

}  // namespace standin
