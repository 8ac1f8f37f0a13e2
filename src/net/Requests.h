#pragma once

#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "SocketRequest.h"

// The requests of one connection, from being asked until nothing more can come of them. It knows no socket and no clock.
//
// A reply names only its command. So only one body of each command is on the line at a time, and a request that spends is there alone. Then
// any reply belongs to that body. The others are held back until all replies have come, or the line is a new one.
//
// Main thread, but for `takeReply`. It neither calls nor destroys a callback while it is locked.
class Requests {
 public:
  using Ticket = unsigned;                // rises with each request and each listener of a connection
  static constexpr double keptFor = 30;   // seconds; what is older is not sent again
  static constexpr double arrivedBy = 6;  // seconds after sending; a dead line would have been noticed by then
  static bool outlivesLine(int command);  // whether the next line may send it: not the session's own messages, nor what would be outdated

  void add(Ticket ticket, SocketRequest request, int lobbyKind, double now);
  void addRejoin(Ticket ticket, SocketRequest request, int lobbyKind, double now);  // before all others, and for this line only
  bool awaitsJoin(Ticket ticket) const;
  void joined(Ticket ticket, int lobbyKind);

  struct Outgoing {
    Ticket ticket;
    int command;
    short type;
    std::string body;
  };
  std::vector<Outgoing> takeDue();  // whose turn it is; they count as sent
  void fail(Ticket ticket);         // it could not be sent

  struct Answered {
    Ticket ticket;
    SocketCallback reply;
    std::function<void()> onSilence;
  };
  std::optional<Answered> takeReply(int command);  // any thread; nothing when nobody waits for this frame

  void passTime(double s);  // call it only while connected, or while play is offline
  void dropOwnerless();
  void dropGroups(const std::function<bool(const std::string& group)>& which);

  // True if a request is held back for a reply that may never come, because only a new line can end that. Waits longer if the session can't
  // be resumed.
  bool needNewLine(bool resumable) const;
  void lineResumed(int lobbyKind, double now);  // what is not sent again ends silent
  void forgetForResume();                       // nothing that has been sent so far is sent again
  void endAll();                                // silent

 private:
  enum class State {
    Joining,  // waits for the lobby's join
    Held,     // waits for a line, or for its turn
    Sent,     // waits for its reply
    GivenUp,  // nobody waits any more, but its reply may still come
    Told,     // wants no reply, and is kept for a resume as long as it may not have arrived
    Over
  };
  struct Record {
    Ticket ticket;
    State state;
    SocketRequest request;
    int lobbyKind;  // what the connection had joined
    double askedAt;
    bool mayRepeat;     // after a resume
    double waited = 0;  // seconds with a connection since it was asked
    double onLine = 0;  // the same since it was sent
    unsigned turn = 0;  // the order of sending
    bool wantsReply() const { return state == State::GivenUp || request.reply; }
    bool awaitsServer() const { return state == State::Sent || state == State::GivenUp; }
  };
  struct Farewell {  // what is left of a request to be called or destroyed, once the lock is open
    SocketCallback reply;
    std::function<void()> onSilence;
    bool silent;
  };
  using Farewells = std::vector<Farewell>;

  static Record record(Ticket ticket, SocketRequest request, int lobbyKind, double now);
  static bool shareReplies(const Record& a, const Record& b);
  static Farewell giveUp(Record& record, bool silent);
  static Farewell end(Record& record);
  const Record* blockerOf(const Record& held) const;
  bool costlyToBreak(const Record& except) const;
  template <class Change>
  void changeEach(Change change);
  void forgetWhatArrived(int answered);

  mutable std::mutex lock_;
  std::vector<Record> records_;  // oldest first
  unsigned lastTurn_ = 0;
};
