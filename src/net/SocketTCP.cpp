#include "SocketTCP.h"

#include <algorithm>
#include <limits>
#include "ServerSettings.h"
#include "core/Json.h"
#include "engine/App.h"
#include "engine/Store.h"

using engine::after, engine::every, engine::seconds;

SocketTCP::SocketTCP(ConnectionHost& controller) : controller_(controller) {}

void SocketTCP::init(bool latencyProbes) { start(latencyProbes ? Kind::Lobby : Kind::Match); }
void SocketTCP::initForChat() { start(Kind::Chat); }
void SocketTCP::initForTest() { start(Kind::Test); }

void SocketTCP::start(Kind kind) {
  kind_ = kind;
  startChecks();
}

void SocketTCP::startChecks() {
  if (checks_.running()) return;
  checks_ = every(alive, 1, [this] { loopCheckTimeOut(); });
  requestsTimedAt_ = seconds();
  every(alive, 0, [this] { loopRequests(); });
  if (kind_ == Kind::Test) return;
  every(alive, 2.5f, [this] { loopCheckConnectionTypeChanged(); });
  every(alive, .5f, [this] {
    if (connected()) cmd(Session::Heartbeat);
  });
  if (kind_ == Kind::Lobby) every(alive, .1f, [this] { loopUDP(); });
}

void SocketTCP::destroy() {
  closeSocket();
  alive.end();
  dropGroups([](const std::string&) { return true; });
  connectionListeners_.clear();
}

void SocketTCP::post(std::function<void()> fn) {
  engine::post([owner = owner_, fn = std::move(fn)] {
    if (owner) fn();
  });
}

void SocketTCP::onMain(std::function<void()> fn) {
  if (std::this_thread::get_id() == mainThread_)
    fn();
  else
    post(std::move(fn));
}

// ---- Listeners

void SocketTCP::listen(int id, const std::string& group, Callback push) {
  listeners_.add({.commandId = id, .group = group, .callback = std::move(push), .ticket = ++lastTicket_});
}

void SocketTCP::dropGroups(const std::function<bool(const std::string&)>& which) {
  listeners_.dropGroups(which);
  requests_.dropGroups(which);
}

void SocketTCP::removeListenersByGroup(const std::string& group) {
  dropGroups([&](const std::string& other) { return other == group || other.empty(); });
}

void SocketTCP::listenConnection(int event, const std::string& group, std::function<void()> fn) {
  connectionListeners_.push_back({group, event, std::move(fn)});
}

void SocketTCP::removeConnectionListeners(const std::string& group) {
  dropConnectionListeners([&](const CallbackConnection& l) { return l.group == group; });
}

void SocketTCP::removeAllListenersExceptSystem() {
  dropGroups([](const std::string& group) { return group != "System"; });
  dropConnectionListeners([](const CallbackConnection& l) { return l.group != "System"; });
}

// ---- Requests

void SocketTCP::cmdBytes(int id, std::string body, std::string group, Callback reply) {
  request({.id = id, .body = std::move(body), .type = RawPayload, .group = std::move(group), .reply = std::move(reply)});
}

void SocketTCP::cmdJSON(int id, std::string json, std::string group, Callback reply) {
  request({.id = id, .body = std::move(json), .group = std::move(group), .reply = std::move(reply)});
}

void SocketTCP::cmdAES(int id, std::string json, std::string group, Callback reply) {
  request({.id = id, .body = std::move(json), .type = SecretPayload, .group = std::move(group), .reply = std::move(reply)});
}

void SocketTCP::request(SocketRequest r) {
  if (std::this_thread::get_id() != mainThread_) {
    engine::post([this, owner = owner_, r = std::move(r)]() mutable {
      if (owner)
        request(std::move(r));
      else
        engine::fire(r.onSilence);
    });
    return;
  }
  const bool canLeave = answersOffline() || connected() || (session_.alive() && Requests::outlivesLine(r.id));
  if (!canLeave) return engine::fire(r.onSilence);
  startChecks();  // because offline no line starts them
  if (r.group.empty()) r.group = defaultGroup;
  r.joinLobby = r.joinLobby && needsJoin();
  const bool joins = r.id == Session::JoinLobby || r.id == Session::JoinMatch;
  if (joins && kind_ != Kind::Chat && r.type != SecretPayload && !answersOffline())
    session_.join(r.id, r.body, controller_.lobbyId(), controller_.matchId());

  const Requests::Ticket ticket = ++lastTicket_;
  const auto owner = r.owner;
  requests_.add(ticket, std::move(r), session_.lobbyKind(), seconds());
  if (!requests_.awaitsJoin(ticket)) return sendDue();
  auto joined = [this, ticket] {
    requests_.joined(ticket, session_.lobbyKind());
    sendDue();
  };
  joinLobby({.joined = joined, .silence = [this, ticket] { requests_.fail(ticket); }, .owner = owner, .forRequest = ticket});
}

void SocketTCP::sendDue() {
  requests_.dropOwnerless();
  if (!connected() && !answersOffline()) return;
  for (const Requests::Outgoing& message : requests_.takeDue())
    if (!transmit(message)) requests_.fail(message.ticket);
}

// False: no reply will come of it.
bool SocketTCP::transmit(const Requests::Outgoing& message) {
  if (answersOffline()) return controller_.answerOffline(*this, message.command, message.body);
  const auto payload = message.type == SecretPayload ? encrypted(message.body, key_) : message.body;
  if (!payload || !connected()) return false;
  transport_->send(message.command, message.type, *payload);
  return true;
}

void SocketTCP::loopRequests() {
  constexpr double longestFrame = 1;  // seconds; the time in the background does not count
  const double now = seconds();
  const double passed = std::min(now - requestsTimedAt_, longestFrame);
  requestsTimedAt_ = now;
  if (connected() || answersOffline()) requests_.passTime(passed);
  sendDue();
  if (connected() && requests_.needNewLine(mayResume())) lineOver(true);
}

bool SocketTCP::readInTCP(int id, short type, std::vector<char>* payload) {
  const auto answered = requests_.takeReply(id);
  std::vector<Callback> hearers = listeners_.of(id, answered ? answered->ticket : std::numeric_limits<Requests::Ticket>::max());
  if (answered) hearers.push_back(answered->reply);
  std::optional<std::string> text;
  for (const Callback& hearer : hearers) {
    if (hearer.onBytes) hearer.onBytes(id, payload->data(), int(payload->size()));
    if (!hearer.onJson) continue;
    if (!text) text = readText(type, *payload);
    if (!text) {
      if (answered) engine::fire(answered->onSilence);
      return false;
    }
    hearer.onJson(id, text->c_str());
  }
  return true;
}

std::optional<std::string> SocketTCP::readText(short type, const std::vector<char>& payload) const {
  std::string_view bytes(payload.data(), payload.size());
  auto text = type == SecretPayload ? decrypted(bytes, key_) : std::string(bytes);
  if (text && kind_ != Kind::Chat && !Json::parse(*text).exists()) return {};
  return text;
}
