#include "ChatHandler.h"

#include <cmath>
#include <set>

#include "Commands.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "engine/App.h"
#include "net/SocketTCP.h"

namespace {

Stored<std::string> lastSeenMessageStamp() { return Stored<std::string>(Of::Account, "lastSeenMessageStamp"); }

// `Json` refuses a text with very deep brackets as a whole, so one such message would blank the wall for everybody.
std::string withoutDeepBrackets(std::string_view text) {
  constexpr int deepest = 16;
  std::string kept;
  int depth = 0;
  bool quoted = false;
  bool escaped = false;
  for (const char c : text) {
    const bool opens = !quoted && (c == '{' || c == '[');
    if (opens) ++depth;
    if (opens && depth == deepest + 1) kept += '0';  // in place of all that lies deeper
    if (depth <= deepest) kept += c;
    if (!quoted && (c == '}' || c == ']')) --depth;
    if (c == '"' && !escaped) quoted = !quoted;
    escaped = quoted && c == '\\' && !escaped;
  }
  return kept;
}

// Leaves out the removed messages. A removal is an entry of its own, which has the message's id.
std::vector<MessageWithTime> standingMessages(const std::vector<Json>& entries) {
  std::set<double> removed;
  for (const Json& entry : entries)
    if (const double id = entry.real("message.r"); id != 0) removed.insert(id);
  std::vector<MessageWithTime> standing;
  for (const Json& entry : entries) {
    const Json message = entry.object("message");
    if (!message.isObject() || message.has("r") || removed.contains(message.real("messageDetail.messageId"))) continue;
    standing.push_back({entry.real("time"), message.dump()});
  }
  return standing;
}

}  // namespace

ChatHandler::ChatHandler(std::function<ChatRoom()> room) : room_(std::move(room)), socket_(std::make_unique<SocketTCP>()) {
  socket_->initForChat();
  socket_->listenConnection(SocketTCP::Connected, "System", [this] { logIn(); });
  for (int event : {SocketTCP::CouldNotConnect, SocketTCP::Lost}) socket_->listenConnection(event, "System", [this] { errorOccured(); });
  auto pushed = [this](const Reply& push) {
    if (!push.whole.has("r")) return engine::fire(receiveCallback_, push.whole.exists() ? push.whole.dump() : push.bytes);
    if (const double id = push.whole.real("r"); id != 0) engine::fire(removedCallback_, id);
  };
  onPush(socket_->alive, command::wallChanged, pushed, {.via = socket_.get()});
}

ChatHandler::~ChatHandler() { requests_.end(); }

void ChatHandler::request(int command, const Body& body, Done done, bool secret) {
  ask(requests_, command, body, std::move(done), {.secret = secret, .via = socket_.get()});
}

// ---- The connection

bool ChatHandler::ready() const { return socket_->connected() && !connecting_; }

void ChatHandler::connect(Fn joined) {
  connectCallback_ = std::move(joined);
  open();
}

void ChatHandler::open() {
  const ChatRoom room = room_();
  const bool sameSeat = seat_ == room.seat();  // not if the player has joined another team meanwhile
  seat_ = room.seat();
  if (!sameSeat) removals_.clear();
  if (sameSeat && ready()) return serveWaiting();
  if (sameSeat && connecting_) return;
  close();
  connecting_ = true;
  const SocketTCP& lobby = *delegate()->mainSocket;
  socket_->chatService = room.host.empty() ? std::to_string(lobby.port()) : room.port;
  socket_->connectSocket(room.host.empty() ? lobby.host() : room.host);
}

void ChatHandler::logIn() {
  auto joined = [this](const Reply& reply) {
    if (!reply.ok) return errorOccured();
    connecting_ = false;
    serveWaiting();
  };
  auto loggedIn = [this, joined](const Reply& reply) {
    if (!reply.ok) return errorOccured();
    ip = reply.whole.text("ip", ip);
    request(Session::JoinMatch, {{"iid", seat_}}, joined);
  };
  request(command::login, {{"userid", room_().userId}}, loggedIn, true);
}

void ChatHandler::serveWaiting() {
  for (const double messageId : removals_) sendRemoval(messageId);
  if (std::exchange(countRequested_, false)) getNumberOfMessagesSinceLastMessage();
  engine::fire(std::exchange(connectCallback_, {}));
}

void ChatHandler::close() {
  requests_.renew();  // first, or their silence would be reported as an error
  connecting_ = false;
  socket_->closeSocket();
}

void ChatHandler::errorOccured() {
  countRequested_ = false;
  close();
  engine::fire(lostConnectionCallback_);
}

// ---- Messages

void ChatHandler::fetchAllMessages(std::function<void(std::vector<MessageWithTime>)> done) {
  auto answered = [this, done](const Reply& reply) {
    const Json whole = reply.whole.exists() ? reply.whole : Json::parse(withoutDeepBrackets(reply.bytes));
    if (reply.silent || (whole.exists() && whole.text("status") != "ok")) return errorOccured();
    GameManager& manager = *GameManager::getInstance();
    manager.serverTime(whole.real("currentTime", manager.serverTime()));
    engine::fire(done, standingMessages(whole.array("result")));
  };
  request(command::fetchWall, Body::literal("{}"), answered, true);
}

void ChatHandler::sendMessage(const std::string& text, std::function<void(bool)> done) {
  write(Body::literal(text), [done](const Reply& reply) { engine::fire(done, reply.ok); });
}

void ChatHandler::removeMessage(double messageId) {
  removals_.insert(messageId);
  if (ready()) sendRemoval(messageId);
}

void ChatHandler::sendRemoval(double messageId) {
  write({{"r", messageId}}, [this, messageId](const Reply& reply) {
    if (!reply.silent) removals_.erase(messageId);
  });
}

// Unlike the other requests, this one outlives its connection: if that ends, `done` gets a silent reply.
void ChatHandler::write(const Body& message, Done done) {
  if (!ready()) return engine::post([done] { done({.silent = true}); });
  auto answered = [this, done, connection = Alive::Token(requests_)](const Reply& reply) {
    done(reply);
    if (!reply.ok && connection) errorOccured();
  };
  ask(socket_->alive, command::writeOnWall, message, answered, {.via = socket_.get()});
}

void ChatHandler::sendMessageUsingLobby(const std::string& text, Fn done) {
  const ChatRoom room = room_();
  ask(app, command::writeOnWallByLobby, {{"clan", room.seat()}, {"message", text}, {"chatServerURL", room.host}},
      [done](const Reply&) { engine::fire(done); }, {.secret = true, .once = true});
}

// ---- What is unread

void ChatHandler::getNumberOfNewMessages(std::function<void(int)> done) {
  countRequested_ = true;
  countCallback_ = std::move(done);
  open();
}

void ChatHandler::getNumberOfMessagesSinceLastMessage() {
  const auto done = std::exchange(countCallback_, {});
  const Json stamp = Json::parse(lastSeenMessageStamp().get());
  if (!stamp.exists()) return engine::fire(done, 0);
  request(command::countUnread, {{"time", stamp.id("")}},
          [done](const Reply& reply) { engine::fire(done, reply.ok ? reply.whole.number("count") : 0); });
}

void ChatHandler::setLastMessageRead() {
  if (!ready()) return;
  request(command::lastMessageTime, {}, [](const Reply& reply) {
    const double time = reply.whole.real("lastMessageTime", -1);
    if (reply.ok && time >= 0) lastSeenMessageStamp() = doubleToString(std::floor(time));
  });
}
