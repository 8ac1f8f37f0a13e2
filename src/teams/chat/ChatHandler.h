// The client of the team's chat room, over a connection of its own. It carries the wall's messages as texts.
#pragma once

#include <memory>
#include <set>

#include "core/Words.h"

class Body;
class SocketTCP;
struct Reply;

struct MessageWithTime {
  double time = 0;  // the chat server's, in milliseconds
  std::string message{};
};

struct ChatRoom {
  std::string userId{};
  int teamId = 0;
  std::string host{};  // none: the lobby's server has the chat, too
  std::string port{};
  std::string seat() const { return userId + "_" + std::to_string(teamId); }
};

class ChatHandler {
 public:
  explicit ChatHandler(std::function<ChatRoom()> room);
  ~ChatHandler();

  void connect(Fn joined);  // `joined` runs at once if it is ready; a second call replaces the first one's callback
  void close();             // without `onLostConnection`; a message that is being sent counts as not taken, other requests are dropped
  bool ready() const;
  Alive::Token connection() const { return requests_; }  // ends with the present connection, or with the attempt to make one

  void fetchAllMessages(std::function<void(std::vector<MessageWithTime>)> done);         // without the removed ones
  void sendMessage(const std::string& text, std::function<void(bool taken)> done = {});  // false also if the line breaks first
  void removeMessage(double messageId);                                                  // if there is no connection, it is sent later
  void sendMessageUsingLobby(const std::string& text, Fn done = {});

  void getNumberOfNewMessages(std::function<void(int)> done);  // connects for it; no answer if that fails
  void setLastMessageRead();

  void onReceiveMessage(std::function<void(const std::string&)> fn) { receiveCallback_ = std::move(fn); }
  void onMessageRemoved(std::function<void(double messageId)> fn) { removedCallback_ = std::move(fn); }
  void onLostConnection(Fn fn) { lostConnectionCallback_ = std::move(fn); }  // also after a refusal, or silence

  std::string ip;  // from the server's login reply; goes into every message

 private:
  void request(int command, const Body& body, std::function<void(const Reply&)> done, bool secret = false);
  void open();
  void logIn();
  void serveWaiting();
  void write(const Body& message, std::function<void(const Reply&)> done);
  void sendRemoval(double messageId);
  void getNumberOfMessagesSinceLastMessage();
  void errorOccured();

  std::function<ChatRoom()> room_;
  std::unique_ptr<SocketTCP> socket_;
  Alive requests_;
  std::string seat_;         // that the connection is for
  bool connecting_ = false;  // until the room is joined
  bool countRequested_ = false;
  std::set<double> removals_;  // that the server has not answered
  Fn connectCallback_;
  Fn lostConnectionCallback_;
  std::function<void(int)> countCallback_;
  std::function<void(const std::string&)> receiveCallback_;
  std::function<void(double)> removedCallback_;
};
