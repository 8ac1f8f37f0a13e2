#pragma once

#include <mutex>
#include <string>
#include <string_view>

class SocketTCP;

// The match page, as the connections see it.
struct MatchReceiver {
  // On a thread of the connection.
  virtual void matchPacketReceived(int command, const char* payload, int length) = 0;
  virtual void latencyCheckReceivedFromUDP(const char* payload, int length) = 0;
  // On the main thread: a broken connection is being resumed, and is back.
  virtual void matchSocketLostConnection() = 0;
  virtual void matchSocketReconnected() = 0;

 protected:
  ~MatchReceiver() = default;
};

// What the connections ask of the program around them, so that they run without it, too. The controller answers.
class ConnectionHost {
 public:
  static ConnectionHost& get();  // the one made last, or else one that has only the defaults below

  // Any thread.
  virtual bool isInBackground() const { return false; }
  virtual bool isOffline() const { return false; }
  virtual const SocketTCP* lobbyConnection() const { return nullptr; }  // never changes, nor do the two ids
  virtual std::string lobbyId() const { return {}; }
  virtual std::string matchId() const { return {}; }

  // Main thread.
  virtual const SocketTCP* matchConnection() const { return nullptr; }  // of the running match; may be the lobby's
  virtual bool isOnSplash() const { return false; }                     // where a lost connection is not resumed by itself
  virtual int connectionType() const { return 1; }                      // 1 wifi, any other cellular
  virtual int number(std::string_view /*name*/) const { return 0; }     // of the remote configuration
  virtual bool hasNeedToConnectLobby() const { return true; }
  virtual void checkAutoAcceptMatchRequest() {}  // after a resume
  virtual void matchConnectionFailed() {}        // for good: the next opponent is a robot
  // For offline play: answers in the server's place, later and through `readInTCP`. False: it has no answer.
  virtual bool answerOffline(SocketTCP& /*socket*/, int /*command*/, std::string_view /*body*/) { return false; }

  struct Device {
    std::string platform{}, language{}, pushToken{}, pushPlayerId{};
  };
  virtual Device device() const { return {}; }

  // The match page receives from `enterMatch` to `leaveMatch`, which waits for a hand-over on another thread.
  void enterMatch(MatchReceiver& page);
  void leaveMatch(MatchReceiver& page);
  MatchReceiver* matchPage() const { return matchPage_; }
  template <class Call>
  void handToMatch(Call call) {  // any other thread
    std::lock_guard lock(matchLock_);
    if (matchPage_) call(*matchPage_);
  }

 protected:
  ConnectionHost();
  ~ConnectionHost();

 private:
  ConnectionHost* const before_;
  std::mutex matchLock_;  // only the main thread writes
  MatchReceiver* matchPage_ = nullptr;
};
