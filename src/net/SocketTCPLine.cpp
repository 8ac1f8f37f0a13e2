#include <algorithm>
#include <cstring>

#include "ServerSettings.h"
#include "SocketTCP.h"
#include "core/Json.h"
#include "core/Version.h"
#include "engine/App.h"
#include "match/Bytes.h"
#include "match/Wire.h"

// How a connection comes up, breaks, and is taken up again.

using engine::after, engine::seconds;

namespace {
constexpr int patience = 15;  // seconds to establish a session, or to resume it
constexpr int mostFailures = 3;
constexpr double breath = .3;  // seconds; allows for twenty connects a minute
constexpr double steady = 10;  // seconds that a line must have stood to be trusted again
constexpr int mostBackgroundHeartbeats = 200;
constexpr float defaultLatency = 250;
constexpr int wifi = 1;  // among the connection types
constexpr char resumeGranted = 2;

enum Datagram {
  Hello = 0,
  HelloAnswered = 2,
  ServersProbe = 3,
  LobbyProbe = 4,
  MatchProbe = 5,
};

}  // namespace

// ---- The line

void SocketTCP::connectSocket(const std::string& host, int port) {
  closeSocket();
  host_ = host;
  port_ = port;
  failures_ = 0;
  pauses_.reset();
  connectBudget_ = kind_ == Kind::Test ? 5 : patience;
  openLine();
}

void SocketTCP::connectSocket(const std::string& host) { connectSocket(host, storedServerPort()); }

void SocketTCP::closeSocket() {
  dropLine();
  connectBudget_ = 0;
  reconnecting_ = false;
  session_.end();
  requests_.endAll();
}

void SocketTCP::openLine() {
  startChecks();  // a program that began anew in the same process has lost them
  line_ = Line::Coming;
  key_ = serverSettings().key;
  registeredToken_.clear();
  if (kind_ != Kind::Test) connectionType_ = controller_.connectionType();
  if (isFull())
    udp_ = std::make_unique<SocketUDP>(
        reconnecting_ ? udpSequence_ : 0, [this] { return controller_.isInBackground(); },
        [this](int id, int length, const char* payload) { readInUDP(id, length, payload); });

  const int line = lineNumber_;
  Greeting greeting;
  if (reconnecting_) greeting.resumes = session_.id();
  connects_.push_back(seconds());
  transport_ = Transport::open(
      host_, kind_ == Kind::Chat ? chatService : std::to_string(port_),
      {.frame = [this, line, greeting](Transport& transport, int id, short type,
                                       std::vector<char>& payload) mutable { heard(greeting, line, transport, id, type, payload); },
       .over = [this, line](bool wasConnected) { postFrom(line, [this, wasConnected] { lineOver(wasConnected); }); }});
}

// The more connects there were in the last minute, the longer the next one waits.
void SocketTCP::openAgain(double pause) {
  line_ = Line::Coming;
  while (!connects_.empty() && connects_.front() < seconds() - 60) connects_.pop_front();
  if (!connects_.empty()) pause = std::max(pause, connects_.back() + breath * double(connects_.size()) - seconds());
  later(pause, [this] { openLine(); });
}

void SocketTCP::dropLine() {
  ++lineNumber_;
  line_ = Line::None;
  udpReady_ = false;
  if (transport_) transport_->close();
  transport_.reset();
  if (!udp_) return;
  udp_->closeSocket();
  udpSequence_ = udp_->sequence();
  udp_.reset();
}

void SocketTCP::postFrom(int line, std::function<void()> fn) {
  post([this, line, fn = std::move(fn)] {
    if (line == lineNumber_) fn();
  });
}

void SocketTCP::later(double s, std::function<void()> fn) {
  after(alive, float(s), [this, line = lineNumber_.load(), fn = std::move(fn)] {
    if (line == lineNumber_) fn();
  });
}

void SocketTCP::lostConnection() {
  onMain([this] {
    if (transport_) transport_->breakOff();
  });
}

// On the line's thread.
void SocketTCP::heard(Greeting& greeting, int line, Transport& transport, int id, short type, std::vector<char>& payload) {
  std::string_view bytes(payload.data(), payload.size());
  if (id == Session::Greeting && !greeting.id) {
    greeting.id = ByteReader(bytes).i32();
    if (greeting.resumes)
      transport.send(Session::Resume, RawPayload, ByteWriter().i32(*greeting.resumes).text());
    else
      transport.send(Session::Accept, JsonPayload, "");
  } else if (id == Session::Accept && greeting.id) {
    postFrom(line, [this, session = *greeting.id] { accepted(session); });
  } else if (id == Session::Resume) {
    postFrom(line, [this, granted = bytes.starts_with(resumeGranted)] { resumed(granted); });
  } else if (id == Session::Heartbeat && controller_.isInBackground() && backgroundHeartbeats_ < mostBackgroundHeartbeats) {
    // Nothing else runs there: the server's heartbeat sets the pace.
    ++backgroundHeartbeats_;
    transport.send(Session::Heartbeat, JsonPayload, "");
    transport.rest(3);
  } else if (id == Session::RegisterAgain && isFull()) {
    registerSocket();
  } else if (id == Session::Echo && isFull() && session_.lobbyKind() == Session::Match) {
    transport.send(id, RawPayload, bytes);
  }
  if (!readInTCP(id, type, &payload)) transport.breakOff();
}

void SocketTCP::lineOver(bool wasConnected) {
  if (connected() && seconds() - stoodSince_ >= steady) session_.refillReconnections();
  if (connected() || reconnecting_) return deliver(Lost);
  // Nothing is lost yet. A server that answers and hangs up is tried until the time is over.
  if (!wasConnected && ++failures_ == mostFailures) return deliver(CouldNotConnect);
  dropLine();
  openAgain(pauses_.next());
}

void SocketTCP::lineStands() {
  line_ = Line::Up;
  connectBudget_ = 0;
  stoodSince_ = seconds();
  if (!udp_) return;
  if (!udp_->connect(transport_->peer(), session_.id())) return lostConnection();
  sendHello({});
}

// Repeats it until the server answers, because the server must know where to send a match's datagrams.
void SocketTCP::sendHello(engine::Backoff pauses) {
  if (udpReady_) return;
  udp_->cmd(Hello);
  later(pauses.next(), [this, pauses] { sendHello(pauses); });
}

// ---- The session

void SocketTCP::accepted(int32_t id) {
  if (!connecting() || reconnecting_) return;
  session_.accepted(id);
  lineStands();
  if (isFull()) registerSocket();
  deliver(Connected);
}

void SocketTCP::resumed(bool granted) {
  if (!connecting() || !reconnecting_) return;
  if (!granted) return giveUp(Lost);
  reconnecting_ = false;
  latency_.add(defaultLatency, 50);
  requests_.lineResumed(session_.lobbyKind(), seconds());
  rejoin();
  lineStands();
  sendDue();
  if (auto* page = controller_.matchPage(); page && carriesMatch()) page->matchSocketReconnected();
  controller_.checkAutoAcceptMatchRequest();
}

void SocketTCP::rejoin() {
  const bool forMatch = carriesMatch();
  const std::string& body = session_.rejoinBody(forMatch);
  auto again = [=, this] {
    if (forMatch || !carriesMatch()) rejoin();  // must not undo a match that was joined meanwhile
  };
  auto answered = [=, this, line = lineNumber_.load()](int, const char* text) {
    const Json reply = Json::parse(text);
    if (reply.text("status") == "ok") return;
    const bool busy = strcasestr(reply.text("error").c_str(), "busy");  // a busy server has not refused
    postFrom(line, [=, this] { busy ? later(3, again) : giveUp(Lost); });
  };
  requests_.addRejoin(++lastTicket_,
                      {.id = Session::JoinLobby, .body = body.empty() ? lobbyJoin() : body, .limit = patience, .reply = answered},
                      session_.lobbyKind(), seconds());
}

void SocketTCP::triggerEventConnection(int event) {
  post([this, event, line = lineNumber_.load()] {
    // Drops news of an earlier line, except `Connected` while the session lives, because a session outlives its lines.
    if (line == lineNumber_ || (event == Connected && session_.alive())) deliver(event);
  });
}

void SocketTCP::giveUp(int event) {
  if (reconnecting_ && controller_.matchConnection() == this) controller_.matchConnectionFailed();
  session_.giveUp();
  deliver(event);
}

// A lost line is taken up again where that is possible. Only otherwise do the listeners hear of it.
void SocketTCP::deliver(int event) {
  if (event != Connected) {
    if (mayResume()) return takeUpAgain();
    closeSocket();
    if (kind_ == Kind::Lobby) latency_.reset();
  }
  ++delivering_;
  for (size_t i = 0; i < connectionListeners_.size(); ++i)
    if (connectionListeners_[i].event == event) engine::fire(connectionListeners_[i].callback);
  --delivering_;
  dropConnectionListeners([](const CallbackConnection& l) { return !l.callback; });
}

void SocketTCP::dropConnectionListeners(const std::function<bool(const CallbackConnection&)>& which) {
  for (CallbackConnection& l : connectionListeners_)
    if (which(l)) l.callback = {};
  // Don't move the others while they are being called.
  if (!delivering_) std::erase_if(connectionListeners_, [](const CallbackConnection& l) { return !l.callback; });
}

bool SocketTCP::mayResume() const { return session_.mayReconnect() && !controller_.isInBackground() && !controller_.isOnSplash(); }

void SocketTCP::takeUpAgain() {
  dropLine();
  session_.countReconnection();
  if (auto* page = controller_.matchPage(); page && carriesMatch()) page->matchSocketLostConnection();
  if (std::exchange(reconnecting_, true)) return openAgain(.5);
  connectBudget_ = patience;
  udpSequence_ += 100000;  // the server must never see it go back
  openAgain(0);
}

void SocketTCP::connectToLobby(std::function<void()> joined, std::function<void()> silence) {
  if (!needsJoin()) return engine::fire(joined);
  connectToLobbyForce(std::move(joined), std::move(silence));
}

void SocketTCP::connectToLobbyForce(std::function<void()> joined, std::function<void()> silence) {
  joinLobby({.joined = std::move(joined), .silence = std::move(silence)});
}

void SocketTCP::joinLobby(Join join) {
  if (join.forRequest && !requests_.awaitsJoin(*join.forRequest)) return;
  const auto owner = join.owner;
  // Emptied on the main thread, because its functions must be freed there.
  const auto held = std::make_shared<Join>(std::move(join));
  auto answered = [this, held](bool granted) {
    Join join = std::exchange(*held, {});
    if (granted || !controller_.hasNeedToConnectLobby()) return engine::fire(join.joined);
    const float pause = float(join.pauses.next());
    after(alive, pause, [this, join] { joinLobby(join); });
  };
  request({.id = Session::JoinLobby,
           .body = lobbyJoin(),
           .limit = patience,
           .owner = owner,
           .reply = [this, answered](int, const char* text) { post(std::bind(answered, Json::parse(text).text("status") == "ok")); },
           .onSilence = [this, held] { post([held] { engine::fire(std::exchange(*held, {}).silence); }); }});
}

std::string SocketTCP::lobbyJoin() const { return Body{{"iid", controller_.lobbyId()}}.text(); }

void SocketTCP::resumeInLobby() { session_.resumeInLobby(lobbyJoin()); }

void SocketTCP::registerSocket() {
  onMain([this] {
    ConnectionHost::Device device = controller_.device();
    if (device.pushToken.find('\0') != std::string::npos) device.pushToken.clear();
    if (!connected() || (!registeredToken_.empty() && registeredToken_ == device.pushToken)) return;
    registeredToken_ = device.pushToken;
    cmdJSON(Session::Register, Body{{"device", device.platform},
                                    {"token", device.pushToken},
                                    {"playerId", device.pushPlayerId},
                                    {"connection", connectionType_ == wifi ? "wifi" : "cellular"},
                                    {"version", gameVersion},
                                    {"versionCode", std::to_string(gameVersionCode)},
                                    {"language", device.language}}
                                   .text());
  });
}

void SocketTCP::enterBackground() {
  backgroundHeartbeats_ = 0;
  cmd(Session::Heartbeat);
}

// ---- Now and then

void SocketTCP::loopCheckTimeOut() {
  if (connectBudget_ > 0 && --connectBudget_ == 0) giveUp(reconnecting_ ? Lost : CouldNotConnect);
}

void SocketTCP::loopCheckConnectionTypeChanged() {
  if (!connected() || controller_.isOnSplash()) return;
  int type = controller_.connectionType();
  if (std::exchange(connectionType_, type) != type) lostConnection();
}

// ---- Datagrams and latency

void SocketTCP::loopUDP() {
  const SocketTCP* match = controller_.matchConnection();
  if (!connected() || !udp_ || !udp_->open() || (match && match->connected())) return latency_.pause();
  char number = latency_.probe(seconds(), float(controller_.number("globalPacketLossLatency")));
  udp_->cmdBytes(LobbyProbe, {&number, 1});
}

// On the datagrams' thread.
void SocketTCP::readInUDP(int id, int length, const char* payload) {
  switch (id) {
    case HelloAnswered:
      udpReady_ = true;
      break;
    case ServersProbe:
      udp_->cmdBytes(ServersProbe, length > 0 ? std::string_view(payload, 1) : std::string_view("\0", 1));
      break;
    case LobbyProbe:
      if (length > 0) latency_.echo(*payload, seconds());
      break;
    case MatchProbe:
      controller_.handToMatch([&](MatchReceiver& page) { page.latencyCheckReceivedFromUDP(payload, length); });
      break;
    case match::datagram::snapshot:
    case match::datagram::relay:
      controller_.handToMatch([&](MatchReceiver& page) { page.matchPacketReceived(id, payload, length); });
      break;
  }
}

bool SocketTCP::hasLatencyData() const { return latency_.enough(controller_.number("checkLatencyPacketCount")); }

float SocketTCP::getLatencyAverage() const { return latency_.average(controller_.number("checkLatencyPacketCount")); }

void SocketTCP::addFakeLatencyData() { latency_.add(defaultLatency, controller_.number("checkLatencyPacketCount")); }
