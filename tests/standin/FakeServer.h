#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Person.h"
#include "Ports.h"
#include "Weather.h"
#include "World.h"

namespace standin {
class Matches;

// Who gets a fault or a push. A field that isn't set means everybody.
struct Aim {
  std::string player{};
  std::optional<Line> line{};
  bool operator==(const Aim&) const = default;
};
}  // namespace standin

// The lines to a `standin::World`: master, lobby and match server on ports of this machine, with sessions and faults. All of it
// happens on the main thread, once a frame, so a test may read and change it between two steps.
class FakeServer {
 public:
  using Aim = standin::Aim;
  enum class Time { Test, Real };
  explicit FakeServer(std::string address = "", Time time = Time::Test);  // "" takes a free one, and the game connects to it
  ~FakeServer();
  void step();  // runs in every frame by itself; only a program without frames has to call it
  // True with `Time::Test`: each frame waits for the game's threads, so that every run is the same. False: they race, as in real life.
  bool lockstep;

  const std::string& address() const { return lobby_.address; }
  static constexpr int port = standin::World::port;
  std::string name = "Stand-in";
  std::vector<std::string> servers;  // what the master lists; at first this one

  // ---- The world, empty at first. Whoever logs in under a new name becomes a player.
  standin::World world;
  standin::Player& player(const std::string& name = "ada") { return world.player(name); }
  standin::Player& addPlayer(const std::string& name, std::string password);
  standin::Person& as(const std::string& name, standin::Line line = standin::Line::Lobby);
  standin::Matches& matches();

  // ---- Answers that a test sets in place of the world's
  using Answer = std::function<std::string(const Json& body)>;
  void answer(int command, Answer reply);       // "" sends no answer; without a function the world answers again
  void answerBytes(int command, Answer reply);  // not as JSON
  void refuse(int command, std::string why = "Not now");
  void push(int command, std::string json, const Aim& aim = {});
  void pushBytes(int command, std::string bytes, const Aim& aim = {});
  void sendDatagram(int id, std::string_view payload, const Aim& aim = {});

  // ---- What came over the lines
  std::vector<int> heard;  // commands but for heartbeats, in order
  int times(int command) const;
  Json latest(int command) const;  // its body
  int lines() const;               // that are open now
  int connects = 0, heartbeats = 0;
  std::function<void(std::string_view bytes)> wiretap;  // gets all that is sent and received

  // ---- Faults, until they are switched off
  void mute(int command, bool on = true, const Aim& aim = {});  // takes the command and never answers
  void repeat(int command, int times, const Aim& aim = {});     // sends each answer so many times; 1 is normal
  void delay(int command, float seconds, const Aim& aim = {});
  void deafen(const Aim& aim, bool on = true);  // those lines are neither read nor written
  bool refusing = false;                        // closes every new connection at once
  bool deaf = false;                            // the whole server
  standin::Weather weather;                     // for the datagrams of sessions
  // If set, it makes every answer. `honest` gives the one that would be sent otherwise.
  std::function<standin::Answer(int command, const std::function<standin::Answer()>& honest)> meddler;
  // At once
  void drop(const Aim& aim = {});
  void forgetSessions(const Aim& aim = {});
  void sendRaw(std::string bytes, const Aim& aim = {});  // just these bytes, without a frame around them

 private:
  struct Connection;
  struct Visit;
  struct Fault {
    int command;
    Aim aim;
    bool muted = false;
    int repeats = 1;
    float delay = 0;
  };
  bool hits(const Aim& aim, const Visit& visit);
  bool isDeaf(const Connection& line);
  std::vector<Connection*> linesOf(const Aim& aim);
  Fault& fault(int command, const Aim& aim);
  Fault faultOf(int command, const Visit& visit);

  void awaitGame() const;
  void greet(const standin::Ports& ports);
  void read(Connection& line);
  void hear(Connection& line, int command, short type, std::string payload);
  void resume(Connection& line, int session);
  void reply(Connection& line, int command, const std::string& payload, bool secret);
  void write(Connection& line);
  void tidy();
  void readDatagrams(int fd);
  void answerBrowser(int fd, std::string_view question, const sockaddr_in& from);
  void answerDatagram(int fd, std::string_view datagram, const sockaddr_in& from);

  standin::Ports lobby_, match_;
  std::vector<std::unique_ptr<Connection>> lines_;
  std::map<int, std::shared_ptr<Visit>> sessions_;
  int lastSession_ = 100;
  std::vector<std::shared_ptr<standin::Person>> persons_;
  std::map<int, std::pair<Answer, standin::Answer::Kind>> answers_;
  std::map<int, Json> latest_;
  std::vector<Fault> faults_;
  std::vector<Aim> deafTo_;
  standin::Air air_;
  engine::Alive alive_;
};
