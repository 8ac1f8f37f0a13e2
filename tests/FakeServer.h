#pragma once

#include <netinet/in.h>

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "FakeMatch.h"
#include "core/Json.h"
#include "engine/Life.h"
#include "net/Frame.h"

// A master server and a game server on ports of this machine, in the program that plays on them. All of it happens on the
// main thread, once a frame, so a test may read and change it between two steps.
class FakeServer {
 public:
  explicit FakeServer(std::string address = "");  // none: a loopback address of its own, which the game then connects to
  ~FakeServer();
  FakeServer(const FakeServer&) = delete;
  FakeServer& operator=(const FakeServer&) = delete;
  void step();  // what a frame does; for a program without frames

  const std::string& address() const { return address_; }
  static constexpr int port = 1433;
  std::string name = "Stand-in";
  std::vector<std::string> servers;  // what the master lists; at first this one

  // ---- Players: who signs up, and whoever logs in under a new name
  struct Player {
    std::string name{}, password{};
    int id = 0;
    int gold = 5000, diamonds = 200, supporters = 100, points = 0;
    std::map<std::string, int> outfit{{"headid", 1},   {"yakaid", 1},   {"kramponid", 1}, {"sapkaid", 0},
                                      {"gozlukid", 0}, {"kuyrukid", 0}, {"kombinid", 0}};
  };
  std::map<std::string, Player> players;
  Player& addPlayer(const std::string& name, std::string password);
  Player& player() { return players[asking_->player]; }  // of the request that is being answered

  // ---- Answers and pushes
  using Answer = std::function<std::string(const Json& body)>;
  void answer(int command, Answer reply);       // otherwise an empty ok; "" is no answer at all
  void answerBytes(int command, Answer reply);  // not as JSON
  void push(int command, std::string json);
  void pushBytes(int command, std::string bytes);
  std::vector<int> heard;  // commands but for heartbeats, in order
  int times(int command) const;
  int lines() const { return int(clients_.size()); }  // that are open now

  match::MatchHost& host(const match::Rules& rules = {}) { return match_.prepare(rules); }  // of the next match

  // ---- Faults, until they are switched off
  void mute(int command, bool on = true);                             // takes the command and never answers
  void repeat(int command, int times) { repeats_[command] = times; }  // each answer; 1 is the rule
  void delay(int command, float seconds) { delays_[command] = seconds; }
  bool refusing = false;  // whoever comes is sent away before a word
  bool deaf = false;      // neither reads nor writes
  // At once
  void drop();  // all lines
  void forgetSessions() { sessions_.clear(); }
  void sendRaw(std::string bytes);  // into the stream of frames, whatever they are
  int connects = 0, heartbeats = 0;
  void sendDatagram(int id, std::string_view payload);  // to everyone

 private:
  struct Client {
    int fd;
    StreamReader in{};
    std::string out{};
    int32_t session = 0;
    std::string player{};
    bool accepted = false, over = false;
    sockaddr_in datagrams{};  // where its own come from
    int32_t received = 0, sent = 0;
  };
  struct Reply {
    Answer text;
    short type;
  };
  struct Late {
    double at;
    std::weak_ptr<Client> to;
    std::string frame;
  };
  void answerAccounts();
  void answerStartUp();
  void answerHome();
  void answerMatches();
  std::string profile(const Player& player) const;
  bool bindAll(const std::string& address);
  void greet();
  void read(const std::shared_ptr<Client>& client);
  void hear(const std::shared_ptr<Client>& client, int id, short type, std::string payload);
  void reply(const std::shared_ptr<Client>& client, int id, const Json& body);
  void readDatagrams(int fd);
  void answerBrowser(int fd, std::string_view datagram, const sockaddr_in& from);
  void answerDatagram(std::string_view datagram, const sockaddr_in& from);
  void pushTo(const std::weak_ptr<Client>& client, int command, short type, std::string payload, float delay = 0);
  void sendDatagramTo(Client& client, int id, std::string_view payload);

  std::string address_;
  int listener_ = -1, datagrams_ = -1, master_ = -1;
  std::vector<std::shared_ptr<Client>> clients_;
  std::shared_ptr<Client> asking_;
  std::map<int, Reply> answers_;
  std::map<int, bool> muted_;
  std::map<int, int> repeats_;
  std::map<int, float> delays_;
  std::vector<Late> late_;
  FakeMatch match_;
  std::set<int32_t> sessions_;
  int32_t lastSession_ = 100;
  engine::Alive alive_;
};
