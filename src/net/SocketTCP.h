#pragma once

#include <atomic>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "ConnectionHost.h"
#include "Frame.h"
#include "LatencyWindow.h"
#include "Listeners.h"
#include "Requests.h"
#include "Session.h"
#include "SocketRequest.h"
#include "SocketUDP.h"
#include "Transport.h"
#include "engine/Clock.h"
#include "engine/Life.h"

// A connection to a game server: the lobby's, a match's or the team chat's. When its line breaks it takes the session up
// again by itself. Features use `ask`, `tell`, `poll` and `onPush` (core/Ask.h): the listeners here run on the
// connection's own thread. Call everything else on the main thread, unless its comment says otherwise.
class SocketTCP {
 public:
  enum Event { Connected, CouldNotConnect, Lost };
  using Callback = SocketCallback;

  explicit SocketTCP(ConnectionHost& controller = ConnectionHost::get());
  ~SocketTCP() { destroy(); }
  SocketTCP(const SocketTCP&) = delete;
  SocketTCP& operator=(const SocketTCP&) = delete;

  // ---- Set-up
  void init(bool latencyProbes);  // true: the lobby's; false: a match's
  void initForChat();
  void initForTest();
  void destroy();

  // ---- The connection. Within some 15 seconds it is `Connected`, or `CouldNotConnect`; a broken one is back, or `Lost`.
  void connectSocket(const std::string& host, int port);
  void connectSocket(const std::string& host);  // at the stored port; a chat's at `chatService`
  void reconnect() { connectSocket(std::string(host_), port_); }
  void closeSocket();                                   // without an event
  void killSocket() { closeSocket(); }                  // the same under another name
  void lostConnection();                                // any thread
  void triggerEventConnection(int event);               // any thread
  bool connected() const { return line_ == Line::Up; }  // the server has accepted the session
  bool connecting() const { return line_ == Line::Coming; }
  bool reconnecting() const { return reconnecting_; }
  const std::string& host() const { return host_; }
  int port() const { return port_; }
  std::string chatService;

  // ---- Listeners. Those outside the group "System" go with the page.
  void listen(int id, Callback push) { listen(id, defaultGroup, std::move(push)); }
  void listen(int id, const std::string& group, Callback push);
  void listenConnection(int event, std::function<void()> fn) { listenConnection(event, defaultGroup, std::move(fn)); }
  void listenConnection(int event, const std::string& group, std::function<void()> fn);
  void removeListenersByGroup(const std::string& group);  // and those without a group
  void removeConnectionListeners(const std::string& group);
  void removeAllListenersExceptSystem();
  std::string defaultGroup = "__";

  // ---- Requests, from any thread
  void request(SocketRequest request);

  void cmd(int id, short type, std::string body) { request({.id = id, .body = std::move(body), .type = type}); }
  void cmd(int id, Callback reply = {}) { cmdJSON(id, "", std::move(reply)); }
  void cmd(int id, std::string group, Callback reply) { cmdJSON(id, "", std::move(group), std::move(reply)); }
  void cmdBytes(int id, std::string body, Callback reply = {}) { cmdBytes(id, std::move(body), "", std::move(reply)); }
  void cmdBytes(int id, std::string body, std::string group, Callback reply);
  void cmdJSON(int id, std::string json, Callback reply = {}) { cmdJSON(id, std::move(json), "", std::move(reply)); }
  void cmdJSON(int id, std::string json, std::string group, Callback reply);
  void cmdAES(int id, std::string json, Callback reply = {}) { cmdAES(id, std::move(json), "", std::move(reply)); }
  void cmdAES(int id, std::string json, std::string group, Callback reply);

  // Hands a frame to its listeners, on their thread. False: one of them could not read it.
  bool readInTCP(int id, short type, std::vector<char>* payload);

  // ---- The session
  // Runs `joined` when the lobby has been joined, or at once when it need not be; `silence` when the session ends before.
  void connectToLobby(std::function<void()> joined, std::function<void()> silence = {});
  void connectToLobbyForce(std::function<void()> joined, std::function<void()> silence = {});
  void resumeInLobby();   // from now on a resume leads to the lobby, not to the match
  void registerSocket();  // any thread; tells the server how to reach this device
  void clearSocketMessageCache() { requests_.forgetForResume(); }
  void enterBackground();  // from now on it keeps itself alive, for some ten minutes
  int lobbyKind() const { return session_.lobbyKind(); }

  // ---- Datagrams and latency
  SocketUDP* udp() const { return udp_.get(); }
  bool udpReady() const { return udpReady_; }  // the server answers datagrams
  bool hasLatencyData() const;
  float getLatencyAverage() const;
  void addFakeLatencyData();
  void newLatency(float ms) { latency_.add(ms); }
  void initLatencyData() { latency_.reset(); }

  engine::Alive alive;

 private:
  enum class Line { None, Coming, Up };
  enum class Kind { Lobby, Match, Chat, Test };
  struct CallbackConnection {
    std::string group;
    int event;
    std::function<void()> callback;
  };
  struct Greeting {  // what the line's thread knows of the session
    std::optional<int32_t> resumes{};
    std::optional<int32_t> id{};  // from the server's greeting
  };
  struct Join {  // of the lobby, repeated while it is refused
    std::function<void()> joined, silence;
    std::optional<engine::Alive::Token> owner{};
    std::optional<Requests::Ticket> forRequest{};  // it ends with that request
    engine::Backoff pauses{};
  };
  void start(Kind kind);

  bool isFull() const { return kind_ == Kind::Lobby || kind_ == Kind::Match; }  // with datagrams beside it

  // Connecting, and resuming after a break
  void openLine();
  void openAgain(double pause);
  void dropLine();
  void heard(Greeting& greeting, int line, Transport& transport, int id, short type, std::vector<char>& payload);
  void lineOver(bool wasConnected);
  void lineStands();
  void sendHello(engine::Backoff pauses);
  void accepted(int32_t id);
  void resumed(bool granted);
  void rejoin();
  void giveUp(int event);
  bool mayResume() const;
  void takeUpAgain();
  void deliver(int event);
  void dropConnectionListeners(const std::function<bool(const CallbackConnection&)>& which);
  bool carriesMatch() const { return kind_ == Kind::Match || controller_.matchConnection() == this; }

  // Messages
  bool answersOffline() const { return controller_.isOffline() && controller_.lobbyConnection() == this; }
  void sendDue();
  bool transmit(const Requests::Outgoing& message);
  void loopRequests();
  void dropGroups(const std::function<bool(const std::string&)>& which);
  std::optional<std::string> readText(short type, const std::vector<char>& payload) const;
  bool needsJoin() const { return !controller_.isOffline() && controller_.hasNeedToConnectLobby(); }
  void joinLobby(Join join);
  std::string lobbyJoin() const;

  void startChecks();
  void loopCheckTimeOut();
  void loopCheckConnectionTypeChanged();
  void loopUDP();
  void readInUDP(int id, int length, const char* payload);

  void post(std::function<void()> fn);
  void onMain(std::function<void()> fn);              // at once if called there
  void postFrom(int line, std::function<void()> fn);  // unless that line is no longer the present one
  void later(double s, std::function<void()> fn);     // likewise

  ConnectionHost& controller_;
  const engine::Alive::Token owner_ = alive;
  const std::thread::id mainThread_ = std::this_thread::get_id();
  Kind kind_ = Kind::Match;
  std::string host_, key_;
  int port_ = 0, connectionType_ = 0;

  std::shared_ptr<Transport> transport_;
  std::unique_ptr<SocketUDP> udp_;
  Line line_ = Line::None;
  std::atomic<int> lineNumber_ = 0;
  int connectBudget_ = 0;  // seconds left to establish the session
  int failures_ = 0;       // to reach the server at all
  engine::Backoff pauses_;
  std::deque<double> connects_;  // of the last minute
  engine::Timer checks_;

  Session session_;
  bool reconnecting_ = false;
  double stoodSince_ = 0;
  int udpSequence_ = 0;
  std::string registeredToken_;
  std::atomic<int> backgroundHeartbeats_ = 0;
  std::atomic<bool> udpReady_ = false;

  Requests requests_;
  double requestsTimedAt_ = 0;
  std::atomic<Requests::Ticket> lastTicket_ = 0;
  Listeners listeners_;
  std::vector<CallbackConnection> connectionListeners_;
  int delivering_ = 0;
  LatencyWindow latency_;
};
