#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "Call.h"
#include "Player.h"
#include "engine/Life.h"

namespace standin {

class Subject;

// All that the stand-in knows: the clock, the players, and the subjects with their answers. It knows no socket.
class World {
 public:
  World();
  ~World();

  // ---- The clock. Store the moment when something ends, never a countdown, because `shift` moves only the clock.
  double now() const;                  // seconds since the epoch
  int secondsTo(double moment) const;  // rounded up; 0 when it is past
  void shift(double seconds);
  bool weekend() const;  // by UTC
  void shiftToWeekend();
  static int calendarDay(double moment);                 // counted by local time, because the players sit at this machine
  void after(double seconds, std::function<void()> fn);  // does not outlast the program

  // ---- Players. References to them stay valid.
  std::map<int, Player> players;
  Player& player(const std::string& name);  // a new one when there is none
  Player* find(const std::string& name);
  Player* find(int id);
  std::vector<Player*> residents();
  Presence presence(const Player& player);
  int rank(const Player& player) const;  // by points, from 1
  int secondsLeft(const Player& player, const std::string& timed) const;
  static Body outfit(const Player& player);                        // "preferences"
  Body profile(const Player& player, bool invited = false) const;  // the result of 5601 and 5603; `invited`: by the asking player's team
  using Members = std::map<std::string, Body::Value>;
  engine::Signal<Player&, Members&> loggedIn;  // at the lobby; subjects may add to the result of 100

  // ---- Pushes go to each session that the player has on that line.
  void push(const Player& to, int command, const Answer& message, Line line = Line::Lobby);
  std::vector<std::shared_ptr<Peer>> peersOf(const Player& player, Line line = Line::Lobby);

  // ---- Random numbers of its own, the same in every run
  int roll(int n);  // 0 to n - 1
  template <class List>
  auto pick(const List& list) {
    return list[size_t(roll(int(std::size(list))))];
  }

  // ---- Subjects
  template <class T>
  T& subject() {
    return static_cast<T&>(subject(typeid(T)));
  }
  template <class T>
  void seed() {  // only once; a subject's own `seed` calls it for the subjects that it builds on
    seed(subject<T>());
  }
  void seed();  // the whole demonstration
  std::string saved();
  void restore(const std::string& saved);  // call it before `seed`, which then skips the subjects that were restored

  Members configuration;  // the result of 106; a subject adds its keys
  static Body objectOf(const Members& members);
  int season = 1;  // higher in the demonstration
  std::string lobbyAddress, matchAddress;
  static constexpr int port = 1433;

  // ---- For `FakeServer` and `Person`, which deliver the calls
  void admit(const std::shared_ptr<Peer>& peer);
  Answer hear(const std::shared_ptr<Peer>& peer, int command, std::string_view payload);
  void step();
  static std::vector<int> takeUnanswered();  // commands that came and nobody had registered; a test fails with them
  const std::vector<int>& doubled() const;   // commands that two subjects have registered without a meaning

 private:
  friend class Subject;
  Subject& subject(const std::type_info& type);
  void seed(Subject& subject);

  struct Inner;
  std::unique_ptr<Inner> inner_;
};

}  // namespace standin
